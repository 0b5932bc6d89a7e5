#pragma once

namespace pelio2d {

/// The codes of keys that type no character.
namespace KeyCode {
enum : int {
    None = 0,
    Back = 6,
    Backspace = 7,
    Tab = 8,
    PadPlus = 31,
    PadMinus = 32,
    PadMultiply = 33,
    PadDivide = 34,
    PadEnter = 35,
    Left = 159,
    Right = 160,
    Up = 161,
    Down = 162,
    Centre = 163,
    Enter = 164
};
} // namespace KeyCode

/// The code of a key that types this character, or `KeyCode::None`.
int keyCodeOf(char32_t character);
/// The other way round: the printable character of a key, or 0.
char32_t characterOf(int code);

} // namespace pelio2d
