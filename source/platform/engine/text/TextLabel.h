#pragma once

#include "platform/engine/render/RenderCommand.h"
#include "platform/engine/scene/Node.h"

#include <string>
#include <vector>

namespace pelio2d {

class Font;

enum class HorizontalAlignment { Left, Centre, Right };
enum class VerticalAlignment { Top, Centre, Bottom };

/// Text in any script, ordered and joined as its letters need.
///
/// The content size is right as soon as the label is made and after every setter. Glyphs are drawn at the pixel
/// scale of the view, so text stays sharp, and come from shared atlases, so labels are drawn together.
class TextLabel : public Node {
public:
    /// A side 0 of the box is free: width given and height 0 wraps and grows. An empty font name means the system's
    /// font. Null without a usable font.
    static TextLabel* create(const std::string& text, const std::string& fontFile, float size, const Size& box = {},
                             HorizontalAlignment horizontal = HorizontalAlignment::Left,
                             VerticalAlignment vertical = VerticalAlignment::Top);
    virtual bool initWithString(const std::string& text, const std::string& fontFile, float size, const Size& box = {},
                                HorizontalAlignment horizontal = HorizontalAlignment::Left,
                                VerticalAlignment vertical = VerticalAlignment::Top);

    virtual void setString(const std::string& text);
    virtual const std::string& getString() const;
    /// False, and nothing changes, without a usable font.
    virtual bool setFont(const std::string& fontFile);
    virtual void setFontSize(float size);
    virtual void setBox(const Size& box);
    virtual void setAlignment(HorizontalAlignment horizontal, VerticalAlignment vertical = VerticalAlignment::Top);
    /// `setColor` tints on top.
    virtual void setFillColor(const ByteColour& colour);
    virtual void setLineHeight(float factor);
    /// Width 0 takes it away.
    virtual void setStroke(const ByteColour& colour, float width);
    /// A black shadow; opacity 0 takes it away.
    virtual void setShadow(const Vec2& offset, float opacity, float blur);

    void updateDisplayedOpacity(uint8_t parentOpacity) override;
    void updateDisplayedColor(const RgbColour& parentColour) override;
    void draw(Renderer& renderer, const Mat4& transform, uint32_t flags) override;

protected:
    TextLabel();
    ~TextLabel() override;

private:
    /// The quads of one look on one page of glyphs.
    struct Part;
    enum class Layer { Shadow, Stroke, Fill };

    void layOut();
    void addQuad(Layer layer, const Vec2& pen, float stroke, float blur, const struct PlacedGlyph& glyph);
    ByteColour colourOf(Layer layer) const;
    void colourQuads();

    std::string _text;
    Font* _font = nullptr;
    float _size = 0, _lineHeight = 1;
    /// Pixels per design unit that the glyphs are drawn for.
    float _pixelScale = 1;
    Size _box;
    HorizontalAlignment _horizontal = HorizontalAlignment::Left;
    VerticalAlignment _vertical = VerticalAlignment::Top;
    ByteColour _fill{255, 255, 255, 255}, _stroke;
    float _strokeWidth = 0, _shadowOpacity = 0, _shadowBlur = 0;
    Vec2 _shadowOffset;
    std::vector<Part> _parts;
};

} // namespace pelio2d
