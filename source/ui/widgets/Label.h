#pragma once

#include "core/Translator.h"
#include "platform/engine/text/TextLabel.h"

namespace zu {

/// A label that applies the layout that a translation carries: font size, scale and offset.
///
/// So a translator can shrink or nudge a text without a change of code, for a whole language and then for one text. The
/// offset moves only what is drawn, not the bounding box.
class Label : public pelio2d::TextLabel {
public:
    using Horizontal = pelio2d::HorizontalAlignment;
    using Vertical = pelio2d::VerticalAlignment;

    /// Null without a usable font.
    static Label* create(const std::string& text, const std::string& fontFile, float size,
                         const pelio2d::Size& box = {}, Horizontal horizontal = Horizontal::Centre,
                         Vertical vertical = Vertical::Top);
    static Label* create(const Translator::Result& text, const std::string& fontFile, float size,
                         const pelio2d::Size& box = {}, Horizontal horizontal = Horizontal::Centre,
                         Vertical vertical = Vertical::Top);

    using TextLabel::setString;
    /// Size and scale stay as they are where the translation sets neither.
    void setString(const Translator::Result& text);
    /// Takes the font size when the text has more bytes than that, and says whether it did.
    bool resizeForLength(size_t longest, float fontSize);

    void visit(pelio2d::Renderer& renderer, const pelio2d::Mat4& parentTransform, uint32_t parentFlags) override;

private:
    void applyLayout(const Translator::MetaData& own);

    pelio2d::Vec2 offset;
};

/// A centred label for a `std::string` or a translation. Where the font file is missing, the system's font stands in,
/// so that a dialog of a damaged package can still be read and closed.
template <class Text>
Label* makeLabel(const Text& text, const std::string& fontFile, float size, const pelio2d::RgbColour& colour,
                 float width = 0)
{
    Label* label = Label::create(text, fontFile, size, {width, 0});
    if (label || (label = Label::create(text, "", size, {width, 0})))
        label->setFillColor(pelio2d::ByteColour(colour));
    return label;
}

/// Lays a text out letter by letter, each advancing by its width times the spacing.
///
/// Offered to other books; the sample book doesn't use it.
class SingleLetterLabel : public pelio2d::Node {
public:
    static SingleLetterLabel* create(const std::string& text, const std::string& fontFile, int size, float spacing);
    /// Of the letters.
    void setColor(const pelio2d::RgbColour& colour) override;
};

} // namespace zu
