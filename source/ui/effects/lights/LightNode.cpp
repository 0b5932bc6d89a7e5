/*
 * Renders the registered lights into an off-screen texture and lays that over the scene in up to
 * two blended passes. A visit first redraws the map if `regenerate` asks for it, one kind of light
 * after the other, and then queues the quads that show it. The GL objects are made in the
 * constructor and again through makeGl, and a nonzero `framebuffer` means that they exist. The
 * lists hold plain pointers, so a light's `owner` must name the node whose list has it.
 */
#include "ui/effects/lights/LightNode.h"

#include "core/Report.h"
#include "platform/engine/base/Director.h"
#include "platform/engine/base/View.h"
#include "platform/engine/render/DrawTarget.h"
#include "platform/engine/render/GlRecord.h"
#include "platform/engine/render/Renderer.h"
#include "ui/effects/lights/GlCheck.h"
#include "ui/effects/lights/Light.h"
#include "ui/effects/lights/ShaderCache.h"

namespace zu::Lights {

using namespace pelio2d;

namespace {

// With T = 0.3, a darkness of 0.8 and D = 0.5, the first gives 0.5 * 0.3 + 0.5 * (1 - 0.8) = 0.25,
// and the second adds 0.3 to make 0.55.
constexpr BlendFactors multiplying{GL_DST_COLOR, GL_ONE_MINUS_SRC_ALPHA}, adding{GL_SRC_ALPHA, GL_ONE};

} // namespace

LightNode* LightNode::create(int z)
{
    // The constructor reads the frame size from the view, so it must not run without one.
    if (!Director::shared().view())
        return nullptr;
    auto* node = pooled(new LightNode);
    return node->init(z) ? node : nullptr;
}

LightNode::LightNode() : mapSize(Director::shared().view()->frameSize())
{
    generate();
}

LightNode::~LightNode()
{
    for (const auto& [kind, ofOneKind] : lights)
        for (Light* light : ofOneKind)
            light->owner = nullptr;
    clear();
}

bool LightNode::init(int z)
{
    if (!Sprite::init())
        return false;
    setZ(z);
    setBlend(adding);
    setTextureRect({{}, Director::shared().windowSize()});
    setAnchorPoint({0, 0});
    return true;
}

void LightNode::setDarkness(uint8_t value)
{
    darkness = value;
    darknessQuad = quad;
    auto& [topLeft, bottomLeft, topRight, bottomRight] = darknessQuad;
    topLeft.colour.a = bottomLeft.colour.a = topRight.colour.a = bottomRight.colour.a = value;
}

void LightNode::setRenderOnce(bool on)
{
    renderOnce = on;
    // Calling this again with true renders a frozen map once more.
    regenerate = true;
}

void LightNode::setTextureCoords(const Rect&)
{
    // The rect is ignored, since the quad shows the whole map. Row v = 0 holds the top of the
    // design area: a light at height 0 gets the clip coordinate 1, which is v = 1.
    quad.topLeft.texCoord = {0, 0};
    quad.bottomLeft.texCoord = {0, 1};
    quad.topRight.texCoord = {1, 0};
    quad.bottomRight.texCoord = {1, 1};
    setDarkness(darkness);
}

void LightNode::registerLight(Light* light)
{
    if (!light)
        return ZU_REPORT("You can add lights only!");
    // The old owner may be this very node: registering a light twice moves it to the end of its
    // list and leaves no duplicate.
    if (light->owner)
        light->owner->unregisterLight(*light);
    light->owner = this;
    lights[light->getType()].push_back(light);
}

void LightNode::unregisterLight(Light& light)
{
    // Past this check the light is in the list, so the search below can't yield end(), which erase
    // must not get.
    if (light.owner != this)
        return;
    std::vector<Light*>& ofItsKind = lights[light.getType()];
    ofItsKind.erase(std::find(ofItsKind.begin(), ofItsKind.end(), &light));
    light.owner = nullptr;
}

void LightNode::addChild(Node*)
{
    ZU_REPORT("You can not add child!");
}

void LightNode::generate()
{
    if (framebuffer)
        return;
    joinContext();
    regenerate = true;

    GlRecord& record = GlRecord::shared();
    lightMap = record.makeTexture();
    record.bindTexture(lightMap);
    // GLES 2 allows sizes that are no powers of two only with clamping and without mipmaps, and
    // the default filter wants mipmaps. Otherwise the texture would be incomplete and sampled as
    // black.
    for (const GLenum axis : {GL_TEXTURE_WRAP_S, GL_TEXTURE_WRAP_T})
        glTexParameteri(GL_TEXTURE_2D, axis, GL_CLAMP_TO_EDGE);
    for (const GLenum filter : {GL_TEXTURE_MIN_FILTER, GL_TEXTURE_MAG_FILTER})
        glTexParameteri(GL_TEXTURE_2D, filter, GL_LINEAR);
    glTexImage2D(GL_TEXTURE_2D, 0, GL_RGBA, GLsizei(mapSize.width), GLsizei(mapSize.height), 0, GL_RGBA,
                 GL_UNSIGNED_BYTE, nullptr);
    checkGl("generate");

    const DrawTarget::Guard outside;
    glGenFramebuffers(1, &framebuffer);
    glBindFramebuffer(GL_FRAMEBUFFER, framebuffer);
    glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, lightMap, 0);
    checkGl("generate");
}

void LightNode::clear()
{
    if (framebuffer && isInContext()) {
        // GL takes a deleted texture off every unit.
        auto& bound = GlRecord::shared().textures;
        // GL may hand out the same name again, and a stale entry would then claim that the new
        // texture is bound.
        std::replace(bound.begin(), bound.end(), lightMap, 0u);
        glDeleteTextures(1, &lightMap);
        glDeleteFramebuffers(1, &framebuffer);
        checkGl("clear");
    }
    lightMap = framebuffer = 0;
}

void LightNode::visit(Renderer& renderer, const Mat4& parentTransform, uint32_t parentFlags)
{
    if (!isVisible())
        return;
    const uint32_t flags = transformFlags(parentTransform, parentFlags);
    // A hidden node has returned above with `regenerate` untouched, so a map to be rendered once
    // waits for the first visible visit.
    if (std::exchange(regenerate, !renderOnce))
        renderLightMap();
    draw(renderer, modelView(), flags);
}

void LightNode::renderLightMap()
{
    const DrawTarget::Guard outside;
    glBindFramebuffer(GL_FRAMEBUFFER, framebuffer);
    // Clip space is the design area, of which the map holds the visible part.
    const Rect visible = Director::shared().visibleArea();
    const float pixels = mapSize.width / visible.size.width;
    // With a map 1200 wide, a visible width of 600 from x = 100 and a design width of 800, one
    // unit is 2 pixels. The viewport then runs from -200 to 1400, and the map keeps 0 to 1200.
    DrawTarget::begin({visible.origin * -pixels, Director::shared().windowSize() * pixels}, Mat4::identity);
    const float share = float(darkness) / 255;
    // The tint is scaled by the darkness, so that at 0 the unlit map is black and adds nothing. A
    // darkness of 51 turns a red of 0.5 into 0.1.
    const FloatColour unlit(darknessColour.r * share, darknessColour.g * share, darknessColour.b * share, 1);
    DrawTarget::clear(&unlit);
    checkGl("visit");

    bindCorners();
    GlRecord::shared().setBlend(BlendFactors::premultiplied);
    for (const auto& [kind, ofOneKind] : lights)
        drawLights(ofOneKind);
    ShaderCache::getInstance()->resetCurrentProgram();
    VertexBuffer::unbind();
}

void LightNode::bindCorners()
{
    static constexpr Vec2 strip[] = {{-1, -1}, {-1, 1}, {1, -1}, {1, 1}};
    corners.bind();
    if (corners.size() == 0)
        corners.allocate(sizeof strip, strip, GL_STATIC_DRAW);
    GlRecord::shared().enableAttributes(1);
    // The null is an offset into the buffer bound above. Index 0 is where ShaderCache binds
    // a_position.
    glVertexAttribPointer(0, 2, GL_FLOAT, GL_FALSE, 0, nullptr);
    checkGl("visit");
}

void LightNode::drawLights(const std::vector<Light*>& ofOneKind)
{
    if (ofOneKind.empty())
        return;
    ofOneKind.front()->setShader();
    // The failure of a program was logged when it was loaded.
    if (!GlRecord::shared().program)
        return;
    for (Light* light : ofOneKind) {
        if (!light->isVisible())
            continue;
        light->applyUniform();
        glDrawArrays(GL_TRIANGLE_STRIP, 0, 4);
        checkGl("visit");
    }
}

void LightNode::draw(Renderer& renderer, const Mat4&, uint32_t flags)
{
    const Rect visible = Director::shared().visibleArea();
    const Size design = Director::shared().windowSize();
    const Mat4 onVisibleArea = Mat4::translation(visible.origin.x, visible.origin.y) *
                               Mat4::scaling(visible.size.width / design.width, visible.size.height / design.height);
    const auto queue = [&](QuadCommand& command, const BlendFactors& factors, const Quad& shape) {
        setBlend(factors);
        command.init(getGlobalZ(), lightMap, programState(), factors, &shape, 1, onVisibleArea, flags);
        renderer.add(&command);
    };
    // Darkening goes first, or it would dim the added light too. At darkness 0 it is left out, and
    // a pixel becomes D + T.
    if (darkness != 0)
        queue(darknessCommand, multiplying, darknessQuad);
    queue(lightCommand, adding, quad);
}

} // namespace zu::Lights
