#pragma once

#include "platform/engine/render/RenderCommand.h"
#include "platform/engine/scene/Layer.h"

namespace pelio2d {

/// A layer filled with one colour, whose alpha is the opacity, so that fades work.
class ColourLayer : public Layer {
public:
    static ColourLayer* create(const ByteColour& colour);
    static ColourLayer* create(const ByteColour& colour, const Size& size);

    /// Transparent black, as large as the window.
    bool init() override;
    virtual bool initWithColour(const ByteColour& colour);
    virtual bool initWithColour(const ByteColour& colour, const Size& size);

    void draw(Renderer& renderer, const Mat4& transform, uint32_t flags) override;

protected:
    enum class Edge { Top, Bottom };
    /// Not premultiplied.
    virtual ByteColour colourAt(Edge) const { return ByteColour(displayedColor(), displayedOpacity()); }

private:
    QuadCommand command;
};

} // namespace pelio2d
