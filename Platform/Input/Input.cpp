/*
 * Collects events in a queue and turns them into a state that stays the same for a whole frame.
 * The event methods only append to `mWaiting`; `NextFrame` clears what belonged to the last frame
 * and then applies the queue in order through `TakePlace`. It stops at the first change that would
 * hide a touch phase nobody has seen yet. A quick tap is thus spread over several frames instead
 * of getting lost.
 */
#include "Platform/Input/Input.h"
#include "Platform/Base/Clock.h"
#include <algorithm>

namespace qd {

constexpr int64_t LEFT_BUTTON = -1, RIGHT_BUTTON = -2;  // values of `Touch::Source` for mouse buttons

Input& Input::Shared() {
    static Input input;
    return input;
}

// ---- Events ----

void Input::PressFinger(int64_t source, const Vector2& position) {
    // `mFrameBegan` is stored now, not when the press takes effect, because the player reacted to
    // the frame that was visible at this moment.
    mWaiting.push_back({InputChange::Kind::PRESS_FINGER, source, position, {}, mFrameBegan});
}

void Input::MoveFinger(int64_t source, const Vector2& position) {
    mWaiting.push_back({InputChange::Kind::MOVE_FINGER, source, position});
}

void Input::ReleaseFinger(int64_t source, const Vector2& position) {
    // A release doesn't change the position itself, so the last movement is queued first. A tap
    // that ends elsewhere gives BEGAN, MOVED and ENDED in three frames; without movement, ENDED
    // follows BEGAN directly.
    MoveFinger(source, position);
    mWaiting.push_back({InputChange::Kind::RELEASE_FINGER, source, position});
}

void Input::PressButton(MouseButton button, const Vector2& position) {
    mWaiting.push_back({InputChange::Kind::PRESS_BUTTON, static_cast<int64_t>(button), position});
    if (button == MouseButton::LEFT) {
        mIsLeftDown = true;
        PressFinger(LEFT_BUTTON, position);
    } else if (button == MouseButton::RIGHT && mIsLeftDown) {
        PressFinger(RIGHT_BUTTON, position);
        ReleaseFinger(RIGHT_BUTTON, position);
    }
}

void Input::MoveMouse(const Vector2& position) {
    mWaiting.push_back({InputChange::Kind::MOVE_MOUSE, 0, position});
    // Follows the queued events rather than `mButtonsHeld`, which lags behind until the next
    // frame.
    if (mIsLeftDown) MoveFinger(LEFT_BUTTON, position);
}

void Input::ReleaseButton(MouseButton button, const Vector2& position) {
    mWaiting.push_back({InputChange::Kind::RELEASE_BUTTON, static_cast<int64_t>(button), position});
    // `std::exchange` ensures that the finger is lifted only if its press was queued and no loss
    // of focus came in between.
    if (button == MouseButton::LEFT && std::exchange(mIsLeftDown, false)) ReleaseFinger(LEFT_BUTTON, position);
}

// The notches travel in `Position.x`, where `TakePlace` reads them.
void Input::TurnWheel(float notches) { mWaiting.push_back({InputChange::Kind::TURN_WHEEL, 0, {notches, 0}}); }

void Input::AddKeyEvent(KeyEvent event) {
    mWaiting.push_back({.What = InputChange::Kind::KEY, .Key = std::move(event)});
}

void Input::Type(std::string_view text) {
    // Only a key press at the end of the queue that has no text yet can take it. A second text
    // after the same press gets an event of its own, with the key 0.
    const bool isByKey = !mWaiting.empty() && mWaiting.back().What == InputChange::Kind::KEY
        && mWaiting.back().Key.IsDown && mWaiting.back().Key.Text.empty();
    if (!isByKey) AddKeyEvent({});
    mWaiting.back().Key.Text = text;
}

void Input::LoseFocus() {
    mWaiting.push_back({InputChange::Kind::LOSE_FOCUS});
    mIsLeftDown = false;
}

// ---- Frames ----

void Input::NextFrame() {
    mFrameBegan = Clock::Seconds();
    // Ended and canceled touches have been visible for one frame. They must go before the queue is
    // applied, since they hold back new presses.
    std::erase_if(mTouches,
        [](const Touch& touch) { return touch.Phase == TouchPhase::ENDED || touch.Phase == TouchPhase::CANCELED; });
    for (Touch& touch : mTouches) {
        touch.Phase = TouchPhase::STATIONARY;
        touch.Movement = {};
    }
    mKeyEvents.clear();
    mKeysPressed.reset();
    mKeysReleased.reset();
    mButtonsPressed.reset();
    mButtonsReleased.reset();
    mWheel = 0;
    // An event that can't take effect in this frame waits for the next one, and so do all events after it.
    auto next = mWaiting.begin();
    while (next != mWaiting.end() && TakePlace(*next)) ++next;
    mWaiting.erase(mWaiting.begin(), next);
}

// Returns false if the change must wait. Nothing has been modified in that case, so the same
// change can be tried again in the next frame.
bool Input::TakePlace(InputChange& change) {
    const auto button = static_cast<size_t>(change.Source);
    switch (change.What) {
        case InputChange::Kind::PRESS_FINGER:
        case InputChange::Kind::MOVE_FINGER:
        case InputChange::Kind::RELEASE_FINGER: return ChangeFinger(change);
        case InputChange::Kind::PRESS_BUTTON:
            mMousePosition = change.Position;
            mButtonsHeld.set(button);
            // A click within one frame sets both the pressed and the released bit, though the
            // button is no longer held afterwards.
            mButtonsPressed.set(button);
            return true;
        case InputChange::Kind::MOVE_MOUSE: mMousePosition = change.Position; return true;
        case InputChange::Kind::RELEASE_BUTTON:
            mMousePosition = change.Position;
            if (mButtonsHeld[button]) mButtonsReleased.set(button);
            mButtonsHeld.reset(button);
            return true;
        case InputChange::Kind::TURN_WHEEL: mWheel += change.Position.x; return true;
        case InputChange::Kind::KEY: TakeKey(std::move(change.Key)); return true;
        case InputChange::Kind::LOSE_FOCUS:
            // A touch that began in this frame must be seen as BEGAN before it is canceled.
            if (std::ranges::any_of(mTouches, [](const Touch& touch) { return touch.Phase == TouchPhase::BEGAN; }))
                return false;
            TakeLostFocus();
            return true;
    }
    return true;
}

bool Input::ChangeFinger(const InputChange& change) {
    auto touch = std::ranges::find(mTouches, change.Source, &Touch::Source);
    if (change.What == InputChange::Kind::PRESS_FINGER) {
        if (std::ranges::any_of(mTouches, [](const Touch& other) {
                return other.Phase == TouchPhase::ENDED || other.Phase == TouchPhase::CANCELED;
            }))
            return false;  // the number of a finger that was lifted can be used again only in the next frame
        // A source that is already down can't press again.
        if (touch != mTouches.end()) return true;
        int finger = 0;
        // Finds the lowest free number and keeps the list sorted. With fingers 0 and 2 down, the
        // loop stops at 2, and the new finger 1 is inserted before it.
        for (touch = mTouches.begin(); touch != mTouches.end() && touch->Finger == finger; ++touch) ++finger;
        mTouches.insert(
            touch, {.Finger = finger, .Position = change.Position, .Source = change.Source, .Since = change.Since});
        return true;
    }
    // After a loss of focus, the system may still move or lift the finger. This has no effect
    // until it is pressed again.
    if (touch == mTouches.end() || touch->Phase == TouchPhase::CANCELED) return true;
    if (change.What == InputChange::Kind::MOVE_FINGER) {
        if (change.Position == touch->Position) return true;
        if (touch->Phase == TouchPhase::BEGAN) return false;
        // Several moves in one frame add up.
        touch->Movement += change.Position - touch->Position;
        touch->Position = change.Position;
        touch->Phase = TouchPhase::MOVED;
        return true;
    }
    // Waits for a frame without a beginning or a movement, so an ended touch has no movement.
    if (touch->Phase != TouchPhase::STATIONARY) return false;
    touch->Phase = TouchPhase::ENDED;
    return true;
}

void Input::TakeKey(KeyEvent event) {
    // Keys outside of 1 to 511 have the index 0. They only appear in `mKeyEvents`.
    if (const size_t index = Index(event.Key)) {
        // Repeated events of a held key don't count as new presses.
        if (event.IsDown && !mKeysHeld[index]) mKeysPressed.set(index);
        if (!event.IsDown) mKeysReleased.set(index);
        mKeysHeld[index] = event.IsDown;
    }
    mKeyEvents.push_back(std::move(event));
}

void Input::TakeLostFocus() {
    for (Touch& touch : mTouches)
        if (touch.Phase != TouchPhase::ENDED) touch.Phase = TouchPhase::CANCELED;
    // Must come before the reset, which forgets which buttons were held.
    mButtonsReleased |= mButtonsHeld;
    mButtonsHeld.reset();
    // Goes through `TakeKey`, so that readers of `KeyEvents` also see these releases.
    for (size_t key = 0; key < KEYS; ++key)
        if (mKeysHeld[key]) TakeKey({.IsDown = false, .Key = static_cast<int>(key)});
}

}  // namespace qd
