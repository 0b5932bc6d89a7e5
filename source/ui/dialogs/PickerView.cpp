/*
 * Shows a scrolling list of cells in a box, lets the user tick some of them and hands over the
 * ticked ones when it closes. build creates the cells and puts them into a scroll view, with a
 * slider only if the list is taller than the box. Each tap goes through setTick to tick or untick,
 * which keep mapOfCheck, the two lists of cells and the visible marks in step. onClose passes
 * mapOfCheck to the callback and then dismisses the picker. Cells, marks and texts find each other
 * by tag: the cell carries its index, and its children carry that index plus an offset.
 */
#include "ui/dialogs/PickerView.h"

#include "core/Utilities.h"
#include "platform/engine/base/Director.h"
#include "platform/engine/scene/GradientLayer.h"
#include "platform/package/Log.h"
#include "ui/widgets/Label.h"

#include <algorithm>

namespace zu {

using namespace pelio2d;

namespace {

// Five cells take 475 units and fit the box; a sixth makes the list 570 high, so it scrolls.
constexpr Size boxSize{600, 480}, cellSize{600, 95};
/// Added to the index of a cell.
constexpr int tickTag = 1000, textTag = 2000;
constexpr RgbColour paper{254, 254, 254}, plainText{71, 71, 71}, tickedText{62, 206, 52};

// A gradient from a colour to itself gives a plain area.
Layer* panel(const ByteColour& colour, const Size& size)
{
    Layer* layer = GradientLayer::create(colour, colour);
    layer->setContentSize(size);
    return layer;
}

template <class Items>
void moveBetween(Items& from, Items& to, const typename Items::value_type item)
{
    // The item is taken by value, so the cell stays referenced between leaving one list and
    // entering the other.
    from.erase(std::remove(from.begin(), from.end(), item.get()), from.end());
    to.push_back(item);
}

} // namespace

PickerView* PickerView::create(Cells cells, int maxChecked, Choice choice, PickedCallback picked)
{
    // makeCell reads the first entry of each cell without a check, so an empty cell is refused
    // here for the whole picker.
    if (std::any_of(cells.begin(), cells.end(), [](const Cell& cell) { return cell.empty(); })) {
        logError("A cell of the picker has no text");
        return nullptr;
    }
    auto* picker = pooled(new PickerView(std::move(cells), maxChecked, std::move(choice), std::move(picked)));
    if (!picker->init())
        return nullptr;
    // show looks for this tag to find out whether the parent already has a picker.
    picker->setTag(pickerTag);
    picker->build();
    return picker;
}

// lastChecked reads the member mapOfCheck, as the parameter has been moved from by then. This
// needs mapOfCheck to be declared before lastChecked. Without a choice it is -1.
PickerView::PickerView(Cells cells, int maxChecked, Choice choice, PickedCallback picked)
    : cells(std::move(cells)), maxChecked(maxChecked), mapOfCheck(std::move(choice)),
      lastChecked(mapOfCheck.empty() ? -1 : mapOfCheck.begin()->first), pickedCallback(std::move(picked))
{
}

void PickerView::build()
{
    logLine("mapOfCheck %i", int(mapOfCheck.size()));
    const float listHeight = float(cells.size()) * cellSize.height;
    background = panel(ByteColour(paper, 0), boxSize);
    background->setOpacity(0);
    place(*this, background.get(), pelio2d::Director::shared().visibleArea().centre() - middleOf(*background));
    if (listHeight > boxSize.height) {
        // The slider takes the share of the box that the box takes of the list: ten cells are 950
        // high, so it is 480 / (950 / 480), about 242 units.
        const Size size(6, boxSize.height / (listHeight / boxSize.height));
        sliderCube = place(*background, panel({146, 146, 146, 200}, size), {boxSize.width - size.width - 3, 0}, 999);
        fadeOutSliderCube();
    }

    Layer* list = Layer::create();
    list->setContentSize({boxSize.width, listHeight});
    MMenu* menu = place(*list, MMenu::create(), {}, 99);
    menu->setSoundEnabled(true);
    menu->setSwallowsTouches(false);
    // Index 0 is at the top, since y grows upwards: with ten cells its middle lies at 950 - 47.5 =
    // 902.5.
    for (int index = 0; index < int(cells.size()); ++index)
        place(*menu, makeCell(index), {0, listHeight - cellSize.height * (float(index) + 0.5f)});
    // The choice passed in may already use up the limit. This needs both lists filled, so it
    // follows the loop.
    disableOrEnableCells();
    addScrollView(list, menu);
}

MenuItemSprite* PickerView::makeCell(int index)
{
    // The key of the entry is the text to show, and its value is the identifier.
    const auto& [text, identifier] = *cells[index].begin();
    logLine("textLabel: %s key: %s", text.c_str(), identifier.c_str());
    const auto look = [](const RgbColour& colour) { return panel(ByteColour(colour), cellSize); };
    auto* cell = MenuItemSprite::create(look(index % 2 ? RgbColour(246, 246, 246) : paper), look({174, 204, 204}),
                                        look({215, 215, 215}), [this](Object* sender) { setTick(sender); });
    cell->setTag(index);
    cell->setAnchorPoint({0, 0.5f});

    const bool isTicked = mapOfCheck.count(index);
    (isTicked ? listOfTickedCells : listOfUntickedCells).emplace_back(cell);
    const std::string font = getFont(fonts::displayRegular);
    if (Label* label = place(*cell, makeLabel(text, font, 45, colours::white), middleOf(*cell), 1)) {
        // setTick and showTick find the text and the mark by these tags, so the two offsets must
        // stay further apart than the number of cells.
        label->setTag(textTag + index);
        label->setColor(plainText);
    }
    if (Label* mark =
            place(*cell, makeLabel(std::string("•"), font, 80, tickedText), {50, cellSize.height / 2.4f}, 1)) {
        mark->setTag(tickTag + index);
        mark->setVisible(isTicked);
    }
    return cell;
}

void PickerView::addScrollView(Node* list, MMenu* menu)
{
    ScrollView* view = place(*background, ScrollView::create(boxSize, menu, background, list), {}, 1);
    view->setDirection(ScrollDirection::Vertical);
    // Moves half a cell height per index: cell 4 gives 4 * 95 / 2 = 190 units from the minimum
    // offset. The -1 of an empty choice counts as 0.
    const int towardsChoice = std::max(lastChecked, 0) * int(cellSize.height) / 2;
    view->setContentOffset({0, view->minOffset().y + float(towardsChoice)});
    if (sliderCube)
        view->deaccelerateScrolling(1);
    else
        view->relocateContainer(false);
    menu->setViewRect(view->getViewRect());
}

void PickerView::show(Node* parent)
{
    // A parent holds one picker at a time; while one is there, this one is not added.
    if (!dynamic_cast<PickerView*>(parent->getChildByTag(pickerTag)))
        parent->addChild(this, 9999, pickerTag);
}

void PickerView::onClose(Object* sender)
{
    // The callback and dismiss may both release the picker, so it is held until the end.
    const Ref<PickerView> alive(this);
    callbackFunc(sender);
    dismiss();
}

void PickerView::callbackFunc(Object*)
{
    // Emptying the field first lets the callback run once, even if closing is triggered again from
    // inside it.
    if (const PickedCallback picked = std::exchange(pickedCallback, nullptr))
        picked(mapOfCheck);
}

void PickerView::setTick(Object* sender)
{
    auto* cell = dynamic_cast<MenuItemSprite*>(sender);
    // A cell whose mark could not be made for want of a font does not react to taps.
    if (!cell || !cell->getChildByTag(tickTag + cell->getTag()))
        return;
    // At a limit of 3 with three cells ticked, a tap can only untick. With a limit of 1 this stays
    // false, so a tap on another cell replaces the ticked one.
    const bool atLimit = maxChecked > 1 && int(mapOfCheck.size()) >= maxChecked;
    const bool ticks = !atLimit && !mapOfCheck.count(cell->getTag());
    if (ticks)
        tick(*cell);
    else
        untick(*cell);
    logLine("%s", atLimit ? "all allowed cells ticked" : ticks ? "true" : "false");
    logLine("tick: %i", cell->getTag());
    if (maxChecked > 1)
        disableOrEnableCells();
    logLine("%i-listOfTickedCells:%i, listOfUntickedCells:%i", atLimit ? 2 : 1, int(listOfTickedCells.size()),
            int(listOfUntickedCells.size()));
}

void PickerView::tick(MenuItemSprite& cell)
{
    if (maxChecked == 1) {
        // Works on a copy, because untick takes cells out of listOfTickedCells during the loop.
        for (const auto& earlier : Items(listOfTickedCells))
            untick(*earlier);
        // Also drops entries of the initial choice whose index has no cell in the list; the loop
        // above cannot reach those.
        mapOfCheck.clear();
    }
    moveBetween(listOfUntickedCells, listOfTickedCells, &cell);
    showTick(cell, true);
    lastChecked = cell.getTag();
    mapOfCheck[lastChecked] = cells[lastChecked];
}

void PickerView::untick(MenuItemSprite& cell)
{
    // Only a cell that was in the map changes lists, so unticking an unticked cell adds no second
    // entry.
    if (mapOfCheck.erase(cell.getTag()))
        moveBetween(listOfTickedCells, listOfUntickedCells, &cell);
    showTick(cell, false);
}

void PickerView::showTick(MenuItemSprite& cell, bool ticked)
{
    if (Node* mark = cell.getChildByTag(tickTag + cell.getTag()))
        mark->setVisible(ticked);
    if (Node* text = cell.getChildByTag(textTag + cell.getTag()))
        text->setColor(ticked ? tickedText : plainText);
}

void PickerView::disableOrEnableCells()
{
    // At the limit the unticked cells are disabled until one is unticked. With a limit of 1 they
    // stay enabled, so that a tap can replace the choice.
    const bool atLimit = int(mapOfCheck.size()) == maxChecked && maxChecked != 1;
    for (const auto& cell : listOfUntickedCells)
        cell->setEnabled(!atLimit);
    for (const auto& cell : listOfTickedCells)
        cell->setEnabled(true);
}

void PickerView::setIsVisibleSliderCube(bool visible)
{
    if (sliderCube)
        sliderCube->setVisible(visible);
}

void PickerView::repositionSlider(float y)
{
    if (sliderCube)
        sliderCube->setPositionY(y);
}

bool PickerView::isInBox(const Touch& touch) const
{
    // The bounding box is in the coordinates of the picker, the parent of the background, so the
    // touch is converted to those first.
    return background->getBoundingBox().containsPoint(toNode(touch.location()));
}

bool PickerView::onTouchBegan(Touch& touch, Event&)
{
    if (isInBox(touch))
        touchStartedInside = true;
    // Claims touches outside the box too, as onTouchMoved needs them to close the picker.
    return true;
}

void PickerView::onTouchMoved(Touch& touch, Event&)
{
    // A set flag is cleared by the first move, which never closes. With the flag clear, a move
    // outside the box closes the picker and reports the current choice.
    if (!std::exchange(touchStartedInside, false) && !isInBox(touch))
        onClose(this);
}

} // namespace zu
