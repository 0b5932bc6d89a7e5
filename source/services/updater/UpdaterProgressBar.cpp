/*
 * Draws a progress bar as a capsule filled with a repeating pattern, above a line with the
 * percentage. The capsule is rendered into a texture of its own, which a sprite shows at half
 * size. Progress never touches the vertices: `setProgress` shifts one matrix, and the vertex
 * shader applies it to the moving end only. Each `visit` records the capsule anew before the
 * sprite is drawn.
 */
#include "services/updater/UpdaterProgressBar.h"

#include "core/Shared.h"
#include "core/Utilities.h"
#include "platform/engine/render/GlRecord.h"
#include "platform/engine/render/ShaderProgram.h"
#include "platform/engine/render/TextureCache.h"
#include "platform/engine/scene/Sprite.h"
#include "platform/package/Log.h"
#include "ui/widgets/Theme.h"

#include <cmath>

namespace zu {

using namespace pelio2d;

namespace {

constexpr int targetWidth = 1130, targetHeight = 58;
/// In clip space: the radius of an end, and the way of the moving one.
constexpr float radius = 0.05f, travel = 1.85f;

// The sign of x picks a vertex's matrix. Unmirrored, x = -0.95 gives side 0 and stays with the
// first matrix, while x = 0.95 gives 1 and moves with the progress; a mirror of -1 swaps them. The
// texture coordinate comes from the final position, so the pattern is uncovered rather than
// stretched.
constexpr auto vertexShader = R"(
attribute highp vec2 a_position;
uniform highp mat4 u_matrix1, u_matrix2;
uniform highp vec2 u_ratio;
uniform highp float u_mirror;
varying highp vec2 texCoord;

void main()
{
    highp vec4 point = vec4(a_position, 0.0, 1.0);
    highp float side = (u_mirror * sign(point.x) + 1.0) * 0.5;
    gl_Position = u_matrix2 * point * side + u_matrix1 * point * (1.0 - side);
    texCoord = (gl_Position.xy + 1.0) * 0.5 * u_ratio;
}
)";

constexpr auto fragmentShader = R"(
uniform sampler2D u_texture;
varying highp vec2 texCoord;

void main()
{
    gl_FragColor = texture2D(u_texture, texCoord);
}
)";

/// Shared by all bars. Null when it does not compile.
ShaderProgram* compileShader()
{
    // Made on the first call and kept from then on. A failed compile is kept too, and not tried
    // again.
    static const auto* program = new Ref<ShaderProgram>(ShaderProgram::create(vertexShader, fragmentShader));
    return program->get();
}

/// A fan of 12 vertices for each end, and two triangles between them.
struct Capsule {
    Capsule()
    {
        constexpr int segments = 10;
        for (const float side : {-1.f, 1.f}) {
            const auto centre = GLubyte(positions.size());
            positions.push_back({1 - radius, 0});
            for (int k = 0; k <= segments; k++) {
                const float angle = float(M_PI) * (0.5f - float(k) / segments);
                positions.push_back({side * (1 - radius + radius * std::cos(angle)), std::sin(angle)});
                if (k > 0)
                    indices.insert(indices.end(), {centre, GLubyte(centre + k), GLubyte(centre + k + 1)});
            }
        }
        // Points 1 and 11 are the top and bottom of the left arc, 13 and 23 those of the right
        // one.
        indices.insert(indices.end(), {1, 11, 13, 11, 13, 23});
    }

    std::vector<Vec2> positions;
    std::vector<GLubyte> indices;
};

} // namespace

UpdaterProgressBar* UpdaterProgressBar::create(bool mirror)
{
    auto* bar = pooled(new UpdaterProgressBar);
    return bar->init(mirror) ? bar : nullptr;
}

bool UpdaterProgressBar::init(bool mirrored)
{
    mirror = mirrored;
    place(*this, Sprite::create("images/dialogs/download_bar_background.png"), {});
    const float textSize = phoneOrTablet(40.f, 33.f);
    label = place(*this, makeLabel(std::string(), getFont(fonts::display), textSize, colours::teal), {0, -50});
    initCapsule();
    setProgress(0);
    return true;
}

void UpdaterProgressBar::initCapsule()
{
    patternTexture = TextureCache::add("images/dialogs/update_texture.png");
    // The render texture is created last, so where it exists the pattern and the shader do too.
    // `visit` and `drawProgressBar` rely on that.
    if (!patternTexture || !compileShader() || !(renderTexture = RenderTexture::create(targetWidth, targetHeight)))
        return;
    patternTexture->setParameters(GL_LINEAR, GL_LINEAR, GL_REPEAT, GL_REPEAT);
    const float density = Shared::isRetina() ? 1 : 0.5f;
    // How often the pattern repeats across the target. An image 113 pixels wide would repeat ten
    // times at full density and five times at half.
    ratio = {density * targetWidth / patternTexture->pixelWidth(),
             density * targetHeight / patternTexture->pixelHeight()};

    renderTexture->texture()->setSmooth(true);
    Sprite* display = place(*this, Sprite::create(renderTexture->texture()), {});
    display->setBlend(BlendFactors::premultiplied);
    display->setScale(0.5f);
    drawCommand.init([this](const Mat4&) { drawProgressBar(); }, modelView(), transformChanged);
}

void UpdaterProgressBar::setProgress(float fraction)
{
    // What the moving end still has to go: 1.85 at 0, 0.925 at one half, nothing at 1. The
    // fraction is not clamped, so it must lie in that range.
    const float missing = travel - fraction * travel;
    progressMatrix = baseMatrix * DUD::translate(mirror ? missing : -missing, 0, 0);

    // Rounded down, so 0.999 still reads 99%.
    const std::string percent = std::to_string(int(fraction * 100)) + "%";
    const std::string words = tr["UPDATER_COMPLETED_PROGRESS"].getText();
    if (label)
        label->setString(Shared::isRtlActive() ? words + " " + percent : percent + " " + words);
    if (fraction >= 1)
        stopUpdates();
}

void UpdaterProgressBar::close()
{
    stopUpdates();
    stopActions();
}

void UpdaterProgressBar::onEnter()
{
    Node::onEnter();
    startUpdates();
}

void UpdaterProgressBar::onExit()
{
    stopUpdates();
    Node::onExit();
}

void UpdaterProgressBar::visit(Renderer& renderer, const Mat4& parentTransform, uint32_t parentFlags)
{
    if (renderTexture && isVisible()) {
        renderTexture->begin({0, 0, 0, 0});
        renderer.add(&drawCommand);
        renderTexture->end();
    }
    Node::visit(renderer, parentTransform, parentFlags);
}

void UpdaterProgressBar::drawProgressBar()
{
    static const Capsule capsule;
    ShaderProgram& program = *compileShader();
    program.use();
    glUniformMatrix4fv(program.uniform("u_matrix1"), 1, GL_FALSE, &baseMatrix[0]);
    glUniformMatrix4fv(program.uniform("u_matrix2"), 1, GL_FALSE, &progressMatrix[0]);
    glUniform2f(program.uniform("u_ratio"), ratio.x, ratio.y);
    glUniform1i(program.uniform("u_texture"), 0);
    glUniform1f(program.uniform("u_mirror"), mirror ? -1 : 1);

    vertexBuffer.bind();
    // The vertices never change, so the first draw uploads them and later ones reuse the buffer.
    if (vertexBuffer.size() == 0)
        vertexBuffer.allocate(capsule.positions.size() * sizeof(Vec2), capsule.positions.data(), GL_STATIC_DRAW);
    GlRecord& gl = GlRecord::shared();
    gl.enableAttributes(1);
    gl.bindTexture(patternTexture->glName());
    // The triangles overlap, so they must replace each other.
    gl.setBlend({GL_ONE, GL_ZERO});
    glVertexAttribPointer(0, 2, GL_FLOAT, GL_FALSE, 0, nullptr);
    // The indices lie in ordinary memory. With an index buffer bound, OpenGL would take the
    // pointer as an offset into it.
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, 0);
    glDrawElements(GL_TRIANGLES, GLsizei(capsule.indices.size()), GL_UNSIGNED_BYTE, capsule.indices.data());
    VertexBuffer::unbind();
    if (const GLenum error = glGetError())
        logError("OpenGL error 0x%04X in %s %s %d", error, "UpdaterProgressBar.cpp", __func__, __LINE__);
}

} // namespace zu
