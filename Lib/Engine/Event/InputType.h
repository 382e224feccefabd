#pragma once
#include "Platform/Base/EnumNames.h"

namespace qd {

// The gestures of mouse and fingers.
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
    NUM_KEY,  // any digit; in key maps only
};
template <> struct EnumRange<INPUT_TYPE> {
    static constexpr int FIRST = -100, LAST = -78;
};

// One entry of the input log: a key that is held (its `KeyCode`), its press or release, or a gesture.
class InputCode {
public:
    constexpr InputCode(int key = 0) : mValue(key) {}
    constexpr InputCode(INPUT_TYPE gesture) : mValue(static_cast<int>(gesture)) {}
    static constexpr InputCode OneOff(InputCode key) { return key.mValue - 10000; }    // once for each press
    static constexpr InputCode OneOffUp(InputCode key) { return key.mValue - 20000; }  // once for each release

    constexpr int Value() const { return mValue; }
    constexpr bool IsHeldKey() const { return mValue >= 0; }  // all other codes are removed after one frame
    constexpr bool operator==(const InputCode&) const = default;
private:
    int mValue;
};
void AppendText(std::string& text, InputCode code);

}  // namespace qd
