/*
 * Creates text labels whose font size, scale and drawing offset can come from a translation, and
 * rows of single letters with adjustable spacing. A translated text is first set like a plain one,
 * and its layout is applied afterwards. The offset is kept aside and takes effect only when the
 * label is visited.
 */
#include "ui/widgets/Label.h"

#include "core/Utilities.h"

#include <algorithm>

namespace zu {

using namespace pelio2d;

Label* Label::create(const std::string& text, const std::string& fontFile, float size, const Size& box,
                     Horizontal horizontal, Vertical vertical)
{
    auto* label = pooled(new Label);
    return label->initWithString(text, fontFile, size, box, horizontal, vertical) ? label : nullptr;
}

Label* Label::create(const Translator::Result& text, const std::string& fontFile, float size, const Size& box,
                     Horizontal horizontal, Vertical vertical)
{
    Label* label = create(text.getText(), fontFile, size, box, horizontal, vertical);
    if (label)
        label->applyLayout(text.getMeta());
    return label;
}

void Label::setString(const Translator::Result& text)
{
    setString(text.getText());
    applyLayout(text.getMeta());
}

void Label::applyLayout(const Translator::MetaData& own)
{
    // The text's own data comes second, so it overrides the general one. A negative size or scale
    // means not set and leaves the current value.
    for (const Translator::MetaData* layout : {tr.getAllMeta(), &own}) {
        if (layout && layout->fontSize >= 0)
            setFontSize(layout->fontSize);
        if (layout && layout->scale >= 0)
            setScale(layout->scale);
    }
    // The offset comes from this text alone and is replaced each time, so that of an earlier
    // translation does not linger.
    offset = {own.offsetX, own.offsetY};
}

bool Label::resizeForLength(size_t longest, float fontSize)
{
    // A later, shorter text does not bring the former font size back.
    if (getString().size() <= longest)
        return false;
    setFontSize(fontSize);
    return true;
}

void Label::visit(Renderer& renderer, const Mat4& parentTransform, uint32_t parentFlags)
{
    // Multiplied in on the parent's side, the offset is not affected by the label's own scale.
    TextLabel::visit(renderer, parentTransform * Mat4::translation(offset.x, offset.y), parentFlags);
}

SingleLetterLabel* SingleLetterLabel::create(const std::string& text, const std::string& fontFile, int size,
                                             float spacing)
{
    // The bowl of a P leaves room for the next letter below it.
    constexpr float advanceOfP = 0.64f;
    auto* node = pooled(new SingleLetterLabel);
    // Decoded first, so that substr cuts out whole letters and not single bytes of a longer UTF-8
    // sequence.
    const std::wstring letters = decode(text, Decoding::Lenient);
    Size extent;
    for (size_t index = 0; index < letters.size(); ++index) {
        Label* letter = Label::create(encode(letters.substr(index, 1)), fontFile, float(size));
        if (!letter)
            return nullptr;
        letter->setAnchorPoint({0, 0});
        letter->setPosition(extent.width, 0);
        node->addChild(letter);
        // The last letter counts in full, so the extent reaches its right edge. For "PA" with
        // letters 50 wide, the P advances 32 whatever the spacing, and the width is 32 + 50 = 82.
        const float advance = index + 1 == letters.size() ? 1 : letters[index] == L'P' ? advanceOfP : spacing;
        extent.width += letter->getContentSize().width * advance;
        extent.height = std::max(extent.height, letter->getContentSize().height);
    }
    node->setContentSize(extent);
    return node;
}

void SingleLetterLabel::setColor(const RgbColour& colour)
{
    for (const auto& letter : getChildren())
        letter->setColor(colour);
}

} // namespace zu
