#pragma once
#include <vector>

namespace qd {

// Computes how the tabs of the fleets move under the player's finger. Their position is a number that grows to the
// right. The tabs are completely visible at the left and hidden at the right. In between only their edges are visible.
class TrayMotion {
public:
    enum class OpenState { Full, Mini, Closed };
    static constexpr float SWIPE = 50;  // the least length of a swipe

    TrayMotion(float open, float mini, float close) : mPlaces{open, mini, close}, mX(open) {}
    OpenState State() const { return mState; }
    float PlaceOf(OpenState state) const { return mPlaces[static_cast<size_t>(state)]; }
    float X() const { return mX; }
    void SetX(float x);  // call this when a finger stops the tabs while they are moving
    void Jump(OpenState state);

    // ---- A finger on the handle. During a tutorial the tray always opens ----
    void Press(float finger);
    void Drag(float finger);
    bool IsDragging() const { return mIsDragging; }
    bool Release(bool isTutorial);  // returns true if it was a swipe
    void Step(bool isTutorial);     // called for a tap: changes to the next state
    void Snap(bool isTutorial);     // called after a slow drag: changes to the nearest state
private:
    static constexpr size_t MOST_SAMPLES = 10;
    float mPlaces[3];
    float mX, mFinger = 0;
    OpenState mState = OpenState::Full;
    bool mIsDragging = false;
    std::vector<float> mSamples;  // the last positions of the finger
};

}  // namespace qd
