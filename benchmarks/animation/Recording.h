#pragma once

#include <GLES2/gl2.h>
#include <array>
#include <cstddef>
#include <vector>

/// What one frame of an animation draws: every draw call with its vertices and the state that it needs.
///
/// `play` repeats them as a program would that knows beforehand what comes: no file, no cache of states, no question.
class Recording {
public:
    /// All draw calls of the process go into it until it stops.
    void start();
    void stop();
    void note(GLenum mode, GLint first, GLsizei count);
    void play() const;

private:
    struct Pointer {
        bool enabled = false;
        GLint size, type, normalized, stride, buffer;
        /// Into the vertices, or into the buffer.
        size_t offset;
    };
    struct Uniform {
        GLint location;
        GLsizei count;
        std::vector<GLfloat> values;
    };
    struct Draw {
        GLint program, texture, stencilFunction, stencilReference, stencilOperation;
        GLboolean colourMask, depthMask, depthTest, stencilTest;
        GLint stencilMask;
        std::array<Pointer, 2> pointers;
        std::vector<unsigned char> vertices;
        std::vector<Uniform> matrices, floats;
        GLenum mode;
        GLint first;
        GLsizei count;
    };
    std::vector<Draw> _draws;
};
