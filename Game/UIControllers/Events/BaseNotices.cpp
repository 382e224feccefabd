// Notices about finished work in the base, and about the player's progress.
#include "Game/Comms/Phone/FireBaseEvents.h"
#include "Game/Controllers/Base/BaseController.h"
#include "Game/Controllers/Base/GameFeatureController.h"
#include "Game/Controllers/Base/MysteryBoxController.h"
#include "Game/Controllers/Social/Alliance/AllianceJoining.h"
#include "Game/Doors/RootView.h"
#include "Game/Doors/ViewType.h"
#include "Game/UIControllers/Common/DialogScheduler.h"
#include "Game/UIControllers/Common/NewMysteryBoxes.h"
#include "Game/UIControllers/Events/NoticeClicks.h"
#include "Game/UIControllers/Events/StoredNotice.h"
#include "Lib/Engine/Audio/AudioEngine.h"
#include "Lib/Engine/Components/Binding/ContextComponent.h"
#include "Lib/Engine/GameData/Context.h"
#include "Lib/Engine/UIManagement/UIManager.h"

namespace qd {

// ---- New levels and bridges ----

constexpr std::string_view NEW_LEVEL = "LEVEL UP", NEW_BRIDGE = "NEW BRIDGE";

static void SetToastPath(SceneObject* toast, const std::string& path) {
    if (auto* about = toast ? toast->Get<ContextPathComponent>() : nullptr) about->SetPath(path);
}

// Whether the player got a box for the new level. Some servers give none.
static bool HasLevelBox() {
    return FindInBase<MysteryBoxController>([](const MysteryBoxController& box) {
        return box.Node().GetValueOrElse("type.type", "").starts_with("BOX_LEVEL");
    });
}

static void ShowMilestoneToast(const std::string& tag, const std::string& path) {
    constexpr float TO_READ = 7;  // how many seconds the toast stays open
    const bool isBridge = tag == NEW_BRIDGE;
    if (!isBridge) {
        Context::Root().SetItem("hud.levelBringsBox", HasLevelBox() ? 1 : 0);
        Context::Root().SetItem("hud.hasAlliances", alliance_joining::AreAlliancesOpen() ? 1 : 0);
    }
    UIManager::Inst().QueueSimpleToast({.Tag = tag,
                                           .Path = "UIAssets/Toasts/MomentToast.template",
                                           .ToastAnimation = isBridge ? "UIAssets/Toasts/ToastAnimations/BridgeToast"
                                                                      : "UIAssets/Toasts/ToastAnimations/LevelUpToast",
                                           .DisplayTime = TO_READ,
                                           .OnLoad = DialogLoadCall::Make<&SetToastPath>(nullptr, path)},
        UIManager::Duplicates::DROP);
}

// Shows a toast about the player's new level or the base's new bridge, and about what it makes possible. The toast
// waits until the player has closed the dialog that they are using.
static void Celebrate(std::string_view tag, const std::string& path) {
    DialogScheduler::Schedule({.Id = std::string(tag),
        .What = DialogScheduler::Kind::REWARD,
        .Open = Call::Make<&ShowMilestoneToast>(nullptr, std::string(tag), path)});
}

static void CelebrateBridge(bool isNow, const std::string& path) {
    if (isNow) Celebrate(NEW_BRIDGE, path);
}

// The server's message names the building's type before the upgrade. The notice is about the type after it.
static bool PrepareUpgrade(NoticeContent& content) {
    const std::string before(content.Stored.About());
    const bool isKnown = content.SetAbout("objects." + before + ".upgradesTo") || PrepareType(content);
    if (Context::Root().GetValueOrElse("objects." + before + ".tag", "") == "Outpost") {
        content.Feed = "[/s.feed_BridgeUpgradeComplete]";
        content.OnFirstShown = CallWith<bool>::Make<&CelebrateBridge>(nullptr, "/objects." + content.Value("type"));
    }
    return isKnown;
}

// A notice about a ship. The ship may no longer exist, so its type is also in the message.
static bool PrepareShip(NoticeContent& content) {
    const bool isKnown = content.SetAboutType(content.Stored.FeedWordOr(3, ""))
        || content.SetAbout("instances.base." + std::string(content.Stored.About()) + ".type");
    content.Notice.OnClick = Call::Make<&clicks::ShowShip>(nullptr, content.Stored.About(), content.Type);
    return isKnown && !content.Value("name").empty();
}

static bool PrepareTypeInFeed(NoticeContent& content) { return content.SetAboutType(content.Stored.FeedWord(3)); }

static bool PrepareResearch(NoticeContent& content) {
    static constexpr std::pair<std::string_view, std::string_view> TYPES[] = {
        {"NAL", "ResearchShip"}, {"TAL", "ResearchTech"}, {"WEL", "ResearchWeapon"}, {"ACA", "ResearchBaseOfficer"}};
    const std::string research = "objects." + std::string(content.Stored.About());
    if (!content.SetAbout(research + ".researchItem")) return false;
    content.Words.SetPlainText("s1", Context::Root().GetValueOrElse(research + ".name", ""));
    const std::string own = content.Value("techType"),
                      tech = own.empty() ? content.Value("finalItemType.techType") : own;
    for (const auto& [code, type] : TYPES)
        if (tech == code) content.FeedType = type;
    return true;
}

static bool PrepareCrafted(NoticeContent& content) {
    if (!content.SetAboutType(content.Stored.FeedWordOr(3, "")) && !PrepareType(content)) return false;
    const bool isShip = content.Value("tag") == "Hull";
    if (isShip) content.Notice.OnClick = Calls<&clicks::ShowShips>(content);
    return true;
}

// ---- The player's progress ----

static void CelebrateLevel(bool isNow, int level) {
    FireBaseEvents::LogUserLevelAchieved(level);
    if (!isNow) return;
    Celebrate(NEW_LEVEL, "/instances.base.PlayerInfo");
    NewMysteryBoxes::Explain({Context::Filled("[/s.box_why_level]", {level})});
}

static bool PrepareLevel(NoticeContent& content) {
    const int level = content.Stored.Number(3);
    content.Words.SetItem("level", level);
    content.OnFirstShown = CallWith<bool>::Make<&CelebrateLevel>(nullptr, level);
    return true;
}

static bool PrepareLevelReward(NoticeContent& content) {
    if (doors::RootView::FeatureState(GameFeatureController::FLAG_LEVEL_UP_REWARD) == 0
        || !content.SetAboutType(content.Stored.Word(4)))
        return false;
    const int count = content.Stored.NumberOr(5, 1);
    content.SetCount(content.Stored.Number(3));
    content.Words.SetItem("i1", count);
    if (count > 1) content.Feed = "[/s.feed_levelUpReward_multiple]";
    if (content.Value("tag") == "Hull") content.OnFeedClick = Calls<&clicks::ShowShips>(content);
    return true;
}

static bool PrepareRank(NoticeContent& content) {
    content.Words.SetItem("i0",
        Context::Root().GetValueOrElse("instances.base.VIP.table." + std::string(content.Stored.About()) + ".rank", 1));
    return true;
}

// Called when the message about a fleet's return is first shown. Plays a sound if the player is looking at the base.
static void PlayFleetReturn(bool isNow) {
    if (isNow && doors::RootView::CurrentViewType() == ViewType::Base) AudioEngine::PlayBank("uifleetreturned");
}

static bool PrepareReturn(NoticeContent& content) {
    content.OnFirstShown = CallWith<bool>::Make<&PlayFleetReturn>(nullptr);
    return true;
}

// A notice about what a fleet has mined or found.
static bool PrepareCargo(NoticeContent& content) {
    if (!content.SetAboutType(content.Stored.About())) return false;
    content.SetCount(content.Stored.Number(4), "[name]");
    content.SummaryCount = 0;  // each card in the summary is about one fleet, so it shows no number
    const std::string fleet = "instances.base." + std::string(content.Stored.Subject()) + ".name";
    content.Words.SetPlainText("s1", Context::Root().GetValueOrElse(fleet, ""));
    return true;
}

using enum NoticeKind::Option;
static constexpr NoticeKind BASE_NOTICES[] = {
    {"mc", &PrepareType, {"BuildModule", "[/s.feed_ConstructionComplete]"},
        {"Building", "construct.", "[/s.notification_ConstructionComplete_upper]",
            "[/s.notification_ConstructionComplete_lower]"},
        &Calls<&clicks::ShowBuilding>, 6, WITH_ID, "Base", "uimodulebuildcomplete"},
    {"ec", &PrepareType, {},
        {"Building", "construct.", "[/s.notification_ModuleConfigComplete_upper]",
            "[/s.notification_ConstructionComplete_lower]"},
        &Calls<&clicks::ShowBuilding>, 6, WITH_ID, "Base", "uimodulebuildcomplete"},
    {"uc", &PrepareUpgrade, {"UpgradeModule", "[/s.feed_UpgradeComplete]"},
        {"Building", "upgrade.", "[/s.notification_UpgradeComplete_upper]", "[/s.notification_UpgradeComplete_lower]"},
        &Calls<&clicks::ShowBuilding>, 20, WITH_ID, "Base", "uimoduleupgradecomplete"},
    {"cc", &PrepareShip, {"Ship", "[/s.feed_ShipComplete]"},
        {"Ship", "shipComplete.", "[/s.notification_ShipComplete_upper]", "[/s.notification_ShipComplete_lower]"},
        nullptr, 20, WITH_ID, "Base", "uishipcomplete"},
    {"rc", &PrepareResearch, {"Research", "[/s.feed_ResearchComplete]"},
        {"Research", "research.", "[/s.notification_ResearchComplete_upper]",
            "[/s.notification_ResearchComplete_lower]"},
        &Calls<&clicks::ShowLaboratory>, 20, WITH_ID, "Base", "uiresearchcomplete"},
    {"crf", &PrepareCrafted, {"Crafting", "[/s.feed_ItemCrafted]"},
        {"Crafting", "crafting.", "[/s.notification_item_crafted]", "[nameAndLevel]"}, &Calls<&clicks::ShowInWorkshop>,
        20, WITH_ID, "Base", "uicompletedcraft"},
    {"u", &PrepareTypeInFeed, {"Ship", "[/s.feed_blackMarketShipUpgrade]"}, {}, &Calls<&clicks::ShowShips>},
    {"tspc", &PrepareType, {"TimedSale", "[/s.feed_shippack_purchased]"}, {}, &Calls<&clicks::ShowShips>},

    {"lu", &PrepareLevel, {"Player", "[/s.feed_BaseLevel]"},
        {"Player", "levelup", "[/s.notification_LevelUp_upper]", "[/s.notification_LevelUp_lower]"}, nullptr, 15, USUAL,
        "Base"},
    {"lur", &PrepareLevelReward, {"Player", "[/s.feed_levelUpReward]"}},
    {"vri", &PrepareRank, {"Base", "[/s.feed_vip_rank_increased]"}}, {"fr", &PrepareReturn},
    {"frc", &PrepareCargo, {"Ship", "[/s.feed_fleet_cargo]"},
        {"Ship", "cargo.", "[/s.notification_fleet_cargo_upper]", "[/s.notification_fleet_cargo_lower]"},
        &Calls<&clicks::ShowShips>, 8, USUAL, "Base,Planet,Sector", "uifleetreturned"},
    {"ats", &PrepareNothing},  // not a notice; `FirstTimeMetrics` handles this message
};
static const NoticeKinds BASE_LIST(BASE_NOTICES);

}  // namespace qd
