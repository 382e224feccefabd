#pragma once
#include "Platform/Base/Random.h"
#include "Tests/EndToEnd/GameRun.h"

namespace qd {

// Presses the purse about once a second while the steps wait, as a player whose next click is under way, and tells of
// each press that met what had come by itself less than half a second before.
class HastyPlayer : public ZelObject {
public:
    static HastyPlayer& Shared();
    void Begin(GameRun& game);
    void Wait(GameRun& game, double seconds);  // without a press unless it has begun
    void End();
    std::string Tell() const;
    int Taken() const { return mTaken; }  // presses that went to what had only just come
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
