/*
 * Fills the layer's rectangle with one quad whose upper and lower corners take their colours from
 * `colourAt`, so a derived class changes the filling by overriding that. The colour given is split
 * into the node's colour and opacity, and `colourAt` joins the displayed values again at each
 * draw.
 */
#include "platform/engine/scene/ColourLayer.h"

#include "platform/engine/render/ProgramState.h"
#include "platform/engine/render/Quad.h"
#include "platform/engine/render/Renderer.h"

namespace pelio2d {

ColourLayer* ColourLayer::create(const ByteColour& colour)
{
    auto* layer = pooled(new ColourLayer);
    return layer->initWithColour(colour) ? layer : nullptr;
}

ColourLayer* ColourLayer::create(const ByteColour& colour, const Size& size)
{
    auto* layer = pooled(new ColourLayer);
    return layer->initWithColour(colour, size) ? layer : nullptr;
}

bool ColourLayer::init()
{
    setColor({0, 0, 0});
    setOpacity(0);
    return Layer::init();
}

bool ColourLayer::initWithColour(const ByteColour& colour)
{
    // Qualified, so an `init` that a derived class overrides is not run from here.
    if (!ColourLayer::init())
        return false;
    setColor({colour.r, colour.g, colour.b});
    setOpacity(colour.a);
    return true;
}

bool ColourLayer::initWithColour(const ByteColour& colour, const Size& size)
{
    if (!initWithColour(colour))
        return false;
    setContentSize(size);
    return true;
}

void ColourLayer::draw(Renderer& renderer, const Mat4& transform, uint32_t flags)
{
    if (displayedOpacity() == 0)
        return;
    // Premultiplied: in a render texture a veil over something solid stays solid.
    const ByteColour top = premultiplied(colourAt(Edge::Top)), bottom = premultiplied(colourAt(Edge::Bottom));
    const auto [width, height] = getContentSize();
    // Corners go top left, bottom left, top right, bottom right.
    const Quad quad = {
        {{0, height, 0}, top, {}}, {{0, 0, 0}, bottom, {}}, {{width, height, 0}, top, {}}, {{width, 0, 0}, bottom, {}}};
    if (!programState())
        setProgramState(ProgramState::standard(ShaderProgram::Standard::Coloured));
    // The renderer is handed a pointer and draws later, so the command is a member and outlives
    // this call.
    command.init(getGlobalZ(), 0, programState(), BlendFactors::premultiplied, &quad, 1, transform, flags);
    renderer.add(&command);
}

} // namespace pelio2d
