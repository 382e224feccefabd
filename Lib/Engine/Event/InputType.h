#pragma once
#include "Platform/Base/EnumNames.h"

namespace qd {

// Gestures with the mouse or with fingers.
enum class INPUT_TYPE {
    LeftMouseDown = -100,
    LeftMouseDrag,
    LeftMouseUp,
    LeftDoubleClick,
    LeftDoubleDown,
    LeftMouseLongDown,
    RightMouseDown,
    RightMouseDrag,
    RightMouseUp,
    MouseMove,
    MouseWheel,
    TouchDown,
    TouchUp,
    TouchDrag,
    TouchPinch,
    TouchTwoFingerDown,
    TouchTwoFingerDrag,
    TouchLongPress,
    TouchLongHold,
    TouchDoubleTap,
    TouchDoubleDown,
    TouchSlice,
    NUM_KEY,  // any digit; only used in key maps
};
template <> struct EnumRange<INPUT_TYPE> {
    static constexpr int FIRST = -100, LAST = -78;
};

// An entry in the log of recent input: a key that is held down (a `KeyCode`), its press or release, or a gesture.
class InputCode {
public:
    constexpr InputCode(int key = 0) : mValue(key) {}
    constexpr InputCode(INPUT_TYPE gesture) : mValue(static_cast<int>(gesture)) {}
    // added once when the key is pressed
    static constexpr InputCode OneOff(InputCode key) { return key.mValue - 10000; }
    // added once when the key is released
    static constexpr InputCode OneOffUp(InputCode key) { return key.mValue - 20000; }

    constexpr int Value() const { return mValue; }
    constexpr bool IsHeldKey() const { return mValue >= 0; }  // all other codes stay in the log for one frame only
    constexpr bool operator==(const InputCode&) const = default;
private:
    int mValue;
};
void AppendText(std::string& text, InputCode code);

}  // namespace qd
