/*
 * Stacks one text label per line downwards, since the gap between lines is then free to choose,
 * and provides the splitting that this uses.
 */
#include "ui/widgets/KavoLabelTTF.h"

using namespace pelio2d;

KavoLabelTTF* KavoLabelTTF::create(const std::string& text, const std::string& fontFile, float fontSize,
                                   const Size& dimensions, HorizontalAlignment alignment, const RgbColour& colour,
                                   float lineSpacing)
{
    auto* label = pooled(new KavoLabelTTF);
    return label->init(text, fontFile, fontSize, dimensions, alignment, colour, lineSpacing) ? label : nullptr;
}

bool KavoLabelTTF::init(const std::string& text, const std::string& fontFile, float fontSize, const Size& dimensions,
                        HorizontalAlignment alignment, const RgbColour& colour, float lineSpacing)
{
    float y = 0;
    for (const std::string& line : split(text, "\n")) {
        TextLabel* label = TextLabel::create(line, fontFile, fontSize, {dimensions.width, 0}, alignment);
        if (!label)
            return false;
        // Anchored at its top left corner, a label hangs down from y, however many rows its line
        // wraps into.
        label->setAnchorPoint({0, 1});
        label->setPosition(0, y);
        label->setColor(colour);
        addChild(label);
        // With labels 30 high and a spacing of 5, the tops lie at 0, -35 and -70.
        y -= label->getContentSize().height + lineSpacing;
    }
    return true;
}

std::vector<std::string> split(const std::string& text, const std::string& separators)
{
    std::vector<std::string> pieces;
    for (size_t start = text.find_first_not_of(separators); start != std::string::npos;) {
        // After the last piece the end is npos: substr then takes the rest, and the next search
        // finds nothing, which ends the loop. "a\n\nb" gives "a" and "b".
        const size_t end = text.find_first_of(separators, start);
        pieces.push_back(text.substr(start, end - start));
        start = text.find_first_not_of(separators, end);
    }
    return pieces;
}
