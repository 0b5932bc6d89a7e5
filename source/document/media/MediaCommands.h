#pragma once

#include "document/render/RenderInterface.h"

#include <cstdint>
#include <utility>

/// What the untyped data of the render interface's media commands points to, for those who send them and those who
/// carry them out.
namespace Folio::Core::MediaCommands {

/// "everyFrameCallback" and "endCallback".
using DudCallback = RenderInterface::Callback;

/// "ab": the first and the last frame to play.
struct DudRange {
    /// As first frame the animation's first, as last frame its last.
    static constexpr uint32_t UNLIMITED = 0xFFFFFFFF;

    uint32_t first = UNLIMITED, last = UNLIMITED;
};

/// "elementSize": of the content area.
using DudElementSize = Vector2f;

// Skeletons. "play", "stop", "repeat", "norepeat", "reverse" and "noreverse" point to the track's number, an int; "mix"
// points to a String, "element" to an Element, and "rect" to the characters of an attachment's name.

/// "animation" and "interpose": the name and the track.
using SpineAnimation = std::pair<String, int>;

/// "callback": what to call at the end of an animation, and the track.
using SpineCallback = std::pair<RenderInterface::Callback, int>;

/// "click": from the centre of the content area, y up.
using SpinePoint = Vector2f;

/// The reply to "rect", in the same space. It begins at its lower left corner.
struct SpineRectangle {
    float x, y, width, height;
};

} // namespace Folio::Core::MediaCommands
