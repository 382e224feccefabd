#include "Lib/Engine/Event/PointerGestures.h"
#include "Platform/Input/Input.h"
#include <algorithm>
#include <cmath>

namespace qd {

using enum INPUT_TYPE;

// ---- The log of recent input ----

bool PointerGestures::HasKey(InputCode code) const { return std::ranges::find(mKeys, code) != mKeys.end(); }

bool PointerGestures::AddKeyToList(InputCode code) {
    if (HasKey(code)) return false;
    mKeys.push_back(code);
    return true;
}

void PointerGestures::RemoveAllGesturesFromLog() {
    std::erase_if(mKeys, [](InputCode code) { return !code.IsHeldKey(); });
    mIsCanceled = false;
}

void PointerGestures::RemoveLastGestureFromLog() {
    while (!mKeys.empty() && !mKeys.back().IsHeldKey()) mKeys.pop_back();
}

void PointerGestures::ConvertLast(INPUT_TYPE from, INPUT_TYPE to) {
    if (LastInput() == from) mKeys.back() = to;
}

void PointerGestures::Note(InputCode code) {
    AddKeyToList(code);
    mInputChanged = true;
}

bool PointerGestures::IsDownAction() const {
    return HasKey(TouchDown) || HasKey(LeftMouseDown) || HasKey(RightMouseDown);
}

bool PointerGestures::IsReleaseAction() const { return HasKey(TouchUp) || HasKey(LeftMouseUp) || HasKey(RightMouseUp); }

bool PointerGestures::IsValidScaleDistance() const {
    return HasKey(MouseWheel) || std::abs(mAbsoluteDownScale - mAbsoluteCurrentScale) > VALID_PINCH_DISTANCE;
}

bool PointerGestures::IsSecondPress(const Vector2& position, double now) const {
    return !mHasBeenDragged && now - mTimeOfLastDownEvent < DOUBLE_CLICK_MAX_TIME
        && distance(position, mAbsoluteDownPosition) < VALID_DRAG_DISTANCE;
}

bool PointerGestures::IsSecondRelease(double now) const {
    return now != mTimeOfLastClickEvent && now - mTimeOfLastClickEvent <= DOUBLE_CLICK_MAX_TIME;
}

// ---- Fingers ----

void PointerGestures::UpdateTouchState(const Input& input, double now) {
    mRotationDelta = mScaleDelta = 0;
    mTranslateDelta = {};
    const std::vector<Touch>& touches = input.Touches();
    const bool isAlone = touches.size() == 1;
    int moved = 0;
    mNumberOfFingersDown = 0;
    Vector2 sum{};
    for (const Touch& touch : touches) {
        sum += touch.Position;
        if (touch.Phase == TouchPhase::ENDED || touch.Phase == TouchPhase::CANCELED) {
            EndTouch(touch, isAlone, now);
            continue;
        }
        ++mNumberOfFingersDown;
        if (touch.Phase == TouchPhase::BEGAN) BeginTouch(touch, isAlone, now);
        if (touch.Phase == TouchPhase::MOVED) {
            MoveTouch(touch);
            ++moved;
        }
    }
    if (touches.empty()) mBlockUntilRelease = false;
    else mAbsoluteCenterPoint = sum / static_cast<float>(touches.size());

    // A finger is never quite still, so small movements are allowed during a long press.
    if (isAlone && mAwaitsLongHold && !mHasBeenDragged && now - mTimeOfLastDownEvent > LONG_PRESS_TIME) {
        mAwaitsLongHold = false;
        Note(TouchLongHold);
    }
    if (mNumberOfFingersDown >= 2 && LastInput() == TouchDown) InsertKeyAtIndex(TouchTwoFingerDown, mKeys.size() - 1);
    // needed if the release of a finger was missed
    if (touches.size() < 2) mAbsoluteDownScale = mAbsoluteCurrentScale = 0;
    // The gesture begins when both fingers have moved.
    if (moved >= 2 || (moved == 1 && mAbsoluteDownScale != 0)) {
        RemoveKeyFromList(TouchDrag);
        Note(TouchTwoFingerDrag);
        (mAbsoluteDownScale != 0 ? mAbsoluteCurrentScale : mAbsoluteDownScale) = distance(
            touches[0].Position, touches[1].Position);
    }
    if (touches.size() >= 2) UpdatePair(touches[0], touches[1]);
    if (touches.empty()) UpdateOtherButton(input);
    if (input.Wheel() != 0) TurnWheel(input.Wheel(), input.MousePosition());
}

void PointerGestures::BeginTouch(const Touch& touch, bool isAlone, double now) {
    mValidDoubleTapRange = isAlone && IsSecondPress(touch.Position, now);
    if (mValidDoubleTapRange) {
        RemoveKeyFromList(TouchDown);
        RemoveKeyFromList(TouchUp);
        Note(TouchDoubleDown);
    }
    Note(TouchDown);
    mTimeOfLastDownEvent = now;
    mAwaitsLongHold = true;
    mAbsoluteRotation = 0;
    if (touch.Finger != 0) return;
    mHasBeenDragged = false;
    mAbsoluteDownPosition = mAbsoluteCurrentPosition = touch.Position;
}

void PointerGestures::MoveTouch(const Touch& touch) {
    if (touch.Finger != 0) return;
    mTranslateDelta = {touch.Position.x - mAbsoluteCurrentPosition.x, mAbsoluteCurrentPosition.y - touch.Position.y};
    mAbsoluteCurrentPosition = touch.Position;
    mHasBeenDragged = mHasBeenDragged || IsValidDragDistance();
    Note(TouchDrag);
}

void PointerGestures::EndTouch(const Touch& touch, bool isAlone, double now) {
    const bool isHeld = now - mTimeOfLastDownEvent >= LONG_PRESS_TIME;
    mWaitToProcess = now + mWaitTimeForDoubleAction;
    if (touch.Phase == TouchPhase::CANCELED) {
        mIsCanceled = true;
        mTimeOfLastDownEvent = mWaitToProcess = NEVER;
    } else if (isAlone && mValidDoubleTapRange && IsSecondRelease(now)) {
        RemoveKeyFromList(TouchUp);
        Note(TouchDoubleTap);
        mWaitToProcess = NEVER;
    }
    if (touch.Finger == 0) {
        if (isHeld) Note(TouchLongPress);
        Note(TouchUp);
        mBlockUntilRelease = false;
    }
    mAbsoluteDownScale = mAbsoluteCurrentScale = 0;
    mAwaitsLongHold = false;
    mTimeOfLastClickEvent = now;
}

void PointerGestures::UpdatePair(const Touch& first, const Touch& second) {
    const Vector2 between = first.Position - second.Position;
    const float apart = length(between), angle = glm::degrees(std::atan2(between.x, between.y));
    const bool isNew = mPair[0] != first.Finger || mPair[1] != second.Finger || first.Phase == TouchPhase::BEGAN
        || second.Phase == TouchPhase::BEGAN;
    mPair[0] = first.Finger;
    mPair[1] = second.Finger;
    if (isNew) mPairDistance = apart;  // a new finger changes the distance, but that isn't a pinch
    else {
        mRotationDelta = std::remainder(angle - mPairAngle, 360.f);
        mAbsoluteRotation += mRotationDelta;
        mHasBeenDragged = mHasBeenDragged || std::abs(mAbsoluteRotation) > 15;
    }
    mPairAngle = angle;
    // Waits until small changes add up. Otherwise slow fingers would have no effect at high frame rates.
    if (std::abs(apart - mPairDistance) > 0.1f) {
        mScaleDelta = apart - std::exchange(mPairDistance, apart);
        mHasBeenDragged = true;
        Note(TouchPinch);
    }
    if (mTranslateDelta != Vector2()) {
        mHasBeenDragged = true;
        Note(TouchTwoFingerDrag);
    }
}

// Reports a step of the mouse wheel as a pinch. Simulated touches would also press what is under the mouse.
void PointerGestures::TurnWheel(float notches, const Vector2& position) {
    mScaleDelta += notches * mWheelStep;
    mAbsoluteCenterPoint = position;
    mHasBeenDragged = true;
    Note(TouchPinch);
}

// Handles the right mouse button. The left one is treated like a finger.
void PointerGestures::UpdateOtherButton(const Input& input) {
    const bool isPressed = input.WasButtonPressed(MouseButton::RIGHT);
    if (!isPressed && !input.WasButtonReleased(MouseButton::RIGHT)) return;
    mAbsoluteCurrentPosition = input.MousePosition();
    if (isPressed) {
        mAbsoluteDownPosition = mAbsoluteCurrentPosition;
        mHasBeenDragged = false;
    } else mHasBeenDragged = mHasBeenDragged || IsValidDragDistance();
    Note(isPressed ? RightMouseDown : RightMouseUp);
}

// ---- Mouse ----

void PointerGestures::UpdateMouseState(const Input& input, double now) {
    const Vector2 position = input.MousePosition(), movement = position - mAbsoluteCurrentPosition;
    const bool hasMoved = movement != Vector2(), isLeftPressed = input.WasButtonPressed(MouseButton::LEFT);
    mNumberOfFingersDown = input.IsButtonHeld(MouseButton::LEFT) ? 1 : 0;
    mTranslateDelta = {movement.x, -movement.y};
    mAbsoluteCurrentPosition = mAbsoluteCenterPoint = position;
    mScaleDelta = input.Wheel() * 100;
    if (mScaleDelta != 0) Note(MouseWheel);

    const bool isLeftHeld = input.IsButtonHeld(MouseButton::LEFT) && !isLeftPressed;
    if (isLeftHeld && !mHasBeenDragged && mTimeOfLastMoveEvent != NEVER
        && now - mTimeOfLastDownEvent > LONG_PRESS_TIME) {
        mTimeOfLastMoveEvent = NEVER;  // reports a long press only once, until the mouse has moved
        Note(LeftMouseLongDown);
    }
    if (hasMoved && (isLeftHeld || input.IsButtonHeld(MouseButton::RIGHT))) {
        if (isLeftHeld) mTimeOfLastMoveEvent = now;
        mHasBeenDragged = mHasBeenDragged || IsValidDragDistance();
        Note(isLeftHeld ? LeftMouseDrag : RightMouseDrag);
    }
    if (hasMoved && !isLeftPressed) Note(MouseMove);

    if (isLeftPressed) PressLeftButton(position, now);
    else if (input.WasButtonReleased(MouseButton::LEFT)) ReleaseLeftButton(now);
    else if (input.WasButtonPressed(MouseButton::RIGHT)) {
        mAbsoluteDownPosition = position;
        mHasBeenDragged = false;
        mTimeOfLastDownEvent = now;
        Note(RightMouseDown);
    } else if (input.WasButtonReleased(MouseButton::RIGHT)) Note(RightMouseUp);

    if (std::ranges::any_of(input.Touches(), [](const Touch& touch) { return touch.Phase == TouchPhase::CANCELED; })) {
        mIsCanceled = true;  // the press of the left mouse button was cancelled, as this button counts as a touch
        mTimeOfLastDownEvent = mWaitToProcess = NEVER;
    }
}

void PointerGestures::PressLeftButton(const Vector2& position, double now) {
    mValidDoubleTapRange = IsSecondPress(position, now);
    if (mValidDoubleTapRange) {
        RemoveKeyFromList(LeftMouseDown);
        RemoveKeyFromList(LeftMouseUp);
        Note(LeftDoubleDown);
    }
    Note(LeftMouseDown);
    mBlockUntilRelease = mHasBeenDragged = false;
    mAbsoluteDownPosition = position;
    mTimeOfLastDownEvent = mTimeOfLastMoveEvent = now;
}

void PointerGestures::ReleaseLeftButton(double now) {
    const bool isSecond = IsSecondRelease(now), isDoubleClick = isSecond && mValidDoubleTapRange;
    if (isDoubleClick) {
        RemoveKeyFromList(LeftMouseUp);
        Note(LeftDoubleClick);
    } else mTimeOfLastClickEvent = now;
    mWaitToProcess = isSecond ? NEVER : now + mWaitTimeForDoubleAction;
    mBlockUntilRelease = false;
    Note(LeftMouseUp);
}

}  // namespace qd
