/*
 * Shows a captured picture of other nodes on a grid of triangles that callers can bend. On a visit
 * `capture` draws the target or the children into the render texture, unless a static picture is
 * already there, and queues a command. That command later calls `render`, which draws the mesh
 * with the vertex positions of that moment. Texture coordinates never change after `makeMesh`, and
 * the flat shape is derived from them.
 */
#include "screens/book/GridNode.h"

#include "core/Shared.h"
#include "device/NativeManager.h"
#include "platform/engine/base/Director.h"
#include "platform/engine/base/View.h"
#include "platform/engine/input/EventDispatcher.h"
#include "platform/engine/render/GlRecord.h"
#include "platform/engine/render/Image.h"
#include "platform/engine/render/ProgramState.h"
#include "platform/package/Files.h"
#include "platform/package/Log.h"
#include "ui/dialogs/AlertDialog2.h"

#include <stdexcept>
#include <sys/stat.h>

using namespace pelio2d;

namespace {

constexpr GLuint positionAttribute = 0, texCoordAttribute = 2;

// Made at the first call, shared by all grids and never deleted.
const Texture& dotTexture()
{
    static const Texture* const dot = [] {
        constexpr ByteColour white{255, 255, 255, 255};
        auto* texture = new Texture;
        texture->initWithData(&white, PixelFormat::Rgba8888, 1, 1, {1, 1});
        return texture;
    }();
    return *dot;
}

// At least 2, since `makeMesh` divides by one less than the count. At most 256, since 256 * 256
// vertices have indexes up to 65535, the largest of 16 bits. The condition is negated so that NaN
// is refused too; a fraction is cut.
unsigned vertexCount(float side)
{
    if (!(side >= 2 && side <= 256))
        throw std::runtime_error("A grid has 2 to 256 vertices a side");
    return unsigned(side);
}

/// The device keeps its receiver until the next picture is saved, which must not keep a whole page alive.
struct ScreenshotReceiver : Object {
    void saved(bool success) { GridNode::screenshotSaved(success); }
};

} // namespace

GridNode* GridNode::create(const Size& areaSize, const Size& gridSize, const Vec2& offset)
{
    return pooled(new GridNode(areaSize, gridSize, offset));
}

GridNode::GridNode(const Size& areaSize, const Size& gridSize, const Vec2& offset)
    : areaSize(areaSize), columns(vertexCount(gridSize.width)), rows(vertexCount(gridSize.height)), offset(offset),
      pixelScale(Director::shared().view()->scaleX() * (zu::Shared::isRetina() ? 0.5f : 1))
{
    // Rounded, not cut: the visible width times the scale may fall just short of the frame's, which would blur the
    // page.
    renderTexture =
        RenderTexture::create(std::lround(areaSize.width * pixelScale), std::lround(areaSize.height * pixelScale));
    if (!renderTexture)
        throw std::runtime_error("Can't create RenderTexture");
    setContentSize(areaSize);
    setProgramState(ProgramState::create(ShaderProgram::standard(ShaderProgram::Standard::TexturedUniform)));
    makeMesh();
    // Called for its effect: the white texture exists before the first `render` needs it.
    dotTexture();
    drawCommand.init([this](auto*) { render(); });
    // A new renderer makes the old picture worthless, so even a static grid captures again at its
    // next visit.
    Director::shared().events().add(NoticeListener::create("event_renderer_recreated", [this] { hasPicture = false; }),
                                    this);
}

void GridNode::makeMesh()
{
    // Row by row from the lower left. Each cell gets two triangles, counter-clockwise while flat:
    // with 3 columns the first cell has 0, 1, 3 and 3, 1, 4. That order decides which side
    // `render` takes for the front.
    for (unsigned row = 0; row < rows; ++row) {
        for (unsigned column = 0; column < columns; ++column) {
            vertices.push_back({{}, {float(column) / float(columns - 1), float(row) / float(rows - 1)}});
            // The last row and the last column have vertices but begin no cell.
            if (row + 1 == rows || column + 1 == columns)
                continue;
            for (const unsigned corner : {0u, 1u, columns, columns, 1u, columns + 1})
                indices.push_back(uint16_t(row * columns + column + corner));
        }
    }
    flatten();
}

// The cast cuts towards zero, so -0.5 still means 0 and 2.9 means 2. With 3 columns, (1, 2) is
// vertex 2 * 3 + 1 = 7.
size_t GridNode::indexOf(const Vec2& position) const
{
    if (!(position.x > -1 && position.x < float(columns) && position.y > -1 && position.y < float(rows)))
        throw std::runtime_error("Coordinates out of grid");
    return size_t(int(position.y)) * columns + size_t(int(position.x));
}

Vec3 GridNode::flat(const Vertex& vertex) const
{
    return {vertex.texCoord.x * areaSize.width, vertex.texCoord.y * areaSize.height, 0};
}

Vec3 GridNode::getOriginalVertex(const Vec2& position) const
{
    return flat(vertices[indexOf(position)]);
}

void GridNode::setVertex(const Vec2& position, const Vec3& vertex)
{
    // After `stop` even a position outside the grid is ignored and raises nothing.
    if (!stopped)
        vertices[indexOf(position)].position = vertex;
}

void GridNode::flatten()
{
    for (Vertex& vertex : vertices)
        vertex.position = flat(vertex);
}

void GridNode::stop()
{
    stopped = true;
    flatten();
}

// The children are not visited for the screen. They appear only within the picture.
void GridNode::visit(Renderer& renderer, const Mat4& parentTransform, uint32_t parentFlags)
{
    if (!isVisible())
        return;
    const uint32_t flags = transformFlags(parentTransform, parentFlags);
    if (!staticImage || !hasPicture)
        capture(renderer, flags);
    renderer.add(&drawCommand);
}

void GridNode::capture(Renderer& renderer, uint32_t flags)
{
    const Mat4 scale = Mat4::scaling(pixelScale, pixelScale);
    renderTexture->begin({0, 0, 0, 1});
    if (target) {
        // The translation applies first, then the scale. With an offset of (100, 50) and a scale
        // of 2, the target's point (110, 50) lands on pixel (20, 0). The grid's own children are
        // drawn without the offset.
        target->visit(renderer, scale * Mat4::translation(-offset.x, -offset.y), flags);
    } else {
        // A copy, since a page's script may run while it is drawn.
        sortChildren();
        for (const Ref<Node>& child : std::vector(getChildren()))
            child->visit(renderer, scale, flags);
    }
    renderTexture->end();
    hasPicture = true;
}

void GridNode::render()
{
    // The culling state is noted here and put back at the end, since this method changes it with
    // plain GL calls.
    const bool wasCulling = glIsEnabled(GL_CULL_FACE);
    GLint culledFace = GL_BACK;
    glGetIntegerv(GL_CULL_FACE_MODE, &culledFace);
    glEnable(GL_CULL_FACE);

    GlRecord& gl = GlRecord::shared();
    gl.setBlend(BlendFactors::premultiplied);
    gl.enableAttributes(1 << positionAttribute | 1 << texCoordAttribute);
    // The blending expects premultiplied colours, so opacity scales all four channels: 128 gives
    // 0.502 in each.
    const float alpha = float(getOpacity()) / 255;
    programState()->set("u_color", alpha, alpha, alpha, alpha);
    programState()->apply(modelView());
    glVertexAttribPointer(positionAttribute, 3, GL_FLOAT, GL_FALSE, sizeof(Vertex), &vertices[0].position);
    glVertexAttribPointer(texCoordAttribute, 2, GL_FLOAT, GL_FALSE, sizeof(Vertex), &vertices[0].texCoord);
    // Two passes over the same triangles. The first drops back faces and draws the picture on the
    // front, the second drops front faces and draws white on the back.
    for (const auto& [culled, texture] :
         {std::pair(GL_BACK, renderTexture->texture()->glName()), {GL_FRONT, dotTexture().glName()}}) {
        glCullFace(culled);
        gl.bindTexture(texture);
        glDrawElements(GL_TRIANGLES, GLsizei(indices.size()), GL_UNSIGNED_SHORT, indices.data());
    }

    glCullFace(GLenum(culledFace));
    if (!wasCulling)
        glDisable(GL_CULL_FACE);
}

void GridNode::saveScreenshot()
{
    const std::unique_ptr<Image> image = renderTexture->image();
    if (!image)
        throw std::runtime_error("Can't get image from RenderTexture");
    // The file is first made empty, readable and writable by its owner only, and the picture is
    // written after that. If either step fails, the user gets the same notice as when the library
    // refuses the picture.
    const std::string path = Files::writableFolder() + "screenshot.png";
    // It may show the child's photo.
    if (!replaceFile(path, "", S_IRUSR | S_IWUSR) || !image->save(path, true))
        return screenshotSaved(false);
    zu::NativeManager::shared()->saveImageToLibrary(
        image.get(), false, pooled(new ScreenshotReceiver),
        static_cast<zu::NativeManager::SaveSelector>(&ScreenshotReceiver::saved), path);
}

void GridNode::screenshotSaved(bool saved)
{
    if (saved)
        return;
    logLine("Can't save image from RenderTexture to library");
    if (auto* notice = zu::AlertDialog2::create(nullptr, {}, zu::tr["LABEL_PHOTODIALOG_ERROR_TEXT"],
                                                zu::tr["LABEL_PHOTODIALOG_ERROR_TITLE"]))
        notice->showOKButton(zu::colours::teal)->show(false);
}
