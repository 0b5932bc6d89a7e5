#pragma once

#include "core/Chain.h"
#include "platform/engine/base/Colour.h"
#include "platform/engine/base/Geometry.h"

#include <cstdint>
#include <string>

/// Small functions that screens, dialogs, accounts and the updater share.

/// The font file for a language, by default the current one: not every font has every script.
const char* getFont(const char* path, const std::string& language = "");

/// Runs the task at once, on the calling thread, and not in the background.
template <class Task>
void runBackgroundTask(Task&& task)
{
    task();
}

enum class Decoding { Strict, Lenient };
/// UTF-8 to code points and back. What is broken becomes "?", or raises `std::runtime_error` when strict.
std::wstring decode(const std::string& text, Decoding decoding);
std::string encode(const std::wstring& text);

namespace zu {

/// Always true. `NativeManager::isConnected` asks the device.
constexpr bool connectedToNetwork()
{
    return true;
}
/// For forms: a blank becomes "+".
std::string urlEscape(const std::string& text);
/// SHA-1 of a file as lower-case hexadecimal digits. An unreadable one counts as empty.
std::string getSha1Hash(const std::string& path);

/// Offered to other books; the sample book doesn't use them.
namespace fs {

/// True as well when there was nothing. Raises the library's error when the file cannot be removed.
bool deleteFile(const std::string& path);
/// Into a new folder. Goes on after an entry that cannot be copied, and then returns false.
bool copyDir(const std::string& source, const std::string& destination);

} // namespace fs

inline pelio2d::Vec2& operator+=(pelio2d::Vec2& one, const pelio2d::Vec2& other)
{
    return one = one + other;
}
inline pelio2d::Vec2& operator-=(pelio2d::Vec2& one, const pelio2d::Vec2& other)
{
    return one = one - other;
}

/// Direction of `point` as seen from `eye`, in degrees: 0 above, 90 to the right.
float getAngle(const pelio2d::Vec2& point, const pelio2d::Vec2& eye);
/// The place from which `point` lies in that direction, at that distance.
pelio2d::Vec2 getPointByAngleAndDistance(const pelio2d::Vec2& point, float angle, float distance);
/// Pixels of a small screen in content units.
pelio2d::Vec2 scaled(float x, float y);

inline bool operator!=(const pelio2d::ByteColour& one, const pelio2d::ByteColour& other)
{
    return !(one == other);
}
/// Each part by itself; what exceeds a byte wraps around.
pelio2d::ByteColour operator*(const pelio2d::ByteColour& colour, float factor);
pelio2d::ByteColour operator/(const pelio2d::ByteColour& colour, float divisor);

/// Compares only the sizes of two rectangles, not where they lie. `Rect::equals` compares both.
inline bool operator==(const pelio2d::Rect& one, const pelio2d::Rect& other)
{
    return one.size.width == other.size.width && one.size.height == other.size.height;
}
inline bool operator!=(const pelio2d::Rect& one, const pelio2d::Rect& other)
{
    return !(one == other);
}

/// Red is the lowest byte.
constexpr pelio2d::RgbColour uint32colorToPLC3(uint32_t colour)
{
    return {uint8_t(colour), uint8_t(colour >> 8), uint8_t(colour >> 16)};
}
/// The blue part alone, and not the whole colour as a number.
constexpr unsigned color3B_DWORD(const pelio2d::RgbColour& colour)
{
    return colour.b;
}

} // namespace zu
