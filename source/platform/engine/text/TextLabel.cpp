/*
 * Turns a string into coloured quads over atlas pages and hands them to the renderer. Setters that
 * can move or reshape glyphs run the whole layout again, while a new fill colour, tint or opacity
 * only recolours the quads that exist. The layout works in pixels with y up and converts to design
 * units for the content size and the corners. Drawing compares the view's scale with that of the
 * last layout and repeats the layout when they differ.
 */
#include "platform/engine/text/TextLabel.h"

#include "platform/engine/base/Director.h"
#include "platform/engine/base/View.h"
#include "platform/engine/render/ProgramState.h"
#include "platform/engine/render/Renderer.h"
#include "platform/engine/text/GlyphAtlas.h"
#include "platform/engine/text/TextLines.h"

#include <algorithm>
#include <cmath>

namespace pelio2d {

// Its reference to the page keeps the atlas from dropping the texture while the label shows it.
struct TextLabel::Part {
    Layer layer;
    Ref<Texture> page;
    std::vector<Quad> quads;
    QuadCommand command;
};

namespace {

float pixelsPerUnit()
{
    const View* view = Director::shared().view();
    return view ? view->scaleY() : 1;
}

/// How much of the free room lies before the text.
template <class Alignment>
float share(Alignment alignment)
{
    // Relies on the order of both enums: the first value gives 0, the centre 0.5 and the last 1.
    return int(alignment) / 2.f;
}

} // namespace

// Constructor and destructor stand here because the vector of parts needs the full type, which the
// header only declares.
TextLabel::TextLabel() = default;
TextLabel::~TextLabel() = default;

TextLabel* TextLabel::create(const std::string& text, const std::string& fontFile, float size, const Size& box,
                             HorizontalAlignment horizontal, VerticalAlignment vertical)
{
    auto* label = pooled(new TextLabel);
    return label->initWithString(text, fontFile, size, box, horizontal, vertical) ? label : nullptr;
}

bool TextLabel::initWithString(const std::string& text, const std::string& fontFile, float size, const Size& box,
                               HorizontalAlignment horizontal, VerticalAlignment vertical)
{
    Font* font = Font::load(fontFile);
    if (!font || !Node::init())
        return false;
    setAnchorPoint({0.5f, 0.5f});
    setProgramState(ProgramState::standard(ShaderProgram::Standard::Quad));
    _text = text;
    _font = font;
    _size = size;
    _box = box;
    _horizontal = horizontal;
    _vertical = vertical;
    // Comes last, since it reads all the fields set above.
    layOut();
    return true;
}

void TextLabel::setString(const std::string& text)
{
    if (text == _text)
        return;
    _text = text;
    layOut();
}

const std::string& TextLabel::getString() const
{
    return _text;
}

bool TextLabel::setFont(const std::string& fontFile)
{
    Font* font = Font::load(fontFile);
    if (!font)
        return false;
    _font = font;
    layOut();
    return true;
}

void TextLabel::setFontSize(float size)
{
    _size = size;
    layOut();
}

void TextLabel::setBox(const Size& box)
{
    _box = box;
    layOut();
}

void TextLabel::setAlignment(HorizontalAlignment horizontal, VerticalAlignment vertical)
{
    _horizontal = horizontal;
    _vertical = vertical;
    layOut();
}

void TextLabel::setFillColor(const ByteColour& colour)
{
    // No glyph changes its shape or place, so the layout can stay.
    _fill = colour;
    colourQuads();
}

void TextLabel::setLineHeight(float factor)
{
    _lineHeight = factor;
    layOut();
}

void TextLabel::setStroke(const ByteColour& colour, float width)
{
    _stroke = colour;
    _strokeWidth = width;
    layOut();
}

void TextLabel::setShadow(const Vec2& offset, float opacity, float blur)
{
    _shadowOffset = offset;
    _shadowOpacity = opacity;
    _shadowBlur = blur;
    layOut();
}

void TextLabel::layOut()
{
    // Gives up this label's hold on its pages, so the atlas may reuse their room during this very
    // layout.
    _parts.clear();
    if (!_font)
        return;

    _pixelScale = pixelsPerUnit();
    // Labels with the same file share one font, so another label may have left its own size there.
    // The size must hold until the last quad is added, because the atlas draws at whatever size
    // the face has.
    _font->setSize(_size * _pixelScale);
    std::vector<TextLine> lines;
    if (!_text.empty())
        lines = layOutText(*_font, _text, _box.width * _pixelScale);
    Size text;
    // Some fonts ask for twice their size, which would blow up every button that is built around a label.
    float room = std::min(_font->height(), _font->size() * 1.25f);
    // One line with marks widens the distance of all lines. At size 20, a font height of 40 is cut
    // to 25, and marks raise that to 29.
    for (const TextLine& line : lines) {
        text.width = std::max(text.width, line.width);
        // Fonts that are made for plain letters would run the vowels of one line into the next.
        if (line.hasMarks)
            room = std::max(room, _font->size() * 1.45f);
    }
    float lineHeight = room * _lineHeight;
    text.height = lineHeight * lines.size();

    // A text larger than its box makes the free room negative, so centred text sticks out equally
    // on both sides.
    Size whole(_box.width > 0 ? _box.width * _pixelScale : text.width,
               _box.height > 0 ? _box.height * _pixelScale : text.height);
    setContentSize(whole / _pixelScale);

    // What a line has more than its letters need lies half above them.
    float baseline = whole.height - (whole.height - text.height) * share(_vertical) -
                     (lineHeight - _font->height()) / 2 - _font->ascender();
    // With a height of 100, two lines of 20 in the vertical centre, a font height of 16 and an
    // ascender of 12, the first baseline is at 100 - 30 - 2 - 12 = 56 and the second at 36.
    for (const TextLine& line : lines) {
        Vec2 start((whole.width - line.width) * share(_horizontal), baseline);
        for (const PlacedGlyph& glyph : line.glyphs) {
            float stroke = _strokeWidth * _pixelScale;
            // The shadow takes the stroke's radius too, so it matches the outlined letter and not
            // the bare one.
            if (_shadowOpacity > 0)
                addQuad(Layer::Shadow, start + _shadowOffset * _pixelScale, stroke, _shadowBlur * _pixelScale, glyph);
            if (stroke > 0)
                addQuad(Layer::Stroke, start, stroke, 0, glyph);
            addQuad(Layer::Fill, start, 0, 0, glyph);
        }
        baseline -= lineHeight;
    }
    // All shadows lie below all strokes, and these below all letters.
    std::stable_sort(_parts.begin(), _parts.end(), [](const Part& a, const Part& b) { return a.layer < b.layer; });
    // New quads carry no colour yet, so this has to follow every layout.
    colourQuads();
}

void TextLabel::addQuad(Layer layer, const Vec2& start, float stroke, float blur, const PlacedGlyph& placed)
{
    // Letters stand on whole pixels, or they would lose their edges. Small ones are drawn for quarters between them as
    // well, or their distances would look uneven, and joined ones, or gaps would show.
    constexpr float smallText = 40;
    Vec2 pen = start + placed.position;
    // With four steps, a pen at 10.3 goes to 10.25, which is column 10 and quarter 1; with one
    // step it goes to 10 and quarter 0. Rounding down keeps the quarter between 0 and 3 left of
    // zero as well: -0.25 is column -1 and quarter 3.
    float steps = placed.joins || _font->size() < smallText ? 4 : 1, x = std::round(pen.x * steps) / steps,
          column = std::floor(x);
    GlyphAtlas::Glyph glyph =
        GlyphAtlas::shared().glyph(placed.face, placed.index, {stroke, blur, int((x - column) * 4)});
    // A blank needs no quad; its width is already in the positions of the glyphs after it.
    if (!glyph.page)
        return;
    auto part = std::find_if(_parts.begin(), _parts.end(),
                             [&](const Part& known) { return known.layer == layer && known.page == glyph.page; });
    // The new part takes a reference to the page before the next glyph is asked for, which could
    // otherwise make the atlas drop it.
    if (part == _parts.end())
        part = _parts.insert(part, Part{layer, glyph.page, {}, {}});

    float left = column + glyph.offset.x, top = std::round(pen.y) + glyph.offset.y;
    float right = left + glyph.place.size.width, bottom = top - glyph.place.size.height;
    const Size& page = glyph.page->contentSize();
    auto corner = [&](float x, float y, float u, float v) {
        return Vertex{{x / _pixelScale, y / _pixelScale, 0}, {}, {u / page.width, v / page.height}};
    };
    const Rect& place = glyph.place;
    part->quads.push_back({corner(left, top, place.getMinX(), place.getMinY()),
                           corner(left, bottom, place.getMinX(), place.getMaxY()),
                           corner(right, top, place.getMaxX(), place.getMinY()),
                           corner(right, bottom, place.getMaxX(), place.getMaxY())});
}

ByteColour TextLabel::colourOf(Layer layer) const
{
    ByteColour colour = layer == Layer::Fill     ? _fill
                        : layer == Layer::Stroke ? _stroke
                                                 : ByteColour(0, 0, 0, std::clamp(_shadowOpacity, 0.f, 1.f) * 255);
    // Only the letters take the node's tint, while its opacity fades all three layers. A red of
    // 200 under a tint of 128 becomes 100.
    if (layer == Layer::Fill) {
        const RgbColour& tint = displayedColor();
        colour = {uint8_t(colour.r * tint.r / 255), uint8_t(colour.g * tint.g / 255), uint8_t(colour.b * tint.b / 255),
                  colour.a};
    }
    colour.a = colour.a * displayedOpacity() / 255;
    // Must come after the alpha is final, since the colours are multiplied by it.
    return premultiplied(colour);
}

void TextLabel::colourQuads()
{
    for (Part& part : _parts) {
        ByteColour colour = colourOf(part.layer);
        for (Quad& quad : part.quads)
            for (Vertex* corner : {&quad.topLeft, &quad.bottomLeft, &quad.topRight, &quad.bottomRight})
                corner->colour = colour;
    }
}

void TextLabel::updateDisplayedOpacity(uint8_t parentOpacity)
{
    // The node's own values must be renewed first, because the colours are computed from them.
    Node::updateDisplayedOpacity(parentOpacity);
    colourQuads();
}

void TextLabel::updateDisplayedColor(const RgbColour& parentColour)
{
    Node::updateDisplayedColor(parentColour);
    colourQuads();
}

void TextLabel::draw(Renderer& renderer, const Mat4& transform, uint32_t flags)
{
    // Must happen before anything is handed over: a layout replaces the parts, and the renderer is
    // given addresses inside them.
    if (_pixelScale != pixelsPerUnit())
        layOut();
    for (Part& part : _parts) {
        part.command.init(getGlobalZ(), part.page->glName(), programState(), BlendFactors::premultiplied,
                          part.quads.data(), part.quads.size(), transform, flags);
        renderer.add(&part.command);
    }
}

} // namespace pelio2d
