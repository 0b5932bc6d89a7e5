#pragma once

#include "platform/engine/scene/ColourLayer.h"

namespace pelio2d {

/// A layer that blends from one colour at its top to another at its bottom. Its own colour and opacity tint both.
class GradientLayer : public ColourLayer {
public:
    /// As large as the window at first.
    static GradientLayer* create(const ByteColour& start, const ByteColour& end);

protected:
    ByteColour colourAt(Edge edge) const override;

private:
    ByteColour start, end;
};

} // namespace pelio2d
