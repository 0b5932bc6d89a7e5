/*
 * Notes glDrawArrays calls with the GL state around them and can repeat them later. The linker's
 * wrap option sends the program's calls to the __wrap function, which hands them to the running
 * recording and then draws as usual. Noting reads the state back from GL, which is slow, so
 * recording belongs outside timed code. Programs, textures and buffers are kept as GL names
 * without their contents, so they must still exist unchanged at replay; vertices in client memory
 * are copied.
 */
#include "Recording.h"

#include <algorithm>
#include <string>

namespace {

// At most one recording runs at a time: a second start takes over from the first. It must stay
// alive and in place until stop.
Recording* running = nullptr;

GLint ask(GLenum query)
{
    GLint value = 0;
    glGetIntegerv(query, &value);
    return value;
}

} // namespace

extern "C" {
void __real_glDrawArrays(GLenum mode, GLint first, GLsizei count);

void __wrap_glDrawArrays(GLenum mode, GLint first, GLsizei count)
{
    // Noted before the real call, while the state is still the one that this draw uses.
    if (running)
        running->note(mode, first, count);
    __real_glDrawArrays(mode, first, count);
}
}

void Recording::start()
{
    // Earlier draws are kept, so starting the same recording again appends to them.
    running = this;
}

void Recording::stop()
{
    running = nullptr;
}

void Recording::note(GLenum mode, GLint first, GLsizei count)
{
    Draw draw{};
    draw.mode = mode;
    draw.first = first;
    draw.count = count;
    draw.program = ask(GL_CURRENT_PROGRAM);
    // This is the binding of the active texture unit. Replay binds it to unit 1, so the draw must
    // have been made with that unit active.
    draw.texture = ask(GL_TEXTURE_BINDING_2D);
    draw.stencilFunction = ask(GL_STENCIL_FUNC);
    draw.stencilReference = ask(GL_STENCIL_REF);
    draw.stencilOperation = ask(GL_STENCIL_PASS_DEPTH_PASS);
    draw.stencilMask = ask(GL_STENCIL_WRITEMASK);
    GLboolean colour[4];
    glGetBooleanv(GL_COLOR_WRITEMASK, colour);
    // One channel stands for all four, as replay sets them alike.
    draw.colourMask = colour[0];
    glGetBooleanv(GL_DEPTH_WRITEMASK, &draw.depthMask);
    draw.depthTest = glIsEnabled(GL_DEPTH_TEST);
    draw.stencilTest = glIsEnabled(GL_STENCIL_TEST);

    const unsigned char* start = nullptr;
    int matrices = 1;
    for (GLuint index = 0; index < draw.pointers.size(); ++index) {
        Pointer& pointer = draw.pointers[index];
        // GL writes a whole GLint here, so the query can't go straight into the bool.
        GLint enabled;
        void* place;
        glGetVertexAttribiv(index, GL_VERTEX_ATTRIB_ARRAY_ENABLED, &enabled);
        pointer.enabled = enabled;
        glGetVertexAttribiv(index, GL_VERTEX_ATTRIB_ARRAY_SIZE, &pointer.size);
        glGetVertexAttribiv(index, GL_VERTEX_ATTRIB_ARRAY_TYPE, &pointer.type);
        glGetVertexAttribiv(index, GL_VERTEX_ATTRIB_ARRAY_NORMALIZED, &pointer.normalized);
        glGetVertexAttribiv(index, GL_VERTEX_ATTRIB_ARRAY_STRIDE, &pointer.stride);
        glGetVertexAttribiv(index, GL_VERTEX_ATTRIB_ARRAY_BUFFER_BINDING, &pointer.buffer);
        glGetVertexAttribPointerv(index, GL_VERTEX_ATTRIB_ARRAY_POINTER, &place);
        // With a buffer bound to the attribute, the pointer is already a byte offset into that
        // buffer. Replay ignores the offset of a disabled attribute.
        if (!pointer.enabled || pointer.buffer) {
            pointer.offset = size_t(place);
            continue;
        }
        // The first enabled attribute in client memory marks the start of the interleaved
        // vertices. They are copied because their owner may overwrite them after the draw. The
        // copy holds vertices 0 to count - 1, so it suits draws that begin at 0.
        if (!start) {
            start = static_cast<unsigned char*>(place);
            draw.vertices.assign(start, start + count * pointer.stride);
            // Byte 6 of a vertex serves as its index into u_matrix. The highest index plus one
            // tells how many matrices to save: 0, 2 and 1 give 3. Vertices in a GL buffer aren't
            // read, and the number stays 1.
            for (GLsizei i = 0; i < count; ++i)
                matrices = std::max(matrices, start[i * pointer.stride + 6] + 1);
        }
        // An attribute that begins 8 bytes after the first gets offset 8, which replay adds to the
        // address of the copy.
        pointer.offset = size_t(static_cast<unsigned char*>(place) - start);
    }

    auto note = [&](std::vector<Uniform>& list, const std::string& name, int elements, int size) {
        GLint location = glGetUniformLocation(GLuint(draw.program), name.c_str());
        // The program has no active uniform of this name, so there is nothing to replay.
        if (location == -1)
            return;
        Uniform uniform{location, elements, std::vector<GLfloat>(size_t(elements) * size)};
        for (int i = 0; i < elements; ++i) {
            // GL reads back one array element per query, so each is asked for by its own name.
            // Element 2 of u_matrix lands at float 32. Replay uploads the whole array in one call.
            std::string element = elements > 1 ? name + "[" + std::to_string(i) + "]" : name;
            glGetUniformfv(GLuint(draw.program), glGetUniformLocation(GLuint(draw.program), element.c_str()),
                           &uniform.values[size_t(i) * size]);
        }
        list.push_back(std::move(uniform));
    };
    note(draw.matrices, "u_projection", 1, 16);
    note(draw.matrices, "u_matrix", matrices, 16);
    note(draw.floats, "u_textureMatrix", 6, 1);
    _draws.push_back(std::move(draw));
}

void Recording::play() const
{
    // These settings aren't recorded; they hold for the whole replay. The blending expects
    // premultiplied alpha.
    glDepthFunc(GL_GEQUAL);
    glEnable(GL_BLEND);
    glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
    glActiveTexture(GL_TEXTURE1);
    for (const Draw& draw : _draws) {
        // Must come before the uniforms, which go to the current program.
        glUseProgram(GLuint(draw.program));
        for (const Uniform& uniform : draw.matrices)
            glUniformMatrix4fv(uniform.location, uniform.count, GL_FALSE, uniform.values.data());
        for (const Uniform& uniform : draw.floats)
            glUniform1fv(uniform.location, uniform.count, uniform.values.data());
        glBindTexture(GL_TEXTURE_2D, GLuint(draw.texture));
        glColorMask(draw.colourMask, draw.colourMask, draw.colourMask, draw.colourMask);
        glDepthMask(draw.depthMask);
        (draw.depthTest ? glEnable : glDisable)(GL_DEPTH_TEST);
        (draw.stencilTest ? glEnable : glDisable)(GL_STENCIL_TEST);
        glStencilMask(GLuint(draw.stencilMask));
        glStencilFunc(GLenum(draw.stencilFunction), draw.stencilReference, 255);
        glStencilOp(GL_KEEP, GL_KEEP, GLenum(draw.stencilOperation));
        for (GLuint index = 0; index < draw.pointers.size(); ++index) {
            const Pointer& pointer = draw.pointers[index];
            if (!pointer.enabled) {
                glDisableVertexAttribArray(index);
                continue;
            }
            glEnableVertexAttribArray(index);
            // Must come before glVertexAttribPointer, which takes over the current binding. With
            // buffer 0 the place is an address in memory, otherwise an offset.
            glBindBuffer(GL_ARRAY_BUFFER, GLuint(pointer.buffer));
            const void* place =
                pointer.buffer ? reinterpret_cast<const void*>(pointer.offset) : draw.vertices.data() + pointer.offset;
            glVertexAttribPointer(index, pointer.size, GLenum(pointer.type), GLboolean(pointer.normalized),
                                  pointer.stride, place);
        }
        // The real function directly, so a replay is never noted itself.
        __real_glDrawArrays(draw.mode, draw.first, draw.count);
    }
    // As the engine expects to find it.
    glBindBuffer(GL_ARRAY_BUFFER, 0);
    // Blending, the depth function, texture unit 1 and the last program stay as the replay set
    // them.
    glColorMask(GL_TRUE, GL_TRUE, GL_TRUE, GL_TRUE);
    glStencilMask(0);
    glDepthMask(GL_FALSE);
    glDisable(GL_DEPTH_TEST);
    glDisable(GL_STENCIL_TEST);
}
