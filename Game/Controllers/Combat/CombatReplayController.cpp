#include "Game/Controllers/Combat/CombatReplayController.h"
#include "Game/Comms/Combat/BattleReplayStream.h"
#include "Game/Controllers/Base/BaseController.h"
#include "Game/Controllers/Combat/Ships/CombatShipController.h"
#include "Game/Doors/RootView.h"
#include "Lib/Core/Utils/TimeManager.h"

namespace qd {

CombatReplayController::CombatReplayController(Ref<BattleReplayStream> recording)
    : CombatController(New<NullBattleComms>(), recording, {.IsSpectator = true, .IsReplay = true}),
      mReplayStream(std::move(recording)) {}

void CombatReplayController::Dispose() {
    TimeManager::TimeScale = 1;
    CombatController::Dispose();
}

const std::string& CombatReplayController::ReplayId() const { return mReplayStream->ReplayId(); }

bool CombatReplayController::IsFinished() const { return mFramePos >= mReplayStream->NumQueuedStates(); }

void CombatReplayController::Update(float dt) { CombatController::Update(dt * TimeManager::TimeScale); }

// Processes the recorded battle states up to the present moment, and slightly further, since ships move towards their
// positions in the next state. After a long frame, the next frames catch up.
void CombatReplayController::ProcessNextBattleState(uint32_t frame) {
    constexpr int MAX_FRAMES_PROCESSED = 10;
    const int round = Round();
    uint32_t advance = 0;
    for (int i = 0; i < MAX_FRAMES_PROCESSED && !IsFinished()
        && frame + mClock.RealTime() + BattleClock::LAG >= mClock.ServerTime();
        ++i) {
        advance += ProcessBattleState(mReplayStream->GetBattleState(mFramePos++));
        if (!IsRound(round)) return;
        if (!IsFinished()) continue;
        WriteSetup("isComplete", true);
        SetPauseState(true);
    }
    if (advance > 0) mClock.ExpectNextState(advance);
}

// ---- Pause, speed and restart ----

// At its end, the recording counts as paused, but the game's time goes on: the last shots still hit, and explosions
// end, as in a real battle.
void CombatReplayController::SetPauseState(bool isPaused) {
    isPaused |= IsFinished();
    if (std::exchange(mIsPaused, isPaused) == isPaused) return;
    WriteSetup("isPlaying", !isPaused);
    TimeManager::TimeScale = isPaused && !IsFinished() ? 0 : 1;
}

void CombatReplayController::FastForward() {
    constexpr float FASTEST = 16;
    if (!mIsPaused) TimeManager::TimeScale = TimeManager::TimeScale < FASTEST ? TimeManager::TimeScale * 2 : 1;
}

void CombatReplayController::Restart() {
    Clear();
    if (IsDisposed()) return;
    Scene().Restart();
    mFramePos = 0;
    mIsPaused = false;
    TimeManager::TimeScale = 1;
    const int round = Round();
    ProcessNextBattleState(0);
    if (!IsRound(round)) return;
    for (const auto& ship : std::vector(Ships())) ship->SnapToInterpolationTarget();
}

// ---- The first lesson ----

CombatTutorialController::CombatTutorialController(
    Ref<IBattleComms> comms, Ref<IBattleStateListener> states, BattleStart start)
    : CombatController(std::move(comms), std::move(states), std::move(start)) {
    Comms()->SetIsTutorial(true);
}

int CombatTutorialController::MapId() const {
    const Ref<BaseController> base = doors::RootView::Base();
    return base ? base->MapId() : CombatController::MapId();
}

bool CombatTutorialController::IsBadInternetConnection() const {
    return Comms()->IsConnected() && CombatController::IsBadInternetConnection();
}

}  // namespace qd
