#pragma once

#include "ui/dialogs/PickerView.h"
#include "ui/widgets/Label.h"

namespace zu {

/// A menu item that shows a choice and opens a `PickerView` to change it.
///
/// The chosen texts are stored in the user defaults as "set-0", "set-1" and so on. Mind that the application reads
/// "set-0" as its language at the next start.
class MenuItemPicker : public pelio2d::SpriteMenuItem {
public:
    using Node = pelio2d::Node;
    using Choice = PickerView::Choice;

    /// Without a callback the choice is dropped.
    static MenuItemPicker* create(Node* normal, Node* selected, Node* disabled, std::string defaultText,
                                  std::string font, const pelio2d::RgbColour& textColor, float fontSize,
                                  PickerView::Cells cells, int maxChecked, PickerView::PickedCallback closeCallback);
    static MenuItemPicker* create(Node* normal, Node* selected, std::string defaultText, std::string font,
                                  const pelio2d::RgbColour& textColor, float fontSize, PickerView::Cells cells,
                                  int maxChecked, PickerView::PickedCallback closeCallback);

    /// Opens the picker.
    virtual void call(pelio2d::Object* sender);
    void callCloseCallbackContainer(const Choice& choice);
    /// Stores the choice and shows it. Keys of an earlier, longer choice stay.
    void setMap(const Choice& choice);

    /// Makes the label.
    void setText();
    void changeText();
    /// For so many chosen cells.
    std::string getTextOfLabel(int count) const;

    /// By the names of sprite frames. Null removes an image.
    void replaceImages(const char* normal, const char* selected, const char* disabled);
    void replaceImages(Node* normal, Node* selected, Node* disabled);

private:
    PickerView::PickedCallback closeCallback;
    PickerView::Cells cells;
    int maxChecked = 1;
    std::string font, defaultText;
    pelio2d::RgbColour textColor;
    float fontSize = 0;
    Choice selectedCells;
    pelio2d::Ref<Label> label;
};

} // namespace zu
