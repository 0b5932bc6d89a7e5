#pragma once

#include "animation/gl/GlError.h"
#include "platform/package/Log.h"

#include <GLES2/gl2.h>

namespace zu::Lights {

/// Logs a pending GL error with the place of the call, and goes on.
inline void checkGl(const char* operation, const char* file = __builtin_FILE(), int line = __builtin_LINE())
{
    if (const GLenum error = glGetError())
        pelio2d::logError("%s", DUD::describeGlError(error, operation, file, line).c_str());
}

} // namespace zu::Lights
