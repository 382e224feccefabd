#pragma once

namespace qd {

// Numbers of keys that don't type a character. Keys that type one use its lower-case ASCII code.
namespace KeyCode {
enum : int {
    // clang-format off
    BACKSPACE = 8, TAB = 9, RETURN = 13, ESCAPE = 27, DELETE = 127,
    KEYPAD_0 = 256, KEYPAD_PERIOD = 266, KEYPAD_DIVIDE, KEYPAD_MULTIPLY, KEYPAD_MINUS, KEYPAD_PLUS, KEYPAD_ENTER, KEYPAD_EQUALS,
    UP = 273, DOWN, RIGHT, LEFT, INSERT, HOME, END, PAGE_UP, PAGE_DOWN, F1 = 282, F11 = 292, F15 = 296,
    NUM_LOCK = 300, CAPS_LOCK, SCROLL_LOCK, RIGHT_SHIFT, LEFT_SHIFT, RIGHT_CONTROL, LEFT_CONTROL, RIGHT_ALT, LEFT_ALT,
    RIGHT_COMMAND, LEFT_COMMAND, ALT_GR = 313, HELP = 315, PRINT, BREAK = 318, MENU = 319,
    // clang-format on
};
}  // namespace KeyCode

}  // namespace qd
