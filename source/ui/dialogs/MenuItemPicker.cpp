/*
 * Connects a menu item to a picker: a tap opens the picker with the current choice, and the
 * picker's answer comes back through callCloseCallbackContainer. From there the choice goes to the
 * callback, then to setMap, which stores its texts in the user defaults and refreshes the label.
 * The label of a single choice is read back from the defaults, so storing has to come before
 * changeText.
 */
#include "ui/dialogs/MenuItemPicker.h"

#include "platform/engine/scene/Sprite.h"
#include "platform/package/UserDefaults.h"

namespace zu {

using namespace pelio2d;

namespace {

std::string keyOf(int place)
{
    return "set-" + std::to_string(place);
}

} // namespace

MenuItemPicker* MenuItemPicker::create(Node* normal, Node* selected, Node* disabled, std::string defaultText,
                                       std::string font, const RgbColour& textColor, float fontSize,
                                       PickerView::Cells cells, int maxChecked,
                                       PickerView::PickedCallback closeCallback)
{
    auto* item = pooled(new MenuItemPicker);
    if (!item->initWithSprites(normal, selected, disabled, [item](Object* sender) { item->call(sender); }))
        return nullptr;
    item->defaultText = std::move(defaultText);
    item->font = std::move(font);
    item->textColor = textColor;
    item->fontSize = fontSize;
    item->cells = std::move(cells);
    item->maxChecked = maxChecked;
    item->closeCallback = std::move(closeCallback);
    // Comes last because the label is built from the font, size, colour and default text set
    // above.
    item->setText();
    return item;
}

MenuItemPicker* MenuItemPicker::create(Node* normal, Node* selected, std::string defaultText, std::string font,
                                       const RgbColour& textColor, float fontSize, PickerView::Cells cells,
                                       int maxChecked, PickerView::PickedCallback closeCallback)
{
    return create(normal, selected, nullptr, std::move(defaultText), std::move(font), textColor, fontSize,
                  std::move(cells), maxChecked, std::move(closeCallback));
}

void MenuItemPicker::call(Object*)
{
    playClick();
    // The picker is a node of its own and may answer after this item is gone, hence the wrapper
    // around the callback.
    const auto picked = whileAlive(this, [this](const Choice& choice) { callCloseCallbackContainer(choice); });
    // No picker is made when a cell has no text; the tap then has no effect beyond the click
    // sound.
    if (PickerView* picker = PickerView::create(cells, maxChecked, selectedCells, picked))
        picker->show();
}

void MenuItemPicker::callCloseCallbackContainer(const Choice& choice)
{
    if (!closeCallback)
        return;
    // During the callback the label and the user defaults still hold the previous choice, as
    // setMap runs after it.
    closeCallback(choice);
    setMap(choice);
}

void MenuItemPicker::setMap(const Choice& choice)
{
    selectedCells = choice;
    int place = 0;
    // Places number the chosen cells from 0, independent of their index in the list: cells 4 and 7
    // go to "set-0" and "set-1". Only the shown text of a cell is stored, not its identifier.
    for (const auto& [index, cell] : selectedCells)
        UserDefaults::setText(keyOf(place++), cell.empty() ? "" : cell.begin()->first);
    if (!selectedCells.empty())
        UserDefaults::flush();
    changeText();
}

std::string MenuItemPicker::getTextOfLabel(int count) const
{
    // From two cells on only the number is shown. A single cell shows its stored text, and an
    // empty choice or an empty stored text falls back to the default.
    if (count >= 2)
        return "selected items: " + std::to_string(count);
    const std::string stored = selectedCells.empty() ? "" : UserDefaults::getText(keyOf(0), "");
    return stored.empty() ? defaultText : stored;
}

void MenuItemPicker::setText()
{
    // A repeated call replaces the label, so two never lie on top of each other.
    if (label)
        label->removeFromParent();
    // Above the images, also those that `replaceImages` adds later.
    label = place(*this, makeLabel(std::string(), font, fontSize, textColor), middleOf(*this), 1);
    changeText();
}

void MenuItemPicker::changeText()
{
    if (label)
        label->setString(getTextOfLabel(int(selectedCells.size())));
}

void MenuItemPicker::replaceImages(const char* normal, const char* selected, const char* disabled)
{
    const auto sprite = [](const char* name) { return name ? Sprite::createWithFrameName(name) : nullptr; };
    replaceImages(sprite(normal), sprite(selected), sprite(disabled));
}

void MenuItemPicker::replaceImages(Node* normal, Node* selected, Node* disabled)
{
    setNormalImage(normal);
    setSelectedImage(selected);
    setDisabledImage(disabled);
}

} // namespace zu
