#include "Game/Controllers/Combat/CombatController.h"
#include "Game/Controllers/Combat/Modules/CombatModuleController.h"
#include "Game/Controllers/Combat/Ships/CombatShipController.h"
#include "Game/Controllers/Combat/Weapons/CombatBeamWeaponController.h"
#include "Game/Controllers/Combat/Weapons/CombatStrickerController.h"
#include "Game/Data/BaseNames.h"
#include "Game/Doors/RootView.h"
#include "Lib/Core/Config.h"
#include "Lib/Core/Utils/OSTime.h"
#include "Lib/Engine/GameData/ContextList.h"
#include "Lib/Engine/GameData/ContextMap.h"

namespace qd {

using Role = BattleParticipants::Role;

CombatController::CombatController(Ref<IBattleComms> comms, Ref<IBattleStateListener> states, BattleStart start)
    : GameController(BATTLE_INSTANCE_CONTEXT_STR), mStart(std::move(start)), mBattleComms(std::move(comms)),
      mBattleStateListener(std::move(states)), mParticipants(mStart.IsSpectator ? Role::SPECTATOR : Role::FIGHTER) {
    RegisterTypes();
    WriteBeginning();
    doors::RootView::Combat.SetObject(this);
}

void CombatController::RegisterTypes() {
    SetDefaultType<CombatObjectController>();
    Register<CombatShipController>(CombatShipController::KIND);
    Register<CombatBonusNodeController>("BonusNode");
    RegisterMultiple<CombatModuleController>(BaseNames::MODULE_TAGS_ALL);
    Register<CombatComponentController>(CombatComponentController::KIND);
    Register<CombatBeamWeaponController>(CombatBeamWeaponController::KIND);
    Register<CombatStrickerController>(CombatStrickerController::KIND);
}

// ---- Values in the data tree ----

void CombatController::WriteBeginning() {
    const std::pair<std::string_view, bool> setup[] = {{"isReplay", IsReplay()}, {"isPlaying", true},
        {"isComplete", false}, {"isFvF", true}, {"isBaseDef", false}, {"isSpectator", IsPlayerSpectator()}};
    for (const auto& [name, value] : setup) WriteSetup(name, value);
    Context& node = *CurrentContext();
    for (const std::string_view list : {"mods", "spectators"}) node.ClearData(list);
    node.Get<ContextList>("mods");
    for (const std::string_view count : {"weapChargeRem", "spectatorCount", "stars.num"}) node.SetItem(count, 0);
    node.SetItem("warning", "");
}

void CombatController::WriteSetup(std::string_view name, bool value) const {
    if (Context* node = CurrentContext()) node->SetItem("setup." + std::string(name), value ? 1 : 0);
}

void CombatController::AddModifier(std::string_view tag) const {
    const Ref<Context> modifier = New<ContextMap>();
    modifier->SetItem("tag", std::string(tag));
    modifier->SetItem("active", 1);
    CurrentContext()->SetItem("mods.NEW", modifier);
}

IBattleScene& CombatController::Scene() const {
    static IBattleScene none;
    IBattleScene* scene = mScene.Get();
    return scene ? *scene : none;
}

// ---- Update of each frame ----

void CombatController::Update(float dt) {
    constexpr uint32_t LONG_FRAME = 1000, FILTER_PROJECTILES_TIME = 3000;
    DebugUtils::Assert(dt >= 0, "Combat controller: negative dt ", dt);
    const int round = mRound;
    CheckServerSilence();
    const uint32_t frame = CatchUp(mClock.Count(std::max(dt, 0.f)));
    mObjectUpdater.SkipProjectilesUntil(
        !IsReplay() && frame > FILTER_PROJECTILES_TIME ? mClock.ServerTime() + frame : 0);
    if (IsRound(round)) ProcessNextBattleState(frame);
    if (!IsRound(round) || mCurrentState == CombatState::End) return;
    const uint32_t step = mClock.Advance(
        frame, IsReplay() || frame < LONG_FRAME ? BattleClock::Pace::SMOOTH : BattleClock::Pace::AT_ONCE);
    MoveObjects(frame, step);
    if (IsRound(round)) UpdateParticipants();
    if (IsRound(round)) CountDown(frame);
}

// Returns how many milliseconds of the battle to process in this frame. If messages from the server have piled up, all
// but the last second of them is processed at once.
uint32_t CombatController::CatchUp(uint32_t frame) const {
    constexpr uint32_t MAX_QUEUED_TIME = 1000;
    constexpr int BACKLOG = 3;
    if (IsReplay() || mClock.ServerTime() == 0 || !mBattleStateListener
        || mBattleStateListener->NumQueuedStates() < BACKLOG)
        return frame;
    const uint32_t queued = mBattleStateListener->CalculateQueuedTime(mClock.ServerTime());
    return std::max(frame, queued - std::min(queued, MAX_QUEUED_TIME));
}

void CombatController::ProcessNextBattleState(uint32_t frame) {
    const int round = mRound;
    uint32_t advance = 0;
    while (IsRound(round) && mBattleStateListener && advance < frame && mCurrentState != CombatState::End) {
        const Ref<const comms::BattleState> state = mBattleStateListener->NextBattleState();
        if (!state) break;
        advance += ProcessBattleState(state);
    }
    if (advance > 0) mClock.ExpectNextState(BattleClock::SERVER_FRAME);
}

uint32_t CombatController::ProcessBattleState(Ref<const comms::BattleState> state) {
    if (state->pingResponse) return 0;
    const uint32_t advance = mClock.UpdateFrom(
        *state, mCurrentState == CombatState::Begun || mCurrentState == CombatState::End);
    mStateHandler.ProcessState({.State = std::move(state), .ShowAt = mClock.DueTime()});
    return advance;
}

// Ships that wait to join the battle move by real time, as the battle's own time doesn't run before it begins.
void CombatController::MoveObjects(uint32_t frame, uint32_t step) {
    const int round = mRound;
    const bool hasBegun = mCurrentState == CombatState::Begun;
    for (size_t i = 0; i < mShips.size() && IsRound(round); ++i) {
        CombatShipController& ship = *mShips[i];
        const CombatBattleParticipantInfo* owner = mParticipants.At(ship.Owner.Participant);
        ship.Update({.Time = mClock.ClientTime(),
            .Step = owner && owner->JoinTime.IsRunning() ? frame : step,
            .HasBegun = hasBegun});
    }
    const BattleFrame seen{.Time = mClock.ClientTime(), .Step = step, .HasBegun = hasBegun};
    for (size_t i = 0; i < mBeamWeapons.size() && IsRound(round); ++i) mBeamWeapons[i]->Update(seen);
    for (size_t i = 0; i < mModules.size() && IsRound(round); ++i) mModules[i]->Update(seen);
}

// ---- Participants ----

bool CombatController::IsFriendlySide(uint32_t side) const {
    if (mSide != 0 && !IsPlayerSpectator()) return side == mSide;
    const CombatBattleParticipantInfo* first = mParticipants.At(0);
    return first && first->Side() == side;
}

void CombatController::UpdateParticipants() {
    std::array<float, BattleParticipants::LIMIT> health{}, most{};
    const auto add = [&](int slot, const auto& vitals) {
        health[slot] += std::max(vitals.NonNormalisedHealth(), 0.f);
        most[slot] += vitals.MaxHealth();
    };
    for (const auto& ship : mShips)
        if (ship->Owner.Participant >= 0 && !ship->Spawn.ShipWasSpawned()) add(ship->Owner.Participant, ship->Vitals);
    if (const int owner = mModules.empty() ? BattleParticipants::NONE : mParticipants.IndexOf(mFacts.BaseOwner);
        owner != BattleParticipants::NONE)
        for (const auto& module : mModules)
            if (!module->IsField()) add(owner, module->Vitals);
    for (int slot = 0; slot < BattleParticipants::LIMIT; ++slot)
        if (CombatBattleParticipantInfo* participant = mParticipants.At(slot))
            participant->SetHealth(health[slot], most[slot]);
}

void CombatController::StartJoinTime(CombatBattleParticipantInfo& participant, float milliseconds) {
    participant.JoinTime.Set(milliseconds, mClock.ServerTime());
    ShowJoinTime(participant);
    if (Context* node = CurrentContext())
        node->SetItem("joiningPlayers." + ToText(participant.ParticipantIndex()) + ".max", milliseconds / 1000);
}

void CombatController::ShowJoinTime(const CombatBattleParticipantInfo& participant) const {
    if (Context* node = CurrentContext())
        node->SetItem(
            "joiningPlayers." + ToText(participant.ParticipantIndex()) + ".rem", participant.JoinTime.Left() / 1000);
}

void CombatController::CountDown(uint32_t frame) {
    const int round = mRound;
    mStartCountdown.Pass(frame, mClock.ServerTime());
    mWaveCountdown.Pass(frame, mClock.ServerTime());
    for (int slot = 0; slot < BattleParticipants::LIMIT && IsRound(round); ++slot) {
        CombatBattleParticipantInfo* participant = mParticipants.At(slot);
        if (!participant) continue;
        const bool isRunning = participant->JoinTime.IsRunning();
        participant->JoinTime.Pass(frame, mClock.ServerTime());
        if (isRunning) ShowJoinTime(*participant);
        if (!participant->JoinTime.IsRunning() && Scene().IsJoiningFleetHighlighted(slot))
            Scene().SetParticipantShipsHighlightState(slot, false);
    }
}

// ---- The connection ----

bool CombatController::IsBadInternetConnection() const {
    // the player gets a warning if the battle's server has sent nothing for so many milliseconds
    constexpr int64_t BATTLE_NETWORK_WARNING = 2100;
    const IBattleStateListener* states = mBattleStateListener.Get();
    return states && !IsReplay() && !mIsEnding && mCurrentState != CombatState::End && states->NumQueuedStates() == 0
        && states->NumStatesInSocketBuffer() == 0
        && std::max(states->LastMessageTimestamp(), mNoStateExpectedUntil) + BATTLE_NETWORK_WARNING
        < OSTime::GetUTCTimeMilli();
}

void CombatController::CheckServerSilence() {
    if (mStartCountdown.IsRunning()) mNoStateExpectedUntil = OSTime::GetUTCTimeMilli();
    const bool isSilent = IsBadInternetConnection();
    if (std::exchange(mIsSilent, isSilent) == isSilent) return;
    if (isSilent)
        log.Warn("No battle state since ", OSTime::GetUTCTimeMilli() - mBattleStateListener->LastMessageTimestamp(),
            " ms, at ", mClock.ServerTime());
}

// ---- Start and end ----

void CombatController::SetCurrentState(CombatState state) {
    if (std::exchange(mCurrentState, state) == state) return;
    log.Info("Entered Combat State: ", state);
    if (state == CombatState::Begun)
        for (const auto& ship : mShips) ship->Status.ApplyCombatModifier(std::exchange(ship->Owner.Modifiers, {}));
}

void CombatController::WinStar(uint32_t star) {
    if (star < 1 || star > mStars.size())
        return log.Error("star id ", static_cast<int>(star) - 1, " out of array bounds ", mStars.size());
    if (mStars.test(star - 1)) return;
    mStars.set(star - 1);
    if (Context* node = CurrentContext()) node->SetItem("stars.num", static_cast<int>(mStars.count()));
    OnStarWon.Raise();
}

void CombatController::SetReceivedFullState() {
    mHasReceivedFullState = true;
    OnReceivedFullState.Raise();
}

void CombatController::End(std::string battleLog) {
    mBattleLog = std::move(battleLog);
    SetCurrentState(CombatState::End);
    if (!IsDisposed()) OnBattleEnded.Raise(mBattleLog, std::string_view(BattleId()).substr(0, BattleId().find('|')));
}

void CombatController::Forget(ObjectController& object) {
    const auto isIt = [&](const auto& held) { return held.Get() == &object; };
    std::erase_if(mShips, isIt);
    std::erase_if(mModules, isIt);
    std::erase_if(mBeamWeapons, isIt);
    GameController::Forget(object);
}

void CombatController::ForgetObjects() {
    mShips.clear();
    mModules.clear();
    mBeamWeapons.clear();
}

void CombatController::Clear() {
    ++mRound;
    ForgetObjects();
    GameController::Clear();
    mParticipants.Clear();
    mObjectUpdater.Clear();
    mFacts = {};
    mStartCountdown = mWaveCountdown = {};
    mClock = {};
    mCurrentState = CombatState::Init;
    mSide = 0;
    mBattleLog.clear();
    mStars.reset();
    mHasReceivedFullState = mIsEnding = false;
    if (!IsDisposed()) WriteBeginning();
}

void CombatController::Dispose() {
    ++mRound;
    ForgetObjects();
    GameController::Dispose();
    Context::Root().ClearData(BATTLE_INSTANCE_CONTEXT_STR);
}

}  // namespace qd
