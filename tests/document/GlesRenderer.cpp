/*
 * Draws pages with OpenGL ES 2.0 into a view without a window and reads the result back as pixels.
 * The constructor opens the view and sets the program, blending and vertex arrays that
 * RenderGeometry relies on. A picture takes Clear, the drawing and then TakePicture, after which
 * GetColour and Save read the stored pixels. Colours are multiplied by their alpha, vertices in
 * the shader and textures on upload. OpenGL counts rows from the bottom and pages from the top, so
 * the shader, the scissor and both readers turn y around.
 */
#include "GlesRenderer.h"

#include "platform/engine/render/Image.h"

#include <cstddef>
#include <stdexcept>

namespace Folio::Core {
namespace {

// Depth is of no use to flat pages, and a turned one would leave the visible range.
constexpr char VERTEX_SHADER[] = R"(
attribute vec2 position;
attribute vec4 colour;
attribute vec2 tex_coord;
uniform mat4 transform;
uniform vec2 translation;
uniform vec2 size;
varying vec4 shade;
varying vec2 place;
void main() {
    vec4 point = transform * vec4(position + translation, 0.0, 1.0);
    gl_Position = vec4(2.0 * point.x / size.x - point.w, point.w - 2.0 * point.y / size.y, 0.0, point.w);
    shade = vec4(colour.rgb * colour.a, colour.a);
    place = tex_coord;
})";

// With textured at 0 the mix yields plain white and the shade stays as it is; at 1 the picture
// tints it. One program thus serves both cases.
constexpr char FRAGMENT_SHADER[] = R"(
precision mediump float;
uniform sampler2D picture;
uniform float textured;
varying vec4 shade;
varying vec2 place;
void main() {
    gl_FragColor = shade * mix(vec4(1.0), texture2D(picture, place), textured);
})";

GLuint CompileProgram()
{
    const GLuint program = glCreateProgram();
    const std::pair<GLenum, const char*> stages[] = {{GL_VERTEX_SHADER, VERTEX_SHADER},
                                                     {GL_FRAGMENT_SHADER, FRAGMENT_SHADER}};
    for (const auto& [kind, source] : stages) {
        const GLuint shader = glCreateShader(kind);
        glShaderSource(shader, 1, &source, nullptr);
        glCompileShader(shader);
        glAttachShader(program, shader);
    }
    const char* const attributes[] = {"position", "colour", "tex_coord"};
    // Locations take effect when the program is linked, so they are bound before that.
    // RenderGeometry relies on the numbers 0, 1 and 2.
    for (GLuint i = 0; i < 3; ++i)
        glBindAttribLocation(program, i, attributes[i]);
    glLinkProgram(program);
    return program;
}

} // namespace

GlesRenderer::GlesRenderer(int width, int height, std::string pictures)
    : width(width), height(height), pictures(std::move(pictures)),
      view(desktop::HeadlessView::open(width, height, {}, [] {}))
{
    // Every OpenGL call below needs the view's context, so a view that failed to open ends the
    // construction here.
    if (!view)
        throw std::runtime_error("These tests need OpenGL ES 2.0.");
    program = CompileProgram();
    glUseProgram(program);
    // The vertex shader maps pixels to OpenGL's range with this size: at width 800, x 0 becomes -1
    // and 800 becomes 1, while y 0 becomes 1, the top.
    glUniform2f(glGetUniformLocation(program, "size"), static_cast<float>(width), static_cast<float>(height));
    glViewport(0, 0, width, height);
    glEnable(GL_BLEND);
    // The source colour is already multiplied by its alpha, so it is added unscaled; scaling it
    // here again would darken translucent parts.
    glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
    for (GLuint i = 0; i < 3; ++i)
        glEnableVertexAttribArray(i);
}

void GlesRenderer::Clear()
{
    // Clearing obeys the scissor, so a region left from the last drawing would keep the rest of
    // the old picture.
    glDisable(GL_SCISSOR_TEST);
    glClearColor(1, 1, 1, 1);
    glClear(GL_COLOR_BUFFER_BIT);
}

void GlesRenderer::TakePicture()
{
    pixels.resize(static_cast<size_t>(width) * height * 4);
    glReadPixels(0, 0, width, height, GL_RGBA, GL_UNSIGNED_BYTE, pixels.data());
    // OpenGL keeps an error until it is asked for, so this also notices calls that failed earlier
    // during the drawing.
    if (glGetError() != GL_NO_ERROR)
        throw std::runtime_error("OpenGL refused something.");
}

Colourb GlesRenderer::GetColour(int x, int y) const
{
    // Rows are stored from the bottom up: at height 100, y 0 is found in row 99. The pixels must
    // have been taken before, and x and y must lie inside the view.
    const unsigned char* pixel = &pixels[((height - 1 - y) * width + x) * 4];
    return {pixel[0], pixel[1], pixel[2], pixel[3]};
}

void GlesRenderer::Save(const std::string& path) const
{
    std::vector<unsigned char> upright;
    // Appends the rows from last to first, so that the file starts with the top one.
    for (int row = height - 1; row >= 0; --row)
        upright.insert(upright.end(), &pixels[row * width * 4], &pixels[row * width * 4] + width * 4);
    pelio2d::Image picture;
    picture.setPixels(upright.data(), width, height, false);
    picture.save(path, true);
}

void GlesRenderer::RenderGeometry(Vertex* vertices, int, unsigned short* indices, int num_indices,
                                  TextureHandle texture, const Vector2f& translation)
{
    // The innermost transform applies, or none if the stack is empty.
    const Matrix4f transform = transforms.empty() ? Matrix4f::Identity() : transforms.back();
    glUniformMatrix4fv(glGetUniformLocation(program, "transform"), 1, GL_FALSE, transform);
    glUniform2f(glGetUniformLocation(program, "translation"), translation.x, translation.y);
    // Handle 0 means that the geometry has no texture.
    glUniform1f(glGetUniformLocation(program, "textured"), texture ? 1 : 0);
    glBindTexture(GL_TEXTURE_2D, static_cast<GLuint>(texture));

    // No buffer is bound, so the attribute pointers are plain addresses into the caller's
    // vertices. They are read during the draw call below and need not stay valid after it.
    const auto* begin = reinterpret_cast<const char*>(vertices);
    glVertexAttribPointer(0, 2, GL_FLOAT, GL_FALSE, sizeof(Vertex), begin + offsetof(Vertex, position));
    // Normalising turns the bytes 0 to 255 into 0 to 1.
    glVertexAttribPointer(1, 4, GL_UNSIGNED_BYTE, GL_TRUE, sizeof(Vertex), begin + offsetof(Vertex, colour));
    glVertexAttribPointer(2, 2, GL_FLOAT, GL_FALSE, sizeof(Vertex), begin + offsetof(Vertex, tex_coord));
    glDrawElements(GL_TRIANGLES, num_indices, GL_UNSIGNED_SHORT, indices);
}

void GlesRenderer::EnableScissorRegion(bool enable)
{
    (enable ? glEnable : glDisable)(GL_SCISSOR_TEST);
}

void GlesRenderer::SetScissorRegion(int x, int y, int region_width, int region_height)
{
    // OpenGL wants the lower edge counted from the bottom: at height 600, a region 50 high at y
    // 100 starts at 450.
    glScissor(x, height - y - region_height, region_width, region_height);
}

bool GlesRenderer::LoadTexture(TextureHandle& texture_handle, Vector2i& texture_dimensions, const String& source)
{
    const std::string name = source.CString();
    pelio2d::Image picture;
    // Only the part after the last slash is looked up in the pictures folder. Without a slash,
    // rfind gives npos, and adding 1 wraps to 0, which keeps the whole name.
    if (!picture.load(pictures + "/" + name.substr(name.rfind('/') + 1)))
        return false;
    texture_dimensions = {picture.width(), picture.height()};
    return GenerateTexture(texture_handle, picture.rgba().data(), texture_dimensions);
}

bool GlesRenderer::GenerateTexture(TextureHandle& texture_handle, const unsigned char* source,
                                   const Vector2i& source_dimensions)
{
    std::vector<unsigned char> multiplied(source, source + source_dimensions.x * source_dimensions.y * 4);
    for (size_t i = 0; i < multiplied.size(); ++i) {
        // Alpha itself is skipped, as the other channels of its pixel are scaled by it. Index 6
        // finds its alpha at 6 / 4 * 4 + 3 = 7, and 200 at alpha 128 becomes 100.
        if (i % 4 != 3)
            multiplied[i] = static_cast<unsigned char>(multiplied[i] * multiplied[i / 4 * 4 + 3] / 255);
    }
    GLuint texture = 0;
    glGenTextures(1, &texture);
    glBindTexture(GL_TEXTURE_2D, texture);
    glTexImage2D(GL_TEXTURE_2D, 0, GL_RGBA, source_dimensions.x, source_dimensions.y, 0, GL_RGBA, GL_UNSIGNED_BYTE,
                 multiplied.data());
    // The default minifying filter expects mipmaps, which are not supplied here, and the texture
    // would then not be usable.
    for (GLenum filter : {GL_TEXTURE_MIN_FILTER, GL_TEXTURE_MAG_FILTER})
        glTexParameteri(GL_TEXTURE_2D, filter, GL_LINEAR);
    // OpenGL ES 2.0 requires clamping for textures whose sides are not powers of two.
    for (GLenum wrap : {GL_TEXTURE_WRAP_S, GL_TEXTURE_WRAP_T})
        glTexParameteri(GL_TEXTURE_2D, wrap, GL_CLAMP_TO_EDGE);
    // OpenGL does not generate the name 0, so the handle cannot be mistaken for the one that means
    // no texture.
    texture_handle = texture;
    return true;
}

void GlesRenderer::ReleaseTexture(TextureHandle texture_handle)
{
    const auto texture = static_cast<GLuint>(texture_handle);
    glDeleteTextures(1, &texture);
}

} // namespace Folio::Core
