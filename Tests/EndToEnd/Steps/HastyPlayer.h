#pragma once
#include "Platform/Base/Random.h"
#include "Tests/EndToEnd/GameRun.h"

namespace qd {

// While other steps wait, taps the button with the player's coins about once a second. Reports each tap that hit
// something which had appeared by itself less than half a second before.
class HastyPlayer : public ZelObject {
public:
    static HastyPlayer& Shared();
    void Begin(GameRun& game);
    void Wait(GameRun& game, double seconds);  // only taps after `Begin`
    void End();
    std::string Tell() const;
    int Taken() const { return mTaken; }  // number of taps that hit something new
    int Presses() const { return mPresses; }
private:
    double Age() const;
    void Look();
    void ResponseOnPress(bool isDown);

    Random mRandom{7};
    bool mIsOn = false, mIsOwn = false, mIsHit = false;
    std::string mFront, mAsked;
    double mSince = 0, mPressedAt = 0, mSkippedAt = 0, mAskedAge = 0;
    int mPresses = 0, mMet = 0, mTaken = 0;
};

}  // namespace qd
