#pragma once
#include <vector>

namespace qd {

// How the tray of fleet tabs answers a finger. Places grow to the right: it is open at the left, shows the edge of its
// tabs in between, and is closed at the right. Knows nothing of the interface.
class TrayMotion {
public:
    enum class OpenState { Full, Mini, Closed };
    static constexpr float SWIPE = 50;  // the length of the shortest swipe

    TrayMotion(float open, float mini, float close) : mPlaces{open, mini, close}, mX(open) {}
    OpenState State() const { return mState; }
    float PlaceOf(OpenState state) const { return mPlaces[static_cast<size_t>(state)]; }
    float X() const { return mX; }  // where the tray is
    void SetX(float x);             // for a tray that is caught while it moves
    void Jump(OpenState state);

    // ---- A finger on its handle; during a tutorial it always opens ----
    void Press(float finger);
    void Drag(float finger);  // called each frame
    bool IsDragging() const { return mIsDragging; }
    bool Release(bool isTutorial);  // true: it was a swipe
    void Step(bool isTutorial);     // a tap: to the next state
    void Snap(bool isTutorial);     // a slow drag: to the nearest one
private:
    static constexpr size_t MOST_SAMPLES = 10;
    float mPlaces[3];
    float mX, mFinger = 0;
    OpenState mState = OpenState::Full;
    bool mIsDragging = false;
    std::vector<float> mSamples;  // where the finger was lately
};

}  // namespace qd
