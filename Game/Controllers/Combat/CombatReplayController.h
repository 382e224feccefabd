#pragma once
#include "Game/Controllers/Combat/CombatController.h"

namespace qd {

class BattleReplayStream;

// A stored battle, played in real time. It can be paused, sped up and restarted, and stops at its end. While it plays,
// it sets the game's time scale.
class CombatReplayController : public CombatController {
public:
    explicit CombatReplayController(Ref<BattleReplayStream> recording);
    std::string_view ControllerTypeName() const override { return "CombatReplayController"; }
    void Update(float dt) override;
    void Dispose() override;

    const std::string& ReplayId() const;
    bool IsPaused() const { return mIsPaused; }
    bool IsFinished() const;
    void SetPauseState(bool isPaused);  // a finished replay can't be resumed
    void TogglePause() { SetPauseState(!mIsPaused); }
    void FastForward();  // plays 2, 4, 8, then 16 times as fast, and then at normal speed again
    void Restart();

protected:
    void ProcessNextBattleState(uint32_t frame) override;
private:
    const Ref<BattleReplayStream> mReplayStream;
    int mFramePos = 0;  // the index of the next state in the recording
    bool mIsPaused = false;
};

// The battle of the tutorial. When the server ends the battle, the tutorial continues. A lost connection causes no
// warning.
class CombatTutorialController : public CombatController {
public:
    CombatTutorialController(Ref<IBattleComms> comms, Ref<IBattleStateListener> states, BattleStart start);
    int MapId() const override;  // the map where the player's base is
protected:
    bool IsBadInternetConnection() const override;
};

}  // namespace qd
