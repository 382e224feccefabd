#include "Game/Controllers/Meta/MetaObjectController.h"
#include "Game/Comms/Sector/SectorGatewayConnection.h"
#include "Game/Controllers/Meta/MetaController.h"
#include "Game/Doors/Popups.h"
#include "Game/Doors/RootView.h"
#include "Game/Doors/Session.h"
#include "Game/Utils/VipPath.h"
#include "Lib/Core/Config.h"
#include "Lib/Core/Utils/TimeManager.h"
#include "Lib/Engine/ClientSettings/ClientSettingsManager.h"
#include "Lib/Engine/Event/Scheduler.h"

namespace qd {

const LineTable<MetaObjectController> MetaObjectController::LINES{
    // clang-format off
    // the object is here
    {decltype(LINES)::On<&MetaObjectController::ResponseOnInstanceMoved>("p")},
    // the object has arrived here
    {decltype(LINES)::On<&MetaObjectController::ResponseOnInstanceMoved>("i")},
    // the object is gone
    {decltype(LINES)::On<&MetaObjectController::ResponseOnRemoveLine>("r")},
    // values that never change
    {decltype(LINES)::On<&MetaObjectController::ResponseOnAttributes>("ac")},
    // values that change
    {decltype(LINES)::On<&MetaObjectController::ResponseOnAttributes>("av")},
    // a battle with the object will begin
    {decltype(LINES)::On<&MetaObjectController::ResponseOnBattleLine>("ba")},
    // the battle begins in so many seconds, or has begun
    {decltype(LINES)::On<&MetaObjectController::ResponseOnBattleCreatedLine>("bj")},
    // the battle doesn't take place
    {decltype(LINES)::On<&MetaObjectController::ResponseOnBattleCancelledLine>("bc")},
    // the battle is over
    {decltype(LINES)::On<&MetaObjectController::ResponseOnBattleResolvedLine>("br")},
    // the medals of the owner
    {decltype(LINES)::On<&MetaObjectController::ResponseOnScoreChanged>("sc")},
    // for how long other players can't attack the owner; TIME_LEFT is in milliseconds
    {decltype(LINES)::On<&MetaObjectController::ResponseOnPvpInfo>("pvp")},
    // whether the player could join the battle; -2: it is full
    {decltype(LINES)::On<&MetaObjectController::ResponseOnBattleAssistanceResult>("bar")},
    // whether the player may join the battle; 0: no
    {decltype(LINES)::On<&MetaObjectController::ResponseOnCanAssistResult>("casr")},
    // clang-format on
};

void MetaObjectController::Init() {
    Write({{"allianceStance", static_cast<int>(AllianceStance::REMOVE_FRIENDLY)}, {"hasfocus", 0}});
    SetActivityState(ACTIVITY_IDLE);
    if (const Ref<PlayerRelations> relations = doors::RootView::Relations()) {
        relations->OnAllianceChanged.Add<&MetaObjectController::OnAllianceChanged>(this);
        relations->OnPlayerChanged.Add<&MetaObjectController::OnPlayerChanged>(this);
    }
}

void MetaObjectController::Dispose() {
    UnRegisterForUpdate();
    ObjectController::Dispose();
}

Ref<MetaController> MetaObjectController::Controller() const { return dynamic_cast<MetaController*>(Scope()); }

Ref<SectorGatewayConnection> MetaObjectController::Comms() const { return Controller()->SectorComms(); }

int MetaObjectController::MapId() const { return Controller()->MapId(); }

std::string MetaObjectController::ChatCoordinateString() const {
    const Vector2 coord = Controller()->Geometry().ToUserCoord(Pos());
    return ToText(MapId()) + "," + ToText(static_cast<int>(coord.x)) + "," + ToText(static_cast<int>(coord.y));
}

// ---- Owner, alliance and relation ----

void MetaObjectController::SetPlayerId(Text id) {
    mPlayerId = id;
    if (!FromText(id, mPlayerIdInt)) mPlayerIdInt = 0;
    mIsOwnedByLocalPlayer = !id.empty() && id == Text(Config::Inst().USER_ID);
    Node().SetPlainText("playerId", id);
    OnPlayerIdSet.Raise(mPlayerId);
}

void MetaObjectController::SetAlliance(const AllianceInfo& alliance) {
    mAlliance = alliance;
    OnAllianceChanged(mAlliance.Id);
}

bool MetaObjectController::IsAlliedWithLocalPlayer() const {
    const Ref<PlayerRelations> relations = doors::RootView::Relations();
    return relations && relations->IsAllied(mAlliance.Id);
}

void MetaObjectController::SetRelation(AllianceStance stance) {
    mRelation = stance;
    Node().SetItem("allianceStance", static_cast<int>(stance));
    OnUpdateRelation.Raise();
}

void MetaObjectController::OnAllianceChanged(Text allianceId) {
    if (!allianceId.empty() && allianceId != mAlliance.Id) return;
    const Ref<PlayerRelations> relations = doors::RootView::Relations();
    const AllianceStance stance = relations ? relations->RelationTo(mAlliance.Id).value_or(AllianceStance::NEUTRAL)
                                            : AllianceStance::NEUTRAL;
    if (stance != mRelation) SetRelation(stance);
    // the owner may have joined or left the player's alliance, which `mRelation` doesn't show
    else OnUpdateRelation.Raise();
}

void MetaObjectController::OnPlayerChanged(Text playerId) {
    if (playerId.empty() || playerId == mPlayerId) OnUpdateRelation.Raise();
}

// ---- Properties ----

void MetaObjectController::SetTimer(float seconds, double completed) {
    if (seconds > 0) mTimer.Start(seconds, completed, nullptr);
    else mTimer.Stop();
}

void MetaObjectController::SetHealth(float health) {
    if (std::exchange(mHealth, health) != health) OnHealthChanged.Raise(health);
}

void MetaObjectController::SetScore(int score) { mScore = score; }

void MetaObjectController::SetConstVarsLoaded() {
    if (!std::exchange(mConstVarsLoaded, true)) OnConstVarsLoaded.Raise(*this);
}

void MetaObjectController::SetVIPRank(Text rank) { Node().SetItem("vipRank", VipPath(rank)); }

void MetaObjectController::ResponseOnPvpInfo(LineSubject, int duration, float timeLeft) {
    mPvpBlockingDuration = duration;
    mPvpBlockingEnd = TimeManager::GetTimeSeconds() + static_cast<double>(timeLeft) / 1000;
}

float MetaObjectController::PvpBlockingTimeLeft() const {
    return static_cast<float>(std::max(0.0, mPvpBlockingEnd - TimeManager::GetTimeSeconds()));
}

void MetaObjectController::UpdateLeaderBoardScoreContext() const {
    if (mIsOwnedByLocalPlayer || !CurrentContext()) return;
    const Context* player = Context::Root().Exists("instances.base.PlayerInfo");
    const Context* values = Context::Root().Exists("global.vars");
    if (!player || !values)
        return log.Error("Unable to find ", player ? "" : "player info", values ? "" : "global data",
            " when updating leader board score");
    const auto number = [](const Context& node, Text key) {
        return static_cast<double>(node.GetValueOrElse(key, 0.f));
    };
    const double ahead = (mScore - number(*player, "lbScore")) / number(*values, "leaderBoardA");
    const double chance = 1 / (std::pow(number(*values, "leaderBoardExponent"), ahead) + 1);
    const double gain = player->Item("lbDisabled") ? 0 : (1 - chance) * number(*values, "leaderBoardK");
    Node().SetItem("potentialScoreGain", std::isfinite(gain) ? static_cast<int>(gain) : 0);
}

// ---- Position and activity ----

void MetaObjectController::SetPos(Vector2 pos) {
    mPos = pos;
    OnPosChanged.Raise(pos);
}

void MetaObjectController::RegisterForUpdate() {
    if (IsDisposed()) return;
    // The scheduler may be about to remove the object, because its last movement has just ended. So the object is
    // registered again, even if it still seems to be registered.
    mIsRegisteredForUpdate = true;
    Scheduler::Inst().Register(Ref<ISchedule>(this));
}

void MetaObjectController::UnRegisterForUpdate() {
    if (std::exchange(mIsRegisteredForUpdate, false)) Scheduler::Inst().Unregister(Ref<ISchedule>(this));
}

bool MetaObjectController::OnUpdate(float /*deltaTime*/) {
    if (!OnPosChanged.IsEmpty()) OnPosChanged.Raise(Pos());
    return IsDisposed() || !IsMoving();
}

void MetaObjectController::SetActivityState(Text state) {
    const std::string old = std::exchange(mActivityState, std::string(state));
    Node().SetItem("activity.type", state);
    if (state != ACTIVITY_BATTLE) Node().SetItem(ACTIVITY_BATTLE_STATE, BATTLE_NONE);
    FireBattleStateChangeEvent(BATTLE_NONE);
    OnActivityStateChanged.Raise(old, mActivityState);
}

void MetaObjectController::FireBattleStateChangeEvent(Text state) {
    OnBattleStateChange.Raise(state);
    TriggerContextMenuStateChange();
}

void MetaObjectController::ResponseOnRemove(Text reason) {
    OnRemove.Raise(reason);
    Dispose();
}

// ---- Battles ----

bool MetaObjectController::IsInCoopBattle() const {
    return IsInBattle() && Controller()->Battles().IsCoopBattle(mBattleId);
}

int MetaObjectController::FreeBattleSlots() const {
    return IsInBattle() ? Controller()->Battles().FreeSlots(mBattleId) : 0;
}

void MetaObjectController::ResponseOnBattle(Text battleId) {
    Controller()->Battles().RegisterBattle(battleId, *this);
    mBattleId = battleId;
    SetActivityState(ACTIVITY_BATTLE);
    Node().SetItem(ACTIVITY_BATTLE_STATE, BATTLE_PENDING);
    FireBattleStateChangeEvent(BATTLE_PENDING);
}

void MetaObjectController::ResponseOnBattleCreated(const NewBattle& battle) {
    mBattleServerId = battle.ServerId;
    mIsBaseBattle = battle.IsBaseBattle;
    mIsLeader = battle.IsLeader;
    ResponseOnBattle(battle.Id);
    MapBattles& battles = Controller()->Battles();
    if (mIsLeader) battles.SetCoopLeader(*this);
    const Text state = battle.SecondsToStart > 0 ? BATTLE_STARTING : BATTLE_STARTED;
    Node().SetItem(ACTIVITY_BATTLE_STATE, state);
    if (mIsOwnedByLocalPlayer && IsInCoopBattle()) ClientSettingsManager::Inst().SetSessionValue("atkc_popup", true);
    if (mIsOwnedByLocalPlayer && battles.HasEnemyPlayer(mBattleId)) doors::Session::OnPVPBattle();
    FireBattleStateChangeEvent(state);
}

void MetaObjectController::LeaveBattle() {
    Controller()->Battles().Forget(*this);
    mBattleId.clear();
    mBattleServerId.clear();
    SetActivityState(ACTIVITY_IDLE);
}

static void SayWhyNotJoined(std::string_view message) {
    doors::Popups::ShowOutcome(
        {.Tag = "BATTLE_ASSIST_FAILED", .Title = "[/s.dialog_atkc_title]", .Message = std::string(message)});
}

void MetaObjectController::ResponseOnBattleAssistanceResult(LineSubject, SkippedToken, Text result, Text player) {
    constexpr Text FULL = "-2";
    if (player == Text(Config::Inst().USER_ID) && result == FULL) SayWhyNotJoined("[/s.coopjoinfailed_alreadyfull]");
}

void MetaObjectController::ResponseOnCanAssistResult(LineSubject, SkippedToken, int result) {
    if (mIsOwnedByLocalPlayer && result < 1) SayWhyNotJoined("[/s.coopjoinfailed_notwhitelisted]");
}

}  // namespace qd
