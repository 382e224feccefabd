#pragma once
#include "Game/Controllers/Combat/CombatController.h"

namespace qd {

class BattleReplayStream;

// A stored battle, played by real time. It can be paused, hurried and begun anew; at its end it stands still. While it
// goes on, it sets the game's time scale.
class CombatReplayController : public CombatController {
public:
    explicit CombatReplayController(Ref<BattleReplayStream> recording);
    std::string_view ControllerTypeName() const override { return "CombatReplayController"; }
    void Update(float dt) override;
    void Dispose() override;

    const std::string& ReplayId() const;
    bool IsPaused() const { return mIsPaused; }
    bool IsFinished() const;
    void SetPauseState(bool isPaused);  // a replay that is finished stays paused
    void TogglePause() { SetPauseState(!mIsPaused); }
    void FastForward();  // 2, 4, 8 and 16 times as fast, then at the usual speed again
    void Restart();

protected:
    void ProcessNextBattleState(uint32_t frame) override;
private:
    const Ref<BattleReplayStream> mReplayStream;
    int mFramePos = 0;  // position of the next state in the recording
    bool mIsPaused = false;
};

// The battle of the first lesson. The lesson goes on when the server ends the battle, and doesn't warn of a lost
// connection.
class CombatTutorialController : public CombatController {
public:
    CombatTutorialController(Ref<IBattleComms> comms, Ref<IBattleStateListener> states, BattleStart start);
    int MapId() const override;  // the map where the player's base is
protected:
    bool IsBadInternetConnection() const override;
};

}  // namespace qd
