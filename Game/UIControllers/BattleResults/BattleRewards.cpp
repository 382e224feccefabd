#include "Game/UIControllers/BattleResults/BattleRewards.h"
#include "Game/Controllers/Base/BaseController.h"
#include "Game/Controllers/Base/Blueprints.h"
#include "Game/Controllers/Base/Events/Campaigns/TLCRunthroughController.h"
#include "Game/Controllers/Base/Events/DestroyCargoEventController.h"
#include "Game/Controllers/Base/MysteryBoxController.h"
#include "Game/Controllers/Combat/CombatController.h"
#include "Game/Data/BaseNames.h"
#include "Game/Doors/CampaignDialogs.h"
#include "Game/Doors/ModuleDialogs.h"
#include "Game/Doors/RootView.h"
#include "Game/Doors/Views.h"
#include "Game/Doors/ViewType.h"
#include "Game/Doors/Wars.h"
#include "Game/UIControllers/BattleResults/BattleResultToast.h"
#include "Game/UIControllers/BattleResults/Blitz.h"
#include "Game/UIControllers/Common/BattleToastDuplicates.h"
#include "Game/UIControllers/Common/ItemActions.h"
#include "Lib/Core/Utils/TimeManager.h"
#include "Lib/Engine/Audio/AudioEngine.h"

namespace qd {

const LineTable<BattleRewards> BattleRewards::LINES{
    // an item that the player has won in the battle
    {decltype(LINES)::On<&BattleRewards::ResponseOnBattleLootGained>("lg")},
    // the same for an item that a mission asks for
    {decltype(LINES)::On<&BattleRewards::ResponseOnMissionLootGained>("mlg")},
    // points for an event that the player has won in the battle
    {decltype(LINES)::On<&BattleRewards::ResponseOnBattleEventPointsGained>("pg")},
};

// Whether the player is in that battle now. Another fleet of the player may be fighting elsewhere.
static bool IsFoughtHere(std::string_view battleId) {
    const Ref<CombatController> battle = doors::RootView::Combat();
    return doors::RootView::IsBattleShown() && battle
        && std::string_view(battle->BattleId()).substr(0, battle->BattleId().find('|')) == battleId;
}

static BattleResultToast* CurrentBattleToast() {
    return dynamic_cast<BattleResultToast*>(UIManager::Inst().CurrentToast());
}

static bool IsSameBattle(const BattleResultDescr& one, const BattleResultDescr& other) {
    return std::ranges::equal(one.players, other.players, [](const PlayerResult& a, const PlayerResult& b) {
        return a.id == b.id && a.contribution == b.contribution && a.damageReceived == b.damageReceived;
    });
}

// ---- The toast after a battle ----

BattleRewards::BattleRewards() {
    sCurrent = this;
    doors::Views::OnViewTypeChanged.Add<&BattleRewards::NoteView>(this);
    doors::Views::OnViewSwitchComplete.Add<&BattleRewards::ShowWaitingToast>(this);
    doors::Views::OnViewSwitchComplete.Add<&BattleRewards::ReturnToReport>(this);
    doors::Wars::OnBattleCounted.Add<&BattleRewards::AddWarPoints>(this);
    doors::Campaigns::PointsOf.Set<&BattleRewards::PointsOf>(this);
}

BattleRewards::~BattleRewards() {
    if (sCurrent == this) sCurrent = nullptr;
}

void BattleRewards::LoadBattleToast(BattleResultDescr& report) {
    BattleToastDuplicates::NoteEnd();
    BattleToastDuplicates::Close();
    mReport = &report;
    mReadReport = nullptr;
    RecentBattle& battle = RecentBattleOf(report.BattleID);
    battle.Report = &report;
    battle.EndedAt = TimeManager::GetTimeSeconds();
    OnPointsChanged.Raise();
    if (!doors::RootView::IsBattleShown()) ShowWaitingToast();
}

// Whether the battle was part of a campaign. Such battles have a dialog of their own instead of the toast.
static bool WasForCampaign(std::string_view battleId) {
    return FindInBase<TLCRunthroughController>(
        [&](const TLCRunthroughController& run) { return run.AwaitsResultOf(battleId); });
}

void BattleRewards::ShowWaitingToast() {
    const Ref<BattleResultDescr> report = std::exchange(mReport, nullptr);
    if (!report) return;
    BattleToastDuplicates::Close();
    if (WasForCampaign(report->BattleID)) return;
    const bool hasWon = report->GetBattleResultOutcomeDisplay().Outcome == BattleResultOutcome::Win;
    if (hasWon && AnnounceBlitzOf(report->BattleID)) {  // the dialog for instant victories replaces the toast
        Context::Root().SetPlainText("dialog.blitz.words", BattleResultToast::MessageOf(*report));
        AudioEngine::PlayBank("uibattleslapvictory");
        return;
    }
    UIManager::Inst().QueueToast({.Tag = "BattleToast",
        .Path = "UIAssets/Toasts/CombatToast.template",
        .DisplayTime = 10,
        .OnLoad = DialogLoadCall::Make<&BattleRewards::OnCombatToastLoaded>(this, report.Get())});
}

void BattleRewards::OnCombatToastLoaded(SceneObject* toast, BattleResultDescr* report) {
    auto* shown = toast ? toast->Get<BattleResultToast>() : nullptr;
    if (!shown) return;
    if (mReadReport && IsSameBattle(*mReadReport, *report)) return shown->Close();
    shown->Init(*report);
    mToastReport = report;
    shown->OnReportClicked.Add<&BattleRewards::OpenReport>(this);
    // The rewards stay in `mPendingBattleResultCalls`, since the toast is shown again if another dialog closes it
    // before the player has read it.
    if (const auto rewards = mPendingBattleResultCalls.find(shown->BattleId());
        rewards != mPendingBattleResultCalls.end())
        for (const auto& reward : rewards->second) reward->Process(*shown);
    shown->PlayToast({});
}

void BattleRewards::AddNewBattleReportReward(Text battleId, Ref<RewardCall> reward) {
    BattleResultToast* toast = CurrentBattleToast();
    if (toast && toast->BattleId() == battleId) reward->Process(*toast);
    mPendingBattleResultCalls[RecentBattleOf(battleId).BattleId].push_back(std::move(reward));
}

// ---- Report and replay ----

void BattleRewards::OpenReport() {
    if (mToastReport) OpenDialog<KnownBattleReportInitData>(mToastReport, LootOf(mToastReport->BattleID));
}

void BattleRewards::PlayReplay(BattleResultDescr& report, std::vector<BattleLootItem> loot, Text entryId) {
    mReplayed = New<KnownBattleReportInitData>(&report, std::move(loot), entryId);
    mIsReplaySeen = false;
    doors::Views::RequestCombatReplayView(report.replayId);
}

// After a replay the player returns to the report from which they started it, but not if they go to a battle instead.
void BattleRewards::NoteView(ViewType view) {
    if (view == ViewType::CombatReplay) mIsReplaySeen = true;
    else if (KindOf(view).Display == DisplayMode::BATTLE) mReplayed = nullptr;
}

void BattleRewards::ReturnToReport() {
    const Ref<KnownBattleReportInitData> report = std::exchange(mReplayed, nullptr);
    if (std::exchange(mIsReplaySeen, false) && report) UIManager::Inst().QueueDialog(report);
}

void BattleRewards::ResponseOnNoReplay() {
    mIsReplaySeen = true;
    ReturnToReport();
}

// ---- Lines of the server ----

// For a piece of a blueprint, the toast also says what the blueprint is for, and whether it is complete.
static void AddItem(BattleResultToast& toast, std::string_view type, int count, std::string_view objectId) {
    const auto* blueprint = FindInBase<BlueprintController>(objectId);
    const Context* item = blueprint ? blueprint->Node().Exists("type.completedItem") : nullptr;
    if (!item) return toast.AddGenericTypeReward(type, count);
    const bool isComplete = blueprint->NumberOfPieces() >= blueprint->TotalOfPieces();
    const std::string name = item->Process(item->GetNonEmptyStringOrElse("nameAndLevel", "[name]"));
    toast.AddGenericReward(
        Context::Filled(isComplete ? "[/s.reward_blueprint_complete]" : "[/s.reward_blueprint_piece]", {name}),
        isComplete ? 0 : count, item->GetNonEmptyStringOrElse("iconSprite", "icon.plan"), type);
}

static void AddMissionLoot(BattleResultToast& toast, std::string_view item, int count) {
    const Context* loot = Context::Root().Exists("missionItems." + std::string(item));
    const std::string name = loot ? loot->GetValueOrElse("name", "") : "",
                      icon = loot ? loot->GetValueOrElse("icon", "") : "";
    if (!name.empty() && !icon.empty()) toast.AddGenericReward(loot->Process(name), count, icon);
}

static void AddPoints(BattleResultToast& toast, int points, std::string_view eventId) {
    const auto* event = FindInBase<DestroyCargoEventController>(eventId);
    if (event)
        toast.AddGenericReward(event->Node().GetValueOrElse("shown.points", ""), points, event->PictureOfPoints());
}

// For points that arrive before the toast opens. Later points have no sound, since the toast's own sounds are playing
// then.
static void AddPointsWithSound(BattleResultToast& toast, int points, std::string_view eventId) {
    AddPoints(toast, points, eventId);
    AudioEngine::PlayBank("uieventpointsearned");
}

static std::string TagOf(std::string_view type) {
    return Context::Root().GetValueOrElse("objects." + std::string(type) + ".tag", "");
}

// Waits for a mystery box that the player has won. Once the server has sent it, the notice about the box can open it.
void BattleRewards::FollowBox(Text objectId, HUDNotificationItem* notice) {
    const Ref<BaseController> base = doors::RootView::Base();
    if (!base) return;
    mFoundBoxes.push_back({std::string(objectId), notice});
    if (auto* box = base->FindObj<MysteryBoxController>(objectId)) ResponseOnBox(*box);
    else base->OnMysteryBoxReady.Add<&BattleRewards::ResponseOnBox>(this);
}

void BattleRewards::ResponseOnBox(MysteryBoxController& box) {
    std::erase_if(mFoundBoxes, [&](const FoundBox& found) {
        if (found.Id != box.Id()) return false;
        if (box.Node().GetValueOrElse("why", "").empty())
            box.Node().SetPlainText("why", Context::Root().Process("[/s.box_why_battle]"));
        if (const Ref<HUDNotificationItem> notice = found.Notice.Hold()) box.AddNotification(*notice);
        return true;
    });
}

void BattleRewards::ResponseOnBattleLootGained(Text battleId, Text type, int count, Text objectId) {
    SetLoot(battleId, type, count, objectId);
    if (!CurrentBattleToast() && !doors::RootView::IsBattleShown()) AudioEngine::PlayBank("uinotifyloot");
    // Loot that the battle's toast shows needs no notice. Boxes always have one, since the player must open them.
    constexpr double TOAST_COMES = 5;  // the battle's toast may still appear this many seconds after the result
    const BattleResultToast* toast = CurrentBattleToast();
    const bool isShown = IsFoughtHere(battleId) || (mReport && mReport->BattleID == battleId)
        || (toast && toast->BattleId() == battleId)
        || TimeManager::GetTimeSeconds() - RecentBattleOf(battleId).EndedAt < TOAST_COMES;
    const Ref<HUDNotificationItem> notice = TellOfLoot(type, objectId, isShown ? Loot::BOXES : Loot::ALL);
    if (TagOf(type) == MysteryBoxController::TAG) FollowBox(objectId, notice.Get());
    AddNewBattleReportReward(battleId, RewardCall::Make<&AddItem>(nullptr, type, count, objectId));
}

void BattleRewards::ResponseOnMissionLootGained(Text battleId, Text item, int count) {
    AddNewBattleReportReward(battleId, RewardCall::Make<&AddMissionLoot>(nullptr, item, count));
}

void BattleRewards::ResponseOnBattleEventPointsGained(Text battleId, int points, Text eventId) {
    if (points == 0) return;
    BattleResultToast* toast = CurrentBattleToast();
    const bool isShown = toast && toast->BattleId() == battleId;
    AddNewBattleReportReward(battleId,
        isShown ? RewardCall::Make<&AddPoints>(nullptr, points, eventId)
                : RewardCall::Make<&AddPointsWithSound>(nullptr, points, eventId));
    NotePoints(
        battleId, Context::Root().GetValueOrElse(fmt::format("instances.base.{}.shown.points", eventId), ""), points);
}

static void AddWarRow(BattleResultToast& toast, std::string what, int points, std::string icon) {
    toast.AddGenericReward(what, points, icon);
}

void BattleRewards::AddWarPoints(Text battleId, Text what, int points, Text icon) {
    AddNewBattleReportReward(
        battleId, RewardCall::Make<&AddWarRow>(nullptr, std::string(what), points, std::string(icon)));
    NotePoints(battleId, std::string(what), points);
}

// Boxes are easily missed in the inventory, so their notices open them.
static void OpenBox(std::string_view id) {
    if (auto* box = FindInBase<MysteryBoxController>(id)) ItemActions::OpenBoxes(*box, 1, "notification");
}

static void ShowInInventory(std::string_view type) { ItemActions::ShowHeld(OPEN_TO_TAB::DONT_CARE, type); }

Ref<HUDNotificationItem> BattleRewards::TellOfLoot(Text type, Text objectId, Loot told) {
    const Ref<BaseController> base = doors::RootView::Base();
    const Context* item = Context::Root().Exists("objects." + std::string(type));
    const std::string tag = TagOf(type);
    const bool isBox = tag == MysteryBoxController::TAG;
    if (!base || base->ShouldBlockNotifications || (told == Loot::BOXES && !isBox)
        || (!isBox && tag != "Consumable" && tag != "PersistentComponent" && tag != "PersistentWeapon"))
        return nullptr;
    return HUDNotificationManager::Notify({.NoteType = "Loot",
        .ScriptId = "loot",
        .Message = Context::Root().Process(isBox ? "[/s.loot_box_acquired]" : "[/s.loot_acquired]"),
        .MessageTarget = item->Process("[name]"),
        .OnClick = isBox ? Call::Make<&OpenBox>(nullptr, objectId) : Call::Make<&ShowInInventory>(nullptr, type),
        .AutoDismiss = !isBox,
        .CanDuplicate = true,
        .Picture = item->GetValueOrElse("iconSprite", ""),
        .ContextPath = "/objects." + std::string(type)});
}

// ---- Loot for reports ----

BattleRewards::RecentBattle& BattleRewards::RecentBattleOf(Text battleId) {
    constexpr size_t MAX_RECENT_BATTLES = 20;
    const auto known = std::ranges::find(mRecentBattles, battleId, &RecentBattle::BattleId);
    if (known != mRecentBattles.end()) return *known;
    if (mRecentBattles.size() == MAX_RECENT_BATTLES) {
        mPendingBattleResultCalls.erase(mRecentBattles.front().BattleId);
        mRecentBattles.pop_front();
    }
    return mRecentBattles.emplace_back(RecentBattle{std::string(battleId), TimeManager::GetTimeSeconds()});
}

std::vector<BattleLootItem> BattleRewards::LootOf(Text battleId) const {
    const auto known = std::ranges::find(mRecentBattles, battleId, &RecentBattle::BattleId);
    return known == mRecentBattles.end() ? std::vector<BattleLootItem>() : known->Loot;
}

void BattleRewards::NotePoints(Text battleId, std::string name, int count) {
    if (name.empty()) return;
    Points& points = RecentBattleOf(battleId).Points;
    const auto known = std::ranges::find(points, name, &Points::value_type::first);
    if (known == points.end()) points.emplace_back(std::move(name), count);
    else known->second += count;
    OnPointsChanged.Raise();
}

BattleRewards::Points BattleRewards::PointsOf(Text battleId) const {
    const auto isMeant = [&](const RecentBattle& battle) {
        return battleId.empty() ? battle.Report.Get() != nullptr : battle.BattleId == battleId;
    };
    const auto known = std::ranges::find_if(mRecentBattles.rbegin(), mRecentBattles.rend(), isMeant);
    if (known == mRecentBattles.rend()) return {};
    Points all = known->Points;
    const PlayerResult* own = known->Report ? known->Report->GetLocalPlayerResult() : nullptr;
    if (own && own->scoreDelta != 0)
        all.emplace(all.begin(), BattleResultToast::NameOfMedals(own->scoreDelta), own->scoreDelta);
    return all;
}

std::string BattleRewards::LinesOfPoints(Text battleId) const {
    std::string lines;
    for (const auto& [name, count] : PointsOf(battleId))
        lines += (lines.empty() ? "" : "\n") + (count == 0 ? name : fmt::format("{:+} {}", count, name));
    return lines;
}

// Whether the loot is from the battle of this report. Several battles may end at once, so the loot is compared with the
// cargo in the report.
static bool IsLootOf(const BattleResultDescr& report, const std::vector<BattleLootItem>& loot) {
    const PlayerResult* own = report.GetLocalPlayerResult();
    if (!own || !own->resources) return true;
    // Some servers leave out resources that haven't changed, so a missing one counts as 0.
    return std::ranges::all_of(BaseNames::RESOURCE_TYPES_MAIN, [&](std::string_view type) {
        const auto held = std::ranges::find(*own->resources, type, &ResourceResult::resType);
        const auto told = std::ranges::find(loot, type, &BattleLootItem::Name);
        return (held == own->resources->end() ? 0 : held->amount) == (told == loot.end() ? 0 : told->Number);
    });
}

// Reports don't say which battle they are about. But the server announces a battle's loot when it writes the report, so
// this function looks for loot that was announced at the same time.
std::vector<BattleLootItem> BattleRewards::Recall(BattleResultDescr& report, int age) const {
    constexpr double CLOSE = 8;  // the largest difference between the two times, in seconds
    const double writtenAt = TimeManager::GetTimeSeconds() - age;
    // Prefers a battle whose loot is in the report. After a victory the loot may differ, since a fleet can't take more
    // than its ships have room for.
    const bool hasWon = report.GetBattleResultOutcomeDisplay().Outcome == BattleResultOutcome::Win;
    double least = hasWon ? 2 * CLOSE : CLOSE;
    const RecentBattle* found = nullptr;
    for (const RecentBattle& battle : mRecentBattles) {
        const double apart = std::abs(battle.AnnouncedAt - writtenAt);
        if (apart >= CLOSE || (battle.Report && !IsSameBattle(*battle.Report, report))) continue;
        const double doubt = apart + (battle.Report || IsLootOf(report, battle.Loot) ? 0 : CLOSE);
        if (doubt >= least) continue;
        least = doubt;
        found = &battle;
    }
    if (!found) return {};
    if (found->Report) {
        report.Seconds = found->Report->Seconds;
        report.MapId = found->Report->MapId;
        report.Fleet = found->Report->Fleet;
    }
    return found->Loot;
}

void BattleRewards::SetLoot(Text battleId, Text type, int count, Text objectId) {
    std::vector<BattleLootItem>& loot = RecentBattleOf(battleId).Loot;
    std::string name(type);
    const bool isBlueprint = Context::Root().GetValueOrElse("instances.base." + std::string(objectId) + ".type.tag", "")
        == "Blueprint";
    if (isBlueprint) {
        const auto* blueprint = FindInBase<BlueprintController>(objectId);
        name = blueprint ? blueprint->Node().GetValueOrElse("type.type", "") : "";
    }
    if (count < 0 || name.empty()) return;
    const auto known = std::ranges::find(loot, name, &BattleLootItem::Name);
    if (known == loot.end()) loot.push_back({name, count, isBlueprint});
    else known->Number += count;
}

}  // namespace qd
