/*
 * Shows its children and, during a recording, also passes their picture to the recorder. Outside a
 * recording a visit is the ordinary one. During one, the children are drawn into a texture, every
 * second visit queues a capture, and the texture is then queued for the screen in the children's
 * place. Both commands call back into this node when the renderer runs them.
 */
#include "device/recording/RecordableNode.h"

#include "device/recording/Blit.h"
#include "platform/engine/base/Director.h"
#include "platform/engine/render/ProgramState.h"
#include "platform/engine/render/Renderer.h"
#include "platform/package/Log.h"

#include <optional>

namespace zu {

using namespace pelio2d;

namespace {

/// The top of the model-view stack for a scope.
struct PushedMatrix {
    explicit PushedMatrix(const Mat4& matrix)
    {
        Director::shared().pushMatrix();
        Director::shared().loadMatrix(matrix);
    }
    ~PushedMatrix() { Director::shared().popMatrix(); }
};

/// The framebuffer's pixel where the quad begins, when each pixel of the texture falls on exactly one of the
/// framebuffer.
std::optional<Vec2> unscaledOrigin(const Quad& quad, const Texture& texture)
{
    constexpr float tolerance = 0.05f;
    GLint viewport[4];
    glGetIntegerv(GL_VIEWPORT, viewport);
    // From the projected range of -1 to 1 to pixels: with a viewport of 800 by 600 at (0, 0), the
    // point (0, 0) becomes pixel (400, 300).
    const auto pixelOf = [&](const Vertex& corner) {
        const Vec3 point = Renderer::projection().transform(corner.position);
        return Vec2(viewport[0] + (point.x + 1) / 2 * viewport[2], viewport[1] + (point.y + 1) / 2 * viewport[3]);
    };
    const Vec2 first = pixelOf(quad.bottomLeft), origin(std::round(first.x), std::round(first.y));
    // Each corner must lie where its texel offset from the origin puts it, so scaling, rotation or
    // a flip fails. An origin at 10.3 is rounded to 10 and misses by 0.3, more than the tolerance.
    // The negated comparison also turns down NaN.
    for (const Vertex& corner : {quad.bottomLeft, quad.bottomRight, quad.topLeft, quad.topRight}) {
        const Vec2 texel(corner.texCoord.x * texture.pixelWidth(), corner.texCoord.y * texture.pixelHeight());
        if (!(pixelOf(corner).distance(origin + texel) < tolerance))
            return std::nullopt;
    }
    return origin;
}

} // namespace

RecordableNode* RecordableNode::create(const Size& size)
{
    auto* node = pooled(new RecordableNode);
    return node->init(size) ? node : nullptr;
}

bool RecordableNode::init(const Size& value)
{
    size = value;
    texture = RenderTexture::create(int(size.width), int(size.height));
    if (!Node::init() || !texture)
        return false;
    setContentSize(size);
    setProgramState(ProgramState::standard(ShaderProgram::Standard::Quad));
    // The recorder is given this texture, so the texture has to exist first.
    recorder = std::make_unique<ScreenRecorder>(texture->texture(), size);
    drawCommand.function = [this] { showTexture(); };
    captureCommand.function = [this] { onSaveToFile(); };
    return true;
}

void RecordableNode::startRecording(const std::string& name)
{
    recordedMilliseconds = 0;
    recorder->startRecording(name);
}

void RecordableNode::stopRecording(ScreenRecorder::Finished finished)
{
    logLine("RecordableNode::stopRecording");
    recorder->stopRecording(std::move(finished));
}

void RecordableNode::onEnter()
{
    Node::onEnter();
    startUpdates();
}

void RecordableNode::onExit()
{
    Node::onExit();
    stopUpdates();
}

void RecordableNode::update(float seconds)
{
    // Only time spent recording counts: 0.016 seconds add 16.
    if (recorder->getRecording())
        recordedMilliseconds = float(recordedMilliseconds + seconds * 1000.0);
}

void RecordableNode::visit(Renderer& renderer, const Mat4& parentTransform, uint32_t parentFlags)
{
    if (!recorder->getRecording())
        return Node::visit(renderer, parentTransform, parentFlags);

    // parentTransform enters this branch only here, so modelView() is read afterwards.
    const uint32_t flags = transformFlags(parentTransform, parentFlags);
    drawChildrenIntoTexture(renderer, flags);
    // With the count starting at 0, visits 2, 4, 6 and so on are captured, so 60 visits a second
    // give 30 captures. A hidden node is captured as well; only showing the texture depends on
    // isVisible().
    if (++recordedVisits % 2 == 0) {
        captureCommand.init(getGlobalZ(), modelView(), flags);
        renderer.add(&captureCommand);
    }
    if (isVisible()) {
        const PushedMatrix own(modelView());
        draw(renderer, modelView(), flags);
    }
}

void RecordableNode::drawChildrenIntoTexture(Renderer& renderer, uint32_t flags)
{
    // Children are placed in the texture's own space, so this node's position or scale doesn't
    // show in the recording. They are visited with transformChanged because their parent matrix is
    // now the identity.
    const PushedMatrix textureSpace(Mat4::identity);
    // Opaque black, so gaps between the children are recorded as black.
    texture->begin({0, 0, 0, 1});
    // A copy, since a child's visit may change the list.
    for (const Ref<Node>& child : std::vector(getChildren()))
        child->visit(renderer, Mat4::identity, flags | transformChanged);
    texture->end();
}

void RecordableNode::draw(Renderer& renderer, const Mat4& transform, uint32_t flags)
{
    // Outside a recording the children are drawn directly, and the texture may hold an old
    // picture.
    if (!recorder->getRecording())
        return;
    drawCommand.init(getGlobalZ(), transform, flags);
    renderer.add(&drawCommand);
}

void RecordableNode::showTexture()
{
    const auto corner = [&](float u, float v) {
        const Vec3 position = drawCommand.transform().transform(Vec3{u * size.width, v * size.height, 0});
        return Vertex{position, {255, 255, 255, 255}, {u, v}};
    };
    // For a size of 400 by 300, corner(1, 1) is (400, 300, 0) before the transform, with v growing
    // upwards.
    const Quad quad{corner(0, 1), corner(0, 0), corner(1, 1), corner(1, 0)};
    const Texture& picture = *texture->texture();
    // Without a GPU, drawing the quad costs as much as a whole frame does.
    if (const auto origin = unscaledOrigin(quad, picture); origin && blit(picture, int(origin->x), int(origin->y)))
        return;
    batch.add({picture.glName(), programState(), BlendFactors::premultiplied}, &quad, 1);
    batch.flush();
}

} // namespace zu
