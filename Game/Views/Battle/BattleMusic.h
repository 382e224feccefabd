#pragma once
#include "Platform/Base/Disposable.h"

namespace qd {

class CombatController;

// The music of a battle. It is tense until the first order is given and wilder while many shots hit, and the last
// seconds have a piece of their own.
class BattleMusic : public Disposable {
public:
    explicit BattleMusic(const CombatController& battle);
    void Dispose() override;  // starts the peaceful music again
    void Update(float dt);
    void AdjustBattleIntensity(int hits) { mIntensityCount += hits; }
    void BeginFight();  // call it when the first order is given
    void Restart();     // call it when a replay starts again, or when few shots hit
private:
    enum class State { Tension, Low, High, End };  // the audio mixer uses these numbers
    void SetState(State state);
    void JudgeHits();
    const CombatController& mBattle;
    State mState = State::Tension;
    int mIntensityCount = 0;                                       // hits since the count last began
    float mCountTimeLeft = 0, mWarmupTime = 0, mCooldownTime = 0;  // seconds that are left; 0: the timer doesn't run
};

}  // namespace qd
