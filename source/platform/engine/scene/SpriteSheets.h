#pragma once

#include "platform/engine/scene/SpriteFrame.h"

#include <string>

namespace pelio2d {

/// The named frames of all sheets that were added.
///
/// A sheet is a property list, with its picture beside it:
///
///     picture   file name of the PNG
///     frames    name -> x, y, width, height (pixels from the top left, the size as shown upright)
///                       rotated (optional: lies turned clockwise by a quarter and takes height x width)
class SpriteSheets {
public:
    /// Adding it again does no harm. A damaged sheet is refused with one log line.
    static void add(const std::string& propertyList);
    /// Null for an unknown name.
    static SpriteFrame* frame(const std::string& name);
};

} // namespace pelio2d
