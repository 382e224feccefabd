#pragma once
#include "Lib/Engine/Event/InputType.h"
#include "Platform/Math/Vector.h"
#include <vector>

namespace qd {

class Input;
struct Touch;

// Recognises gestures with fingers or the mouse, and writes them and the held keys into a log. Positions are in pixels
// from the lower left corner of the screen, times in seconds.
class PointerGestures {
public:
    static constexpr double LONG_PRESS_TIME = 0.35;
    static constexpr double DOUBLE_CLICK_MAX_TIME = 0.4;

    // Call one of these once a frame, after `Input::NextFrame`.
    void UpdateTouchState(const Input& input, double now);
    void UpdateMouseState(const Input& input, double now);
    // One step of the mouse wheel counts as a pinch by this distance.
    void SetWheelStep(float pixels) { mWheelStep = pixels; }

    // ---- The pointer: the mouse, or finger 0 ----
    const Vector2& AbsoluteDownPosition() const { return mAbsoluteDownPosition; }
    const Vector2& AbsoluteCurrentPosition() const { return mAbsoluteCurrentPosition; }
    const Vector2& AbsoluteCenterPoint() const { return mAbsoluteCenterPoint; }  // the middle between all fingers
    // How far the pointer has moved in this frame. The y axis points down.
    const Vector2& TranslateDelta() const { return mTranslateDelta; }
    // How much the distance between the fingers has changed in this frame, also by the mouse wheel.
    float ScaleDelta() const { return mScaleDelta; }
    // By how many degrees two fingers have turned clockwise in this frame.
    float RotationDelta() const { return mRotationDelta; }
    // the sum of all `RotationDelta` since the last finger was put down
    float AbsoluteRotation() const { return mAbsoluteRotation; }
    int NumberOfFingersDown() const { return mNumberOfFingersDown; }
    bool HasBeenDragged() const { return mHasBeenDragged; }
    bool IsValidDragDistance() const { return GetDistanceFromDownPoint() >= VALID_DRAG_DISTANCE; }
    float GetDistanceFromDownPoint() const { return length(mAbsoluteCurrentPosition - mAbsoluteDownPosition); }
    bool IsValidScaleDistance() const;
    // True if the press has ended because the window lost the focus.
    bool IsCanceled() const { return mIsCanceled; }

    // After a tap, actions wait for this time, since a second tap may follow.
    double WaitTimeForDoubleAction() const { return mWaitTimeForDoubleAction; }
    void SetWaitTimeForDoubleAction(double seconds) { mWaitTimeForDoubleAction = seconds; }

    // ---- The log of recent input, which contains each code only once ----
    const std::vector<InputCode>& Keys() const { return mKeys; }
    bool HasKey(InputCode code) const;
    InputCode LastInput() const { return mKeys.empty() ? InputCode(-1) : mKeys.back(); }
    bool AddKeyToList(InputCode code);  // false if the log already contains the code
    void InsertKeyAtIndex(InputCode code, size_t index) {
        mKeys.insert(mKeys.begin() + static_cast<std::ptrdiff_t>(index), code);
    }
    void RemoveKeyFromList(InputCode code) { std::erase(mKeys, code); }
    void RemoveAllGesturesFromLog();
    void RemoveLastGestureFromLog();  // removes everything after the last held key
    void ConvertLastKeyFromLongPressToNormalUp() { ConvertLast(INPUT_TYPE::TouchLongPress, INPUT_TYPE::TouchUp); }
    void ConvertLongHoldToDrag() { ConvertLast(INPUT_TYPE::TouchLongHold, INPUT_TYPE::TouchDrag); }
    bool IsDownAction() const;
    bool IsReleaseAction() const;

    float VALID_DRAG_DISTANCE = 30;
    float VALID_PINCH_DISTANCE = 0;

protected:
    static constexpr double NEVER = -1000;

    std::vector<InputCode> mKeys;
    bool mInputChanged = false;
    bool mBlockUntilRelease = false;
    double mWaitToProcess = NEVER;
    double mTimeOfLastDownEvent = NEVER;

private:
    void Note(InputCode code);
    void ConvertLast(INPUT_TYPE from, INPUT_TYPE to);
    bool IsSecondPress(const Vector2& position, double now) const;
    bool IsSecondRelease(double now) const;
    void BeginTouch(const Touch& touch, bool isAlone, double now);
    void MoveTouch(const Touch& touch);
    void EndTouch(const Touch& touch, bool isAlone, double now);
    void UpdatePair(const Touch& first, const Touch& second);
    void UpdateOtherButton(const Input& input);
    void TurnWheel(float notches, const Vector2& position);
    void PressLeftButton(const Vector2& position, double now);
    void ReleaseLeftButton(double now);

    Vector2 mAbsoluteDownPosition{}, mAbsoluteCurrentPosition{}, mAbsoluteCenterPoint{}, mTranslateDelta{};
    float mScaleDelta = 0, mRotationDelta = 0, mAbsoluteRotation = 0;
    // the distance between two fingers at the beginning of the gesture, and now
    float mAbsoluteDownScale = 0, mAbsoluteCurrentScale = 0;
    float mWheelStep = 80;
    int mNumberOfFingersDown = 0;
    bool mHasBeenDragged = false;
    bool mIsCanceled = false;
    bool mValidDoubleTapRange = false;  // the last press was soon after the one before it, and near to it
    bool mAwaitsLongHold = false;
    double mWaitTimeForDoubleAction = 0;
    double mTimeOfLastClickEvent = NEVER;
    double mTimeOfLastMoveEvent = NEVER;
    int mPair[2] = {-1, -1};  // the two fingers whose distance was measured in the last frame
    float mPairDistance = 0, mPairAngle = 0;
};

}  // namespace qd
