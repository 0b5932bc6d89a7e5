/*
 * Turns an error that GL holds pending into one line of the log. checkGl asks GL once and, if
 * there is an error, has describeGlError put its name and the place of the call into words.
 */
#include "animation/gl/GlError.h"

#include "animation/math/Log.h"

#include <GLES2/gl2.h>
#include <cstdio>
#include <cstring>

namespace DUD {

namespace {

const char* nameOf(GLenum error)
{
    switch (error) {
    case 0x0500:
        return "GL_INVALID_ENUM";
    case 0x0501:
        return "GL_INVALID_VALUE";
    case 0x0502:
        return "GL_INVALID_OPERATION";
    case 0x0503:
        return "GL_STACK_OVERFLOW";
    case 0x0504:
        return "GL_STACK_UNDERFLOW";
    case 0x0505:
        return "GL_OUT_OF_MEMORY";
    case 0x0506:
        return "GL_INVALID_FRAMEBUFFER_OPERATION";
    case 0x8031:
        return "GL_TABLE_TOO_LARGE";
    }
    return "UNKNOWN";
}

} // namespace

std::string describeGlError(unsigned error, const char* operation, const char* file, int line)
{
    // Only what follows the last slash is shown: "gl/Texture.cpp" becomes "Texture.cpp", and a
    // name without a slash stays whole.
    const char* slash = std::strrchr(file, '/');
    char text[256];
    std::snprintf(text, sizeof text, "OpenGL error 0x%04X (%s) in %s %s %d", error, nameOf(error),
                  slash ? slash + 1 : file, operation, line);
    return text;
}

void checkGl(const char* operation, const char* file, int line)
{
    // Asking also takes the error away, so a later question does not meet it again.
    if (const GLenum error = glGetError())
        Log(2, "%s\n", describeGlError(error, operation, file, line).c_str());
}

} // namespace DUD
