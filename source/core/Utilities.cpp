/*
 * Helpers that keep no state of their own, for text, files, geometry and colours. Text goes from
 * UTF-8 to code points and back through two functions that use the same forms of one to six bytes.
 * Copying a folder calls itself for each folder inside. The two geometry functions are each
 * other's inverse, and both colour operators go through one template that brings results back into
 * bytes.
 */
#include "core/Utilities.h"

#include "core/Sha1.h"
#include "core/Shared.h"
#include "platform/engine/base/Director.h"
#include "platform/package/Files.h"
#include "platform/package/Log.h"

#include <algorithm>
#include <cmath>
#include <cstring>
#include <filesystem>
#include <stdexcept>

using namespace pelio2d;

// Gives back a literal or `path` itself, so the caller's characters must live as long as the
// result is used. The call to itself ends after one step, because the new path does not contain
// the name searched for.
const char* getFont(const char* path, const std::string& language)
{
    const std::string& code = language.empty() ? zu::Shared::getLang() : language;
    // The display font has no Vietnamese letters.
    if (code == "vi" && std::strstr(path, "RADodOzed"))
        return getFont("zufonts/NotoSans-Regular.ttf");
    return code == "zh" || code == "ja" ? "zufonts/DroidSansFallback.ttf" : path;
}

std::wstring decode(const std::string& text, Decoding decoding)
{
    // By the number of bytes that follow: where the lead begins, and its payload.
    constexpr struct {
        unsigned char lead, payload;
    } forms[] = {{0x00, 0x7F}, {0xC0, 0x1F}, {0xE0, 0x0F}, {0xF0, 0x07}, {0xF8, 0x03}, {0xFC, 0x01}};

    std::wstring points;
    points.reserve(text.size());
    const auto broken = [&] {
        if (decoding == Decoding::Strict)
            throw std::runtime_error("Can't decode");
        points += L'?';
    };
    for (size_t at = 0; at < text.size();) {
        const auto lead = static_cast<unsigned char>(text[at++]);
        // A following byte without a lead. Each such byte counts as one broken character, and
        // reading goes on behind it.
        if (lead >= 0x80 && lead < 0xC0) {
            broken();
            continue;
        }
        // Tries the longest form first: 0xE2 is below 0xF0 but not below 0xE0, so two bytes
        // follow. The entry with lead 0 ends the search.
        size_t following = std::size(forms) - 1;
        while (lead < forms[following].lead)
            following--;
        // The text ends within a character. Its remaining bytes together become one "?", and there
        // is nothing left to read.
        if (text.size() - at < following) {
            broken();
            break;
        }
        // Each following byte adds six bits: E2 82 AC gives 0x2, then 0x82, then 0x20AC.
        uint32_t point = lead & forms[following].payload;
        for (; following > 0; following--)
            point = point << 6 | (static_cast<unsigned char>(text[at++]) & 0x3F);
        points += wchar_t(point);
    }
    return points;
}

std::string encode(const std::wstring& text)
{
    constexpr uint32_t limits[] = {0x80, 0x800, 0x10000, 0x200000, 0x4000000};
    constexpr unsigned leads[] = {0, 0xC0, 0xE0, 0xF0, 0xF8, 0xFC};
    std::string bytes;
    bytes.reserve(text.size());
    for (const wchar_t character : text) {
        const auto point = uint32_t(character);
        // Counts the limits that the value has reached: 0x7F gives 0, 0x80 gives 1, and 0x20AC
        // gives 2, which is written as E2 82 AC.
        auto following = unsigned(std::upper_bound(std::begin(limits), std::end(limits), point) - limits);
        // Of the longest form one bit of the value is left for the lead.
        const uint32_t top = following == 5 ? point >> 30 & 1 : point >> 6 * following;
        bytes += char(leads[following] | top);
        while (following-- > 0)
            bytes += char(0x80 | (point >> 6 * following & 0x3F));
    }
    return bytes;
}

namespace zu {

std::string urlEscape(const std::string& text)
{
    constexpr auto digits = "0123456789ABCDEF";
    std::string escaped;
    // Unsigned, so that bytes from 0x80 on give a valid index into the digits: C3 becomes "%C3".
    for (const unsigned char byte : text) {
        const bool isLetter = (byte >= 'a' && byte <= 'z') || (byte >= 'A' && byte <= 'Z');
        // `strchr` also finds the terminator, so without the test for zero a zero byte would pass
        // unescaped instead of becoming "%00".
        if (isLetter || (byte >= '0' && byte <= '9') || (byte && std::strchr("-._~", byte)))
            escaped += char(byte);
        else if (byte == ' ')
            escaped += '+';
        else
            ((escaped += '%') += digits[byte >> 4]) += digits[byte & 15];
    }
    return escaped;
}

std::string getSha1Hash(const std::string& path)
{
    const std::string bytes = Files::text(path);
    unsigned char digest[sha1::digestSize];
    char text[sha1::hexSize];
    sha1::calc(bytes.data(), bytes.size(), digest);
    sha1::toHexString(digest, text);
    logLine("SHA1 %s", text);
    return text;
}

namespace fs {

bool deleteFile(const std::string& path)
{
    logLine("TRY DELETE %s", path.c_str());
    if (!std::filesystem::exists(path))
        return true;
    logLine("DO DELETE %s", path.c_str());
    // False only if the file vanished after the check above. A folder goes too if it is empty;
    // otherwise this raises.
    return std::filesystem::remove(path);
}

bool copyDir(const std::string& source, const std::string& destination)
{
    using namespace std::filesystem;
    try {
        if (!is_directory(source)) {
            logError("Source directory %s does not exist or is not a directory.", source.c_str());
            return false;
        }
        if (exists(destination)) {
            logError("Destination directory %s already exists.", destination.c_str());
            return false;
        }
        // Makes just the last folder of the path. A missing parent raises and ends in the handler
        // below.
        if (!create_directory(destination)) {
            logError("Unable to create destination directory%s", destination.c_str());
            return false;
        }
    } catch (const filesystem_error& failure) {
        logError("COPY ERROR %s", failure.what());
        return false;
    }

    bool isComplete = true;
    // With an error code the iterator does not raise. A failed step ends the loop, and the result
    // tells of it.
    std::error_code failure;
    directory_iterator entry(source, failure);
    for (; !failure && entry != directory_iterator(); entry.increment(failure)) {
        const path target = path(destination) / entry->path().filename();
        // Separate from `failure`, so that one refused entry does not end the loop.
        std::error_code refused;
        if (entry->is_directory(refused)) {
            // The call stands before `isComplete`, or an earlier failure would skip this folder.
            isComplete = copyDir(entry->path(), target) && isComplete;
        } else if (!copy_file(entry->path(), target, refused)) {
            logError("%s: %s", entry->path().c_str(), refused.message().c_str());
            isComplete = false;
        }
    }
    return isComplete && !failure;
}

} // namespace fs

float getAngle(const Vec2& point, const Vec2& eye)
{
    constexpr float pi = 3.1415927f;
    const Vec2 way = point - eye;
    // x comes first, so that zero points up and angles grow to the right: (1, 0) gives 90, (-1, 0)
    // gives -90.
    return std::atan2(way.x, way.y) * 180 / pi;
}

Vec2 getPointByAngleAndDistance(const Vec2& point, float angle, float distance)
{
    // Turns the direction round and into the mathematical sense. For 90 it is 180 degrees, so the
    // result lies to the left of `point`, which is then seen on the right.
    const double direction = (270.0 - angle) / 180 * M_PI;
    return point + Vec2(float(std::cos(direction) * distance), float(std::sin(direction) * distance));
}

Vec2 scaled(float x, float y)
{
    const float factor = (Shared::isRetina() ? 2 : 1) / pelio2d::Director::shared().contentScale();
    return {x * factor, y * factor};
}

namespace {

// Alpha changes like the colours. Going through 32 bits makes the wrap well defined: 200 * 1.5 is
// 300 and becomes 44. Negative results become 0, and so does 255 / 0, since the low byte of the
// largest value is 0.
template <class Change>
ByteColour changed(const ByteColour& colour, Change change)
{
    constexpr float largest = 4294967040; // Of a float within 32 bits.
    // In this order no number, as of 0 / 0, becomes 0.
    const auto part = [&](uint8_t value) { return uint8_t(uint32_t(std::min(largest, std::max(0.f, change(value))))); };
    return {part(colour.r), part(colour.g), part(colour.b), part(colour.a)};
}

} // namespace

ByteColour operator*(const ByteColour& colour, float factor)
{
    return changed(colour, [&](float value) { return value * factor; });
}

ByteColour operator/(const ByteColour& colour, float divisor)
{
    return changed(colour, [&](float value) { return value / divisor; });
}

} // namespace zu
