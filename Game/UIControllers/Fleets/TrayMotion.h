#pragma once
#include <vector>

namespace qd {

// Computes how the tray of fleet tabs moves under a finger. Its place is a number that grows to the right. The tray is
// open at the left and closed at the right. In between, it shows the edge of its tabs. This class doesn't use the
// interface itself.
class TrayMotion {
public:
    enum class OpenState { Full, Mini, Closed };
    static constexpr float SWIPE = 50;  // the length of the shortest swipe

    TrayMotion(float open, float mini, float close) : mPlaces{open, mini, close}, mX(open) {}
    OpenState State() const { return mState; }
    float PlaceOf(OpenState state) const { return mPlaces[static_cast<size_t>(state)]; }
    float X() const { return mX; }  // the tray's place
    void SetX(float x);             // to be called when a finger stops the tray while it moves
    void Jump(OpenState state);

    // ---- A finger on its handle; during a tutorial it always opens ----
    void Press(float finger);
    void Drag(float finger);  // called each frame
    bool IsDragging() const { return mIsDragging; }
    bool Release(bool isTutorial);  // returns true if it was a swipe
    void Step(bool isTutorial);     // called for a tap: goes to the next state
    void Snap(bool isTutorial);     // called after a slow drag: goes to the nearest state
private:
    static constexpr size_t MOST_SAMPLES = 10;
    float mPlaces[3];
    float mX, mFinger = 0;
    OpenState mState = OpenState::Full;
    bool mIsDragging = false;
    std::vector<float> mSamples;  // the last places of the finger
};

}  // namespace qd
