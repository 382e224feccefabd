#include "Game/Controllers/Meta/MiningOutpostController.h"
#include "Game/Doors/RootView.h"
#include "Game/Utils/PlayerNames.h"
#include "Lib/Core/Config.h"

namespace qd {

const LineTable<MiningOutpostController> MiningOutpostController::LINES{
    // values that never change
    {decltype(LINES)::On<&MiningOutpostController::ResponseOnConstAttr>("ac")},
    // whether the outpost collapses
    {decltype(LINES)::On<&MiningOutpostController::ResponseOnMiningOutpostState>("st", 5)},
    // which alliance holds the outpost, and which has lost it
    {decltype(LINES)::On<&MiningOutpostController::ResponseOnMiningOupostOwner>("ow", 8)},
    // how many shards the outpost brings, and when
    {decltype(LINES)::On<&MiningOutpostController::ResponseOnMiningOutpostSolarShards>("ss", 6)},
    // "mn,OBJECT,-,PLAYER,…": the players who watch the outpost
    {decltype(LINES)::On<&MiningOutpostController::ResponseOnMiningOutpostMonitors>("mn")},
};

static bool IsOurs(std::string_view allianceId) {
    const Ref<PlayerRelations> relations = doors::RootView::Relations();
    return relations && relations->IsAllied(allianceId);
}

void MiningOutpostController::Init() {
    MetaObjectController::Init();
    Write({{"tag", "MiningOutpost"}, {"solarShardValue", 0}, {"solarShardBaseValue", 0},
        {"maximumMultiplierInfo", "[/s.mining_outpost_multiplier_increase]"}, {"monitoring", 0},
        {"currentSolarShardInfo.multiplier", 0.f}, {"previousSolarShardInfo.multiplier", 0.f},
        {"miningOutpostName", ""}, {"battle.state", "none"}, {"fleetType", ""},
        {"fleetTemplate", ">!/static.fleetTemplate"}});
    WriteAlliance("currentAllianceInfo", {.Tag = ""});
    WriteAlliance("previousAllianceInfo", {.Tag = ""});
    OnBattleStateChange.Add<&MiningOutpostController::ShowBattle>(this);
    OnUpdateRelation.Add<&MiningOutpostController::ShowRecapture>(this);
}

void MiningOutpostController::WriteAlliance(Text key, const AllianceInfo& alliance) const {
    const Ref<Context> node = Node().Get(key);
    node->SetPlainText("id", alliance.Id);
    node->SetPlainText("tag", alliance.Tag);
    node->SetPlainText("name", PlayerNameForDisplay(alliance.Name));
}

bool MiningOutpostController::IsLost() const {
    return IsOurs(Node().GetValueOrElse("previousAllianceInfo.id", AllianceInfo::NONE)) && !IsOurs(AllianceId())
        && !IsRecaptureOpen();
}

bool MiningOutpostController::IsRecaptureOpen() const { return mRecapture.IsRunning() && IsOurs(mRecapturer); }

void MiningOutpostController::WriteName() const {
    const std::string name = Context::Root().GetValueOrElse(
        "objects." + mFleetTemplate + ".theme.name", "[/s.AW_MiningOutpostGeneralName]");
    const bool isHeld = mCurrentState.Get() != COLLAPSED && AllianceId() != AllianceInfo::NONE;
    Node().SetItem("miningOutpostName", isHeld ? "[/s.mining_outpost_alliance_info] " + name : name);
}

void MiningOutpostController::ResponseOnConstAttr(
    LineSubject, SkippedToken, SkippedToken, std::optional<int> level, std::optional<Text> fleetTemplate) {
    SetPlayerId("0");  // outposts belong to alliances, not to players
    if (level) Level.Set(*level);
    if (fleetTemplate) {
        mFleetTemplate = *fleetTemplate;
        Write({{"fleetType", mFleetTemplate}, {"fleetTemplate", ">!/objects." + mFleetTemplate}});
    }
    WriteName();
}

void MiningOutpostController::ResponseOnMiningOutpostState(LineSubject, int state, float completed, int duration) {
    mCurrentState.Set(state);
    if (state == COLLAPSING) {
        mCollapse.Start(duration, completed, Call::Make<&MiningOutpostController::OnCollapsed>(this));
        OnMiningOutpostCollapsing.Raise();
    } else mCollapse.Stop();
    WriteName();
    if (state == COLLAPSED) OnMiningOutpostCollapsed.Raise();
    OnMiningOutpostStateChanged.Raise();
}

// ---- Owner ----

struct MiningOutpostController::Yield {
    float Multiplier = 0, Completed = 0, Maximum = 0;
    int Duration = 0;  // seconds until the multiplier rises

    explicit Yield(Text text) {
        const std::vector<Text> parts = Split(text, ':');
        if (parts.size() < 4 || !FromText(parts[0], Multiplier) || !FromText(parts[1], Completed)
            || !FromText(parts[2], Duration) || !FromText(parts[3], Maximum))
            throw BadLine("a yield has four numbers");
    }
};

void MiningOutpostController::ResponseOnMiningOupostOwner(LineSubject, AllianceInfo owner, Text yield,
    AllianceInfo previous, Text previousYield, float completed, int duration) {
    const Yield current(yield), former(previousYield);
    WriteAlliance("currentAllianceInfo", owner);
    WriteAlliance("previousAllianceInfo", previous);
    Write({{"currentSolarShardInfo.multiplier", current.Multiplier},
        {"previousSolarShardInfo.multiplier", former.Multiplier}});
    SetAlliance(owner);
    if (owner.Exists()) {
        const bool isHighest = current.Completed <= 0 && current.Multiplier == current.Maximum && current.Duration < 1;
        Node().SetItem("maximumMultiplierInfo",
            isHighest ? "[/s.mining_outpost_multiplier_max]" : "[/s.mining_outpost_multiplier_increase]");
        mMultiplier.Start(current.Duration, current.Completed, nullptr);
    } else mMultiplier.End();
    WriteName();
    if (IsOurs(owner.Id) || IsOurs(previous.Id)) OnMiningOutpostStateChanged.Raise();
    if (mCurrentState.Get() == COLLAPSED || !owner.Exists() || !previous.Exists() || completed >= 1) return;
    // The countdown starts for every outpost, as the server may not have said yet which alliance is the player's.
    mRecapturer = previous.Id;
    mRecapture.Start(
        duration, completed, Call::Make<&MiningOutpostController::OnMiningOutpostRecaptureWindowExpired>(this));
    ShowRecapture();
}

void MiningOutpostController::ShowRecapture() {
    if (mIsRecaptureState.Set(IsRecaptureOpen()) && mIsRecaptureState.Get()) OnMiningOutpostRecaptureWindow.Raise();
}

void MiningOutpostController::OnMiningOutpostRecaptureWindowExpired() {
    if (mIsRecaptureState.Set(false)) OnMiningOutpostRecatureExpired.Raise();
}

void MiningOutpostController::ResponseOnMiningOutpostSolarShards(
    LineSubject, int value, float completed, int duration, int base) {
    Write({{"solarShardValue", value}, {"solarShardBaseValue", base}});
    // New values mean that the old countdown is complete. It may still be running, as the server may send them slightly
    // early.
    const bool isBanked = mBanking.IsRunning();
    // The countdown starts for every outpost, since the player may join the owner's alliance later.
    mBanking.Start(duration, completed, Call::Make<&MiningOutpostController::OnBanked>(this));
    if (isBanked) OnBanked();
    TriggerContextMenuStateChange();
}

void MiningOutpostController::OnBanked() {
    if (IsOurs(AllianceId())) OnMiningOutpostBanked.Raise();
}

void MiningOutpostController::ResponseOnMiningOutpostMonitors(Tokens line) {
    const Tokens players = line.subspan(std::min<size_t>(line.size(), 3));
    Node().SetItem("monitoring", std::ranges::count(players, Text(Config::Inst().USER_ID)) > 0 ? 1 : 0);
    TriggerContextMenuStateChange();
}

std::string_view MiningOutpostController::GetCurrentContextMenuState() const {
    const Ref<PlayerRelations> relations = doors::RootView::Relations();
    const bool isCollapsing = CurrentState() == COLLAPSING, isOpen = mIsRecaptureState.Get();
    if (!relations || !relations->IsInAlliance()) return "notinalliance";
    if (CurrentState() == COLLAPSED) return "collapsed";
    if (AllianceId() == AllianceInfo::NONE) {
        if (isCollapsing) return "unownedcollapsing";
        return ActivityState() == ACTIVITY_BATTLE ? "unownedbattle" : "unowned";
    }
    const bool isOurs = IsOurs(AllianceId());
    if (isCollapsing && isOpen) return isOurs ? "allianceall" : "enemyall";
    if (isCollapsing) return isOurs ? "alliancecollapsing" : "enemycollapsing";
    if (isOpen) return isOurs ? "alliancerecap" : "enemyrecap";
    return isOurs ? "alliance" : "enemy";
}

}  // namespace qd
