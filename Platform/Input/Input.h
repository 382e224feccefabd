#pragma once
#include "Platform/Math/Vector.h"
#include <bitset>
#include <cstdint>
#include <vector>

namespace qd {

enum class TouchPhase { BEGAN, MOVED, STATIONARY, ENDED, CANCELED };

struct Touch {
    int Finger = 0;      // 0 for the first finger, 1 for a second one, and so on
    Vector2 Position{};  // pixels from the bottom left corner of the screen
    Vector2 Movement{};  // since the last frame
    TouchPhase Phase = TouchPhase::BEGAN;
    int64_t Source = 0;  // the system's number of the finger, or a mouse button
    // The beginning of the frame in which the finger went down, in seconds of `Clock`. The touch mustn't affect
    // anything that has appeared later, since the player hadn't seen it yet.
    double Since = 0;
};

struct KeyEvent {
    bool IsDown = true;  // while a key is held down, the system repeats this event
    int Key = 0;         // a `KeyCode` or a character; 0 if the text wasn't typed with a key
    std::string Text = {};
    bool HasShift = false;
    bool HasControl = false;
    bool HasCommand = false;
};

enum class MouseButton { LEFT, RIGHT, MIDDLE };

// Touches, mouse and keys in the current frame. A window or a test adds events, which take effect in the next frame.
// The left mouse button counts as a finger. While it is held, a right click counts as a tap with a second finger. Main
// thread only.
class Input {
public:
    static Input& Shared();

    const std::vector<Touch>& Touches() const { return mTouches; }  // sorted by `Touch::Finger`
    const std::vector<KeyEvent>& KeyEvents() const { return mKeyEvents; }
    bool IsKeyHeld(int key) const { return mKeysHeld[Index(key)]; }
    bool WasKeyPressed(int key) const { return mKeysPressed[Index(key)]; }
    bool WasKeyReleased(int key) const { return mKeysReleased[Index(key)]; }
    bool IsButtonHeld(MouseButton button) const { return mButtonsHeld[static_cast<size_t>(button)]; }
    bool WasButtonPressed(MouseButton button) const { return mButtonsPressed[static_cast<size_t>(button)]; }
    bool WasButtonReleased(MouseButton button) const { return mButtonsReleased[static_cast<size_t>(button)]; }
    bool WasAnythingPressed() const { return mKeysPressed.any() || mButtonsPressed.any(); }
    const Vector2& MousePosition() const { return mMousePosition; }
    // Steps of the mouse wheel in this frame; positive is up.
    float Wheel() const { return mWheel; }

    void NextFrame();

    // ---- Events ----
    void PressFinger(int64_t source, const Vector2& position);
    void MoveFinger(int64_t source, const Vector2& position);
    void ReleaseFinger(int64_t source, const Vector2& position);
    void PressButton(MouseButton button, const Vector2& position);
    void MoveMouse(const Vector2& position);
    void ReleaseButton(MouseButton button, const Vector2& position);
    void TurnWheel(float notches);
    void AddKeyEvent(KeyEvent event);
    void Type(std::string_view text);  // adds text; if the last event is a key, the text belongs to this key
    void LoseFocus();  // lifts all fingers, keys and buttons, for example when the window loses the focus

private:
    struct InputChange {
        enum class Kind {
            PRESS_FINGER,
            MOVE_FINGER,
            RELEASE_FINGER,
            PRESS_BUTTON,
            MOVE_MOUSE,
            RELEASE_BUTTON,
            TURN_WHEEL,
            KEY,
            LOSE_FOCUS
        } What;
        int64_t Source = 0;
        Vector2 Position{};
        KeyEvent Key = {};
        double Since = 0;
    };
    static constexpr size_t KEYS = 512;
    static size_t Index(int key) { return key > 0 && key < static_cast<int>(KEYS) ? static_cast<size_t>(key) : 0; }
    bool TakePlace(InputChange& change);
    bool ChangeFinger(const InputChange& change);
    void TakeKey(KeyEvent event);
    void TakeLostFocus();

    std::vector<InputChange> mWaiting;
    std::vector<Touch> mTouches;
    std::vector<KeyEvent> mKeyEvents;
    std::bitset<KEYS> mKeysHeld, mKeysPressed, mKeysReleased;
    std::bitset<3> mButtonsHeld, mButtonsPressed, mButtonsReleased;
    Vector2 mMousePosition{};
    double mFrameBegan = 0;
    float mWheel = 0;
    // whether the left button is down after all events, including those that still wait for a frame
    bool mIsLeftDown = false;
};

}  // namespace qd
