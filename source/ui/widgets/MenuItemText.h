#pragma once

#include "ui/widgets/Label.h"
#include "ui/widgets/MenuItemSprite.h"

#include <array>

namespace zu {

/// An item whose three images are labels of the same text, each in a colour of its own.
class MenuItemText : public MenuItemSprite {
public:
    using Colour = pelio2d::RgbColour;

    /// The text is a `std::string` or a translation. Null without any font.
    template <class Text>
    static MenuItemText* create(const Text& text, SenderCallback callback, float fontSize, const Colour& colour,
                                const std::string& fontFile)
    {
        const auto label = [&] { return makeLabel(text, fontFile, fontSize, colour); };
        return withLabels({label(), label(), label()}, std::move(callback));
    }
    /// With the text in the middle of a touch area of that size.
    template <class Text>
    static MenuItemText* create(const Text& text, SenderCallback callback, const pelio2d::Size& size, float fontSize,
                                const Colour& colour, const std::string& fontFile)
    {
        MenuItemText* item = create(text, std::move(callback), fontSize, colour, fontFile);
        if (item)
            item->centreIn(size);
        return item;
    }

    void setNormalFontColor(const Colour& colour) { labels[0]->setFillColor(pelio2d::ByteColour(colour)); }
    void setSelectedFontColor(const Colour& colour) { labels[1]->setFillColor(pelio2d::ByteColour(colour)); }
    void setDisabledFontColor(const Colour& colour) { labels[2]->setFillColor(pelio2d::ByteColour(colour)); }
    void setFontColor(const Colour& colour);

    /// These three make the item as large as its text. A translation gives its text only.
    void setText(const std::string& text);
    void setFontSize(float size);
    void setFontName(const std::string& fontFile);

private:
    /// Normal, selected, disabled.
    using Labels = std::array<pelio2d::Ref<Label>, 3>;

    static MenuItemText* withLabels(const Labels& labels, SenderCallback callback);
    void centreIn(const pelio2d::Size& size);
    void changeLabels(const std::function<void(Label&)>& change);

    Labels labels;
};

} // namespace zu
