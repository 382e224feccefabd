#pragma once
#include "Game/Controllers/Combat/CombatController.h"

namespace qd {

class BattleReplayStream;

// A recorded battle, played in real time. The player can pause it, speed it up and restart it. While it plays, it sets
// the speed of the game's time.
class CombatReplayController : public CombatController {
public:
    explicit CombatReplayController(Ref<BattleReplayStream> recording);
    std::string_view ControllerTypeName() const override { return "CombatReplayController"; }
    void Update(float dt) override;
    void Dispose() override;

    const std::string& ReplayId() const;
    bool IsPaused() const { return mIsPaused; }
    bool IsFinished() const;
    void SetPauseState(bool isPaused);  // has no effect at the recording's end
    void TogglePause() { SetPauseState(!mIsPaused); }
    void FastForward();  // doubles the speed; if it is already 16 times the normal speed, makes it normal again
    void Restart();

protected:
    void ProcessNextBattleState(uint32_t frame) override;
private:
    const Ref<BattleReplayStream> mReplayStream;
    int mFramePos = 0;
    bool mIsPaused = false;
};

// The battle of the tutorial. At its end, the tutorial goes on. A lost connection causes no warning.
class CombatTutorialController : public CombatController {
public:
    CombatTutorialController(Ref<IBattleComms> comms, Ref<IBattleStateListener> states, BattleStart start);
    int MapId() const override;
protected:
    bool IsBadInternetConnection() const override;
};

}  // namespace qd
