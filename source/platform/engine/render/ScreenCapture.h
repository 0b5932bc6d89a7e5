#pragma once

#include "platform/engine/base/Geometry.h"

#include <functional>
#include <string>

namespace pelio2d {

using CaptureAnswer = std::function<void(bool saved, const std::string& fullPath)>;

/// Saves the next drawn frame, opaque, under this name in the writable folder. The answer comes at the start of the
/// frame after it. GL thread.
void captureScreen(const std::string& fileName, CaptureAnswer answer);

/// For the director, between the drawing and the swap. The size is in pixels.
void captureDrawnFrame(const Size& frameSize);

} // namespace pelio2d
