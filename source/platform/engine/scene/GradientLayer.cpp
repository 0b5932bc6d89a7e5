/*
 * Supplies the two edge colours and leaves the drawing to the base class, whose opaque white start
 * leaves both colours as given.
 */
#include "platform/engine/scene/GradientLayer.h"

namespace pelio2d {

GradientLayer* GradientLayer::create(const ByteColour& start, const ByteColour& end)
{
    auto* layer = pooled(new GradientLayer);
    layer->start = start;
    layer->end = end;
    return layer->initWithColour({255, 255, 255, 255}) ? layer : nullptr;
}

ByteColour GradientLayer::colourAt(Edge edge) const
{
    const ByteColour own = edge == Edge::Top ? start : end, tint = ColourLayer::colourAt(edge);
    // Rounds down: 200 under 128 gives 100, under 255 it stays 200.
    const auto times = [](int one, int other) { return uint8_t(one * other / 255); };
    return {times(own.r, tint.r), times(own.g, tint.g), times(own.b, tint.b), times(own.a, tint.a)};
}

} // namespace pelio2d
