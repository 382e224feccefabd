#include "Game/UIControllers/Notices/PersistentNotices.h"
#include "Game/Controllers/Base/BaseController.h"
#include "Game/Controllers/Base/MysteryBoxController.h"
#include "Game/Controllers/Base/Modules/ModuleKinds.h"
#include "Game/Doors/Hud.h"
#include "Game/Doors/ItemDialogs.h"
#include "Game/Doors/ModuleDialogs.h"
#include "Game/Doors/PlayerDialogs.h"
#include "Game/Doors/RootView.h"
#include "Game/UIControllers/Common/ItemActions.h"
#include "Game/Views/LocateModule.h"
#include "Lib/Engine/Audio/AudioEngine.h"
#include "Lib/Engine/GameData/Context.h"
#include "Lib/Engine/UIManagement/UIManager.h"

namespace qd {

// What a tap on a notice does: it gets the event's subject, a building, and what it is about.
static void ShowBuilding(std::string_view subject, std::string_view /*what*/) { LocateModule(subject); }
static void ShowLaboratory(std::string_view subject, std::string_view what) {
    const Ref<BaseController> base = doors::RootView::Base();
    const auto* lab = base ? base->FindObj<ModuleController>(subject) : nullptr;
    const std::string work(lab ? lab->GetCurrentStateTag() : "build");
    if (lab && lab->IsPowered() && lab->Node().GetValueOrElse("health", 0.f) >= 1 && work != "build" && work != "concomp") OpenDialog<ResearchDialogInitData>(subject);
    else ShowBuilding(subject, what);
}
static void ShowInWorkshop(std::string_view /*subject*/, std::string_view what) {
    OpenDialog<CraftingInitData>(WorkshopController::DetermineWorkshopTab(Context::Root().GetValueOrElse("objects." + std::string(what) + ".invCategory", "")));
}
static void ShowBlueprint(std::string_view /*subject*/, std::string_view what) { UIManager::Inst().QueueDialog(New<BlueprintsInitData>("objects." + std::string(what))); }

// An event "v,SUBJECT,CODE,WHAT". Both texts see the definition of what it is about; an upgrade names what there was before.
static constexpr struct Told {
    std::string_view Code, NoteType, ScriptId, Definition, Upper, Lower, Sound;
    int Priority;
    void (*OnClick)(std::string_view subject, std::string_view what);
} TOLD[] = {
    {"mc", "Building", "construct.", "objects.{}", "[/s.notification_ConstructionComplete_upper]", "[/s.notification_ConstructionComplete_lower]", "uimodulebuildcomplete", 6, &ShowBuilding},
    {"ec", "Building", "construct.", "objects.{}", "[/s.notification_ModuleConfigComplete_upper]", "[/s.notification_ConstructionComplete_lower]", "uimodulebuildcomplete", 6, &ShowBuilding},
    {"uc", "Building", "upgrade.", "objects.{}.upgradesTo", "[/s.notification_UpgradeComplete_upper]", "[/s.notification_UpgradeComplete_lower]", "uimoduleupgradecomplete", 20, &ShowBuilding},
    {"cc", "Ship", "shipComplete.", "instances.base.{}.type", "[/s.notification_ShipComplete_upper]", "[/s.notification_ShipComplete_lower]", "uishipcomplete", 20, nullptr},
    {"lu", "Player", "levelup", "dialog.notificationController.feedBuilder", "[/s.notification_LevelUp_upper]", "[/s.notification_LevelUp_lower]", "", 15, nullptr},
    {"rc", "Research", "research.", "objects.{}.researchItem", "[/s.notification_ResearchComplete_upper]", "[/s.notification_ResearchComplete_lower]", "uiresearchcomplete", 20, &ShowLaboratory},
    {"bpc", "Blueprint", "blueprint.", "objects.{}.finalItemType", "[/s.notification_BlueprintComplete_upper]", "[/s.notification_Blueprint_lower]", "uiblueprintcomplete", 20, &ShowBlueprint},
    {"crf", "Crafting", "crafting.", "objects.{}", "[/s.notification_item_crafted]", "[name]", "uicompletedcraft", 20, &ShowInWorkshop},
};
static void FollowNotice(int row, std::string_view subject, std::string_view what) { TOLD[row].OnClick(subject, what); }

// A box that waits for the player. Its notice stays until the box is gone.
static Ref<MysteryBoxController> FindBox(std::string_view id) {
    const Ref<BaseController> base = doors::RootView::Base();
    return base ? base->FindObj<MysteryBoxController>(id) : nullptr;
}
static void OpenBox(std::string_view id) {
    const Ref<MysteryBoxController> box = FindBox(id);
    if (!box || box->IsDisposed()) return;
    if (box->Count() == 1) return ItemActions::OpenBoxes(*box, 1, "notification");
    const auto inventory = New<CraftingInitData>(OPEN_TO_TAB::INVENTORY);          // how many?
    inventory->Item = "/" + box->FullContextStr();
    UIManager::Inst().QueueDialog(inventory);
}
static void TellOfBox(std::string_view id, float time) {
    const Ref<MysteryBoxController> box = FindBox(id);
    const std::string type = box && !box->IsDisposed() ? box->Node().GetValueOrElse("type.type", "") : "";
    if (type.empty() || type == "BOX_MISS_01") return;  // missions show theirs themselves
    const auto shown = HUDNotificationManager::Tell({.NoteType = "MysteryBoxReadyClaim", .ScriptId = "MysteryBoxReadyClaim_" + std::string(id), .Message = Context::Root().Process("[/s.loot_box_acquired]"),
        .MessageTarget = box->Node().Process("[type.name]"), .OnClick = Call::Make<&OpenBox>(nullptr, std::string(id)), .AutoDismiss = false, .CanDuplicate = true,
        .TimeStamp = time, .Picture = box->Node().GetValueOrElse("type.iconSprite", ""), .ContextPath = "/objects." + type});
    if (shown) box->SetNotification(shown.Get());
}

// A battle that is over: how it went, and against whom.
static void TellOfBattle(std::string_view id, float time) {
    static constexpr struct { std::string_view Outcome, Upper, Lower, Other, OtherOfUnknown; } OUTCOMES[] = {
        {"0", "[/s.notification_BattleReport_lose_upper]", "[/s.notification_BattleReport_lose_lower]", "winner", "loser"},
        {"1", "[/s.notification_BattleReport_win_upper]", "[/s.notification_BattleReport_win_lower]", "loser", "winner"},
        {"2", "[/s.notification_BattleReport_draw_upper]", "[/s.notification_BattleReport_draw_lower]", "loser", "winner"}};
    const Context* battle = Context::Root().Exists("instances.base." + std::string(id));
    const std::string outcome = battle ? battle->GetValueOrElse("outcome", "-1") : "-1";
    const auto* row = std::ranges::find(OUTCOMES, outcome, [](const auto& known) { return known.Outcome; });
    if (row == std::end(OUTCOMES)) return Log::GetLoggerForClass<PersistentNotices>().Error("Failed processing battle result [", id, "] -> invalid outcome: ", outcome);
    std::string other = battle->GetValueOrElse(battle->GetNonEmptyStringOrElse("winnerId", "").empty() ? row->OtherOfUnknown : row->Other, "");
    std::ranges::replace(other, '_', ' ');
    const Ref<Context> texts = Context::Root().Get("dialog.notificationController.feedBuilder");
    texts->SetPlainText("name", other);
    HUDNotificationManager::Tell({.NoteType = "BattleReport", .ScriptId = "battleReport", .Message = texts->Process(row->Upper), .MessageTarget = other.empty() ? "" : texts->Process(row->Lower),
        .AutoDismiss = false, .CanDuplicate = true, .TimeStamp = time});
    NOT_BUILT("the battle's report: NotificationItemBattleReport, GameEventManager.OpenBattleLogWithId");
}

// What a friend's code has brought: "v,-1,sipa,ITEM,COUNT,ID,1,COUNT". It also leads to the player's own code.
static void ShowGift(std::string_view item, int count) { UIManager::Inst().QueueDialog(New<SocialCodeAcceptedInitData>("/objects." + std::string(item), count)); }
static void TellOfGift(Tokens event, float time) {
    const std::string item(event[3]);
    const Context* gift = Context::Root().Exists("objects." + item);
    int count = 1;
    if (!gift || !FromText(event[4], count)) return;
    Context& words = Context::Scratch();
    words.SetItem("i0", count);
    words.SetPlainText("s0", gift->Process("[name]"));
    HUDNotificationManager::Tell({.NoteType = "Social", .ScriptId = "EPReward_" + std::string(event[5]), .Message = Context::Root().Process("[/s.notification_PriceClaimed_upper]"),
        .MessageTarget = count > 1 ? words.Process("[/s.notification_EventPrizeWon_lower_multi]") : gift->Process("[name]"), .Priority = 2, .OnClick = Call::Make<&ShowGift>(nullptr, item, count),
        .AutoDismiss = false, .TimeStamp = time, .Picture = gift->GetValueOrElse("iconSprite", "")});
}

PersistentNotices::PersistentNotices() { doors::RootView::OnPersistentNotification.Add<&PersistentNotices::CreatePersistentNotification>(this); }

// "vp,MILLISECONDS,...,src_COIN_OFFER..." comes first; what was bought is told by the shop.
void PersistentNotices::CreatePersistentNotification(Tokens persistent, Tokens event) const {
    int64_t time = 0;
    if (persistent.size() < 3 || event.size() < 3 || !FromText(persistent[1], time)) return log.Warn("A notice can't be read: ", event.size(), " words");
    if (event[2] == "mbrc") {
        if (event.size() < 4) return log.Error("Missing event tokens for mystery box ready to claim");
        return TellOfBox(event[3], static_cast<float>(time) / 1000);
    }
    if (event[2] == "sipa" && event.size() > 5) return TellOfGift(event, static_cast<float>(time) / 1000);
    if (event[2] == "bxr" && event.size() > 3) return TellOfBattle(event[3], static_cast<float>(time) / 1000);
    const auto* told = std::ranges::find(TOLD, event[2], &Told::Code);
    if (told == std::end(TOLD)) return NOT_BUILT("GameEventManager.CreatePersistentNotification", event[2]);
    if (event.size() < 4 || persistent.back().starts_with("src_COIN_OFFER")) return;
    NOT_BUILT("FeedManager.AddFeedData; what is older than the player's last look at it isn't told here");
    const bool isLevel = told->Code == "lu", isNews = !doors::Hud::IsLoadingScreenActive();             // old news come in silence
    if (isLevel) Context::Root().SetItem("dialog.notificationController.feedBuilder.level", event[3]);
    const Context* about = Context::Root().Exists(fmt::format(fmt::runtime(told->Definition), event[3]));
    if (!about) return log.Warn("A notice is about something unknown: ", event[2], " ", event[3]);
    const std::string subject(event[1]);
    const auto shown = HUDNotificationManager::Tell({
        .NoteType = std::string(told->NoteType), .ScriptId = std::string(told->ScriptId) + std::string(event[3]),
        .Message = about->Process(told->Upper), .MessageTarget = about->Process(told->Lower), .Priority = told->Priority,
        .OnClick = told->OnClick ? Call::Make<&FollowNotice>(nullptr, static_cast<int>(told - TOLD), subject, std::string(event[3])) : nullptr, .GameModes = "Base",
        .CanDuplicate = true, .TimeStamp = static_cast<float>(time) / 1000, .Picture = about->GetValueOrElse("iconSprite", "")});
    if (!shown || !isNews) return;
    if (!told->Sound.empty()) AudioEngine::PlayBank(told->Sound);
    if (isLevel) UIManager::Inst().QueueSimpleToast({.Tag = "LEVEL UP", .ToastAnimation = "UIAssets/Toasts/ToastAnimations/LevelUpToast"}, UIManager::Doubles::DROP);
}

}  // namespace qd
