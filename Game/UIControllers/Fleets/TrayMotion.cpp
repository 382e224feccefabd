#include "Game/UIControllers/Fleets/TrayMotion.h"
#include <algorithm>
#include <cmath>

namespace qd {

void TrayMotion::SetX(float x) { mX = std::clamp(x, PlaceOf(OpenState::Full), PlaceOf(OpenState::Closed)); }

void TrayMotion::Jump(OpenState state) {
    mState = state;
    mX = PlaceOf(state);
}

void TrayMotion::Press(float finger) {
    mIsDragging = true;
    mFinger = finger;
    mSamples = {finger};
}

void TrayMotion::Drag(float finger) {
    if (!mIsDragging) return;
    if (mSamples.size() == MOST_SAMPLES) mSamples.erase(mSamples.begin());
    mSamples.push_back(finger);
    const float x = mX + finger - mFinger;
    if (x < PlaceOf(OpenState::Full) || x > PlaceOf(OpenState::Closed)) return;
    mX = x;
    mFinger = finger;
}

bool TrayMotion::Release(bool isTutorial) {
    if (!mIsDragging) return false;
    mIsDragging = false;
    const float way = mSamples.back() - mSamples.front();
    const bool isSwipe = !isTutorial && mSamples.size() > 2 && std::abs(way) > SWIPE;
    if (isSwipe) mState = way > 0 ? OpenState::Closed : OpenState::Full;
    return isSwipe;
}

void TrayMotion::Step(bool isTutorial) {
    if (isTutorial || mState == OpenState::Closed) mState = OpenState::Full;
    else mState = mState == OpenState::Full ? OpenState::Mini : OpenState::Closed;
}

void TrayMotion::Snap(bool isTutorial) {
    const float open = PlaceOf(OpenState::Full), mini = PlaceOf(OpenState::Mini), close = PlaceOf(OpenState::Closed);
    if (isTutorial || mX < (open + mini) / 2) mState = OpenState::Full;
    else mState = mX < (mini + close) / 2 ? OpenState::Mini : OpenState::Closed;
}

}  // namespace qd
