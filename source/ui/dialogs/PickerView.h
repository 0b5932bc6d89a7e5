#pragma once

#include "ui/dialogs/Abstract_Dialog.h"
#include "ui/widgets/MenuItemSprite.h"
#include "ui/widgets/ScrollView.h"

#include <map>

namespace zu {

/// A modal list in which one cell is ticked, or several up to a limit.
///
/// A drag outside the list closes it and delivers the choice. The back key and `dismiss` close it without that.
class PickerView : public Abstract_Dialog, public ScrollIndicator {
public:
    /// The key of its first entry is the cell's text, the value an identifier.
    using Cell = std::map<std::string, std::string>;
    using Cells = std::vector<Cell>;
    /// The ticked cells by their index.
    using Choice = std::map<int, Cell>;
    using PickedCallback = std::function<void(Choice)>;

    static constexpr int pickerTag = 748393;

    /// With a limit of 1 the tick moves from cell to cell. Null when a cell is empty.
    static PickerView* create(Cells cells, int maxChecked, Choice choice, PickedCallback picked);

    void show() { open(); }
    /// Outside the stack of dialogs. Nothing when the parent shows a picker already.
    void show(pelio2d::Node* parent);
    virtual void dismiss() { close(); }
    /// Delivers the choice and closes.
    void onClose(pelio2d::Object* sender);
    /// Delivers the choice, at most once.
    void callbackFunc(pelio2d::Object* sender);

    /// The action of every cell.
    void setTick(pelio2d::Object* sender);
    /// At the limit of a multiple choice, no further cell can be pressed.
    void disableOrEnableCells();

    /// A list that fits has no indicator, and these do nothing.
    void fadeInSliderCube() override { setIsVisibleSliderCube(true); }
    void fadeOutSliderCube() { setIsVisibleSliderCube(false); }
    void setIsVisibleSliderCube(bool visible);
    void repositionSlider(float y) override;

    /// A picker needs none of these four.
    void setContentSizeOfSliderCube(float) {}
    virtual void onCloseCallbacks() {}
    virtual void callbacksWithFalse() {}
    virtual void setTouchPriorities(int) {}

    bool onTouchBegan(pelio2d::Touch& touch, pelio2d::Event& event) override;
    void onTouchMoved(pelio2d::Touch& touch, pelio2d::Event& event) override;
    void onTouchCancelled(pelio2d::Touch&, pelio2d::Event&) override { touchStartedInside = false; }

private:
    using Items = std::vector<pelio2d::Ref<MenuItemSprite>>;

    PickerView(Cells cells, int maxChecked, Choice choice, PickedCallback picked);
    void build();
    MenuItemSprite* makeCell(int index);
    void addScrollView(pelio2d::Node* list, MMenu* menu);
    void tick(MenuItemSprite& cell);
    void untick(MenuItemSprite& cell);
    void showTick(MenuItemSprite& cell, bool ticked);
    bool isInBox(const pelio2d::Touch& touch) const;

    const Cells cells;
    const int maxChecked;
    Choice mapOfCheck;
    int lastChecked;
    PickedCallback pickedCallback;
    Items listOfTickedCells, listOfUntickedCells;
    pelio2d::Ref<pelio2d::Layer> background, sliderCube;
    bool touchStartedInside = false;
};

} // namespace zu
