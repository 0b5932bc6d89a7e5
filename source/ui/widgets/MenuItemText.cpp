/*
 * Keeps three labels in step as the images of one menu item. `withLabels` hands them to the base
 * class and also stores them, so that later changes of text, font or colour reach them directly.
 */
#include "ui/widgets/MenuItemText.h"

namespace zu {

using namespace pelio2d;

MenuItemText* MenuItemText::withLabels(const Labels& labels, SenderCallback callback)
{
    // Testing the first label is enough: all three are made from the same text and font.
    MenuItemText* item = labels[0] ? make<MenuItemText>(labels[0], labels[1], labels[2], std::move(callback)) : nullptr;
    if (item)
        item->labels = labels;
    return item;
}

void MenuItemText::centreIn(const Size& size)
{
    // The size comes first because `middleOf` reads it: 200 by 80 puts the labels at (100, 40).
    setContentSize(size);
    for (const auto& label : labels) {
        label->setAnchorPoint({0.5f, 0.5f});
        label->setPosition(middleOf(*this));
    }
}

void MenuItemText::setFontColor(const Colour& colour)
{
    for (const auto& label : labels)
        label->setFillColor(ByteColour(colour));
}

void MenuItemText::changeLabels(const std::function<void(Label&)>& change)
{
    for (const auto& label : labels)
        change(*label);
    // Any label would do for measuring, as all three share text, font and size.
    setContentSize(labels.back()->getContentSize());
}

void MenuItemText::setText(const std::string& text)
{
    changeLabels([&](Label& label) { label.setString(text); });
}

void MenuItemText::setFontSize(float size)
{
    changeLabels([&](Label& label) { label.setFontSize(size); });
}

void MenuItemText::setFontName(const std::string& fontFile)
{
    changeLabels([&](Label& label) { label.setFont(fontFile); });
}

} // namespace zu
