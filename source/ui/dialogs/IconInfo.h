#pragma once

#include "platform/engine/base/Colour.h"

#include <string>

namespace zu {

/// The kind of a message dialog. The updater and the share dialogs each have their own meanings and icons for these.
enum class MessageType { Kind0, Kind1, Kind2, Kind3, Kind4, Kind5, Kind6 };

/// A glyph of the icon font, in UTF-8.
struct IconInfo {
    IconInfo(const std::string& glyph, const pelio2d::ByteColour& color) : glyph(glyph), color(color) {}

    std::string glyph;
    pelio2d::ByteColour color;
};

} // namespace zu
