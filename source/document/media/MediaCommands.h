#pragma once

#include "document/render/RenderInterface.h"

#include <cstdint>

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

} // namespace Folio::Core::MediaCommands
