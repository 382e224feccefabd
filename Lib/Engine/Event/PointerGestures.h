#pragma once
#include "Lib/Engine/Event/InputType.h"
#include "Platform/Math/Vector.h"
#include <vector>

namespace qd {

class Input;
struct Touch;

// Recognises gestures of fingers and mouse, and writes them into a log of codes, together with the keys that are held.
// It doesn't use the window or the clock, so tests can give it any input. Positions are in pixels from the lower left
// corner of the screen, times in seconds.
class PointerGestures {
public:
    static constexpr double LONG_PRESS_TIME = 0.35;
    static constexpr double DOUBLE_CLICK_MAX_TIME = 0.4;

    // Call one of these once a frame, after `Input::NextFrame`.
    void UpdateTouchState(const Input& input, double now);
    void UpdateMouseState(const Input& input, double now);
    // A notch of the wheel counts as a pinch by so many pixels.
    void SetWheelStep(float pixels) { mWheelStep = pixels; }

    // ---- The pointer: the mouse, or finger 0 ----
    const Vector2& AbsoluteDownPosition() const { return mAbsoluteDownPosition; }
    const Vector2& AbsoluteCurrentPosition() const { return mAbsoluteCurrentPosition; }
    const Vector2& AbsoluteCenterPoint() const { return mAbsoluteCenterPoint; }  // between all fingers
    // How far the pointer moved in this frame; down is positive.
    const Vector2& TranslateDelta() const { return mTranslateDelta; }
    // how far the fingers moved apart in this frame; the mouse wheel counts, too
    float ScaleDelta() const { return mScaleDelta; }
    // how far two fingers have turned in this frame, clockwise, in degrees
    float RotationDelta() const { return mRotationDelta; }
    float AbsoluteRotation() const { return mAbsoluteRotation; }  // the sum since the last finger came down
    int NumberOfFingersDown() const { return mNumberOfFingersDown; }
    // whether the pointer has moved since the press, so that this is no tap
    bool HasBeenDragged() const { return mHasBeenDragged; }
    bool IsValidDragDistance() const { return GetDistanceFromDownPoint() >= VALID_DRAG_DISTANCE; }
    float GetDistanceFromDownPoint() const { return length(mAbsoluteCurrentPosition - mAbsoluteDownPosition); }
    bool IsValidScaleDistance() const;
    // Whether the press ended because the window lost the focus, not because the player let go.
    bool IsCanceled() const { return mIsCanceled; }

    // After a release, actions are delayed by this time, since a second tap may follow and make it a double tap.
    double WaitTimeForDoubleAction() const { return mWaitTimeForDoubleAction; }
    void SetWaitTimeForDoubleAction(double seconds) { mWaitTimeForDoubleAction = seconds; }

    // ---- The log: all codes since the last time it was offered to subscribers, in their order, each once ----
    const std::vector<InputCode>& Keys() const { return mKeys; }
    bool HasKey(InputCode code) const;
    InputCode LastInput() const { return mKeys.empty() ? InputCode(-1) : mKeys.back(); }
    bool AddKeyToList(InputCode code);  // false when the log already has the code
    void InsertKeyAtIndex(InputCode code, size_t index) {
        mKeys.insert(mKeys.begin() + static_cast<std::ptrdiff_t>(index), code);
    }
    void RemoveKeyFromList(InputCode code) { std::erase(mKeys, code); }
    void RemoveAllGesturesFromLog();
    void RemoveLastGestureFromLog();  // removes all codes behind the last held key
    void ConvertLastKeyFromLongPressToNormalUp() { ConvertLast(INPUT_TYPE::TouchLongPress, INPUT_TYPE::TouchUp); }
    void ConvertLongHoldToDrag() { ConvertLast(INPUT_TYPE::TouchLongHold, INPUT_TYPE::TouchDrag); }
    bool IsDownAction() const;
    bool IsReleaseAction() const;

    float VALID_DRAG_DISTANCE = 30;  // a shorter movement is no drag yet
    float VALID_PINCH_DISTANCE = 0;

protected:
    static constexpr double NEVER = -1000;

    std::vector<InputCode> mKeys;
    bool mInputChanged = false;  // the log has something new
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
    float mAbsoluteDownScale = 0, mAbsoluteCurrentScale = 0;  // the fingers' distance at first, and now
    float mWheelStep = 80;
    int mNumberOfFingersDown = 0;
    bool mHasBeenDragged = false;
    bool mIsCanceled = false;
    bool mValidDoubleTapRange = false;  // the last press came soon after the one before, and near it
    bool mAwaitsLongHold = false;
    double mWaitTimeForDoubleAction = 0;
    double mTimeOfLastClickEvent = NEVER;
    double mTimeOfLastMoveEvent = NEVER;  // the time at which the mouse moved last
    int mPair[2] = {-1, -1};              // the two fingers whose distance was measured in the last frame
    float mPairDistance = 0, mPairAngle = 0;
};

}  // namespace qd
