/*
 * Moves a focus over rows of targets with the arrow keys and presses what lies under it. The first
 * arrow key builds the focus and the target lists for whatever is open, page or content view;
 * later keys change focusRow and focusIndex and then place the node accordingly. The lists are
 * copies that live as long as the focus, and contentView decides which of them are read, so the
 * controller has to end whenever the view opens or closes.
 */
#include "screens/book/MainScene.h"

#include "core/KeyController.h"
#include "platform/engine/actions/Actions.h"
#include "platform/engine/input/KeyCode.h"
#include "platform/package/Log.h"
#include "screens/book/Focus.h"

#include <algorithm>
#include <map>

using namespace pelio2d;

namespace {

// The rows of a page, from the bottom up, and those of the content view.
constexpr int arrowRow = 0, pointRow = 1, cornerRow = 2;
// On the screen the strip lies between the modes and the top row. Up therefore counts down here:
// from 0 to 2, then to 1.
constexpr int modeRow = 0, topRow = 1, stripRow = 2;
constexpr int rows = 3;

// Adding count once more handles negative indices: -1 of 3 gives -1, then 2. An empty row gives 0,
// which the range checks of the callers then refuse.
int wrapped(int index, int count)
{
    return count > 0 ? (index % count + count) % count : 0;
}

bool isZero(const Vec2& point)
{
    return point.x == 0 && point.y == 0;
}

} // namespace

bool MainScene::keyPressed(int code)
{
    static const std::map<int, Command> commands{{KeyCode::Left, FocusLeft},
                                                 {KeyCode::Right, FocusRight},
                                                 {KeyCode::Up, FocusUp},
                                                 {KeyCode::Down, FocusDown},
                                                 {KeyCode::Centre, Press}};
    const auto command = commands.find(code);
    const RML* document = contentView ? contentView : currentPage;
    if (command == commands.end() || !document || !document->getTouchesEnabled())
        return false;
    // The first arrow key only shows the focus and does not move it. Press without a focus does
    // nothing, yet counts as handled.
    if (focusNode)
        pageSceneKeyPressed(command->second);
    else if (command->second != Press)
        startController();
    return true;
}

bool MainScene::backPressed()
{
    if (!keyboardEnabled)
        return true;
    endController();
    // Holds its own reference, since the script that gets the event may replace the page or close
    // the view.
    if (const Ref<RML> document = contentView ? contentView : currentPage)
        document->sendEvent("backkey");
    return true;
}

void MainScene::sendAnimsPos(int x, int y, int oneShot)
{
    animPositions.push_back({x, y, oneShot == 1});
    // A running focus reads its own copy, which has to learn of the new point.
    if (focusNode)
        pageAnimPositions = animPositions;
}

void MainScene::removeAnimPos(int x, int y)
{
    const auto isThere = [&](const ControllerAnimPos& point) { return point.x == x && point.y == y; };
    // Removes every point at this place, but not from the copy of a running focus.
    // simulatePressButtonPage ends the controller first, which clears that copy.
    animPositions.erase(std::remove_if(animPositions.begin(), animPositions.end(), isThere), animPositions.end());
}

void MainScene::printAnims() const
{
    logLine("----");
    for (const ControllerAnimPos& point : animPositions)
        logLine("print: %d, %d", point.x, point.y);
    logLine("----");
}

void MainScene::startController()
{
    if (focusNode)
        endController();
    const Rect area = visibleArea();
    focusNode = zu::place(*this, zu::KeyController::createFocus(), area.centre(), focusZ);
    if (!focusNode)
        return;
    focusNode->setName("focus");
    focusIndex = 0;

    if (contentView) {
        constexpr float inset = 75;
        // Remembered so that a press on cancel can tell whether the mode was changed in the
        // meantime.
        controllerStartMode = playingMode;
        logLine("---pageKeyPressed----: contentview");
        // The order from the side where reading starts, as createCvModeBtns places them. A missing
        // button stays in the list as null, so that the indices keep their meaning.
        for (const Mode mode : {Autoplay, ListenAndPlay, ReadAndPlay})
            slsItems.push_back(modeButtons[mode - 1].button);
        // In the order of topEvents in simulatePressButtonSLS.
        slsPositions = {area.topLeft() + Vec2(inset, -inset), area.topCentre() + Vec2(0, -inset),
                        area.topRight() + Vec2(-inset, -inset)};
        return setFocusSLS(focusIndex, focusRow = modeRow);
    }

    logLine("playingmode: %d", playingMode);
    // The right arrow has to be index 0, as skipAbsentPageTargets relies on it.
    pageItems = {rightArrow.button, leftArrow.button};
    if (playingMode != Autoplay)
        pageAnimPositions = animPositions;
    if (playingMode != Autoplay && playingMode != ReadAndPlay)
        pagePositions.push_back(replayButtonPos);
    // The content button comes last and is always there. A size of 2 thus means that the replay
    // button is listed at index 0, and a size of 1 that it is not.
    pagePositions.push_back(area.centre() + contentButton->getPosition());
    focusRow = pageAnimPositions.empty() ? cornerRow : pointRow;
    skipAbsentPageTargets();
    setFocusPage(focusIndex, focusRow);
}

// Can be called without a focus too, and then just clears the lists.
void MainScene::endController()
{
    logLine("end controller");
    if (const Ref<Node> focus = std::exchange(focusNode, nullptr))
        focus->removeFromParent();
    pageItems.clear();
    pageAnimPositions.clear();
    pagePositions.clear();
    slsItems.clear();
    slsPositions.clear();
}

int MainScene::targetsInRow(int row) const
{
    // The strip counts as one target, because the view itself scrolls beneath the focus.
    if (contentView)
        return int(row == modeRow ? slsItems.size() : row == topRow ? slsPositions.size() : 1);
    return int(row == arrowRow ? pageItems.size() : row == pointRow ? pageAnimPositions.size() : pagePositions.size());
}

void MainScene::pageSceneKeyPressed(int command)
{
    if (!focusNode || command < FocusLeft || command > Press)
        return;
    if (command != Press)
        return contentView ? moveFocusSLS(command) : moveFocusPage(command);
    contentView ? simulatePressButtonSLS(focusIndex, focusRow) : simulatePressButtonPage(focusIndex, focusRow);
}

void MainScene::moveFocusSLS(int command)
{
    if (command == FocusUp || command == FocusDown) {
        focusRow = wrapped(focusRow + (command == FocusUp ? -1 : 1), rows);
        focusIndex = 0;
    } else if (focusRow == stripRow) {
        // The focus stays where it is and the view scrolls instead.
        return contentView->sendEvent(command == FocusLeft ? "simulateScrollLeft" : "simulateScrollRight");
    } else {
        focusIndex = wrapped(focusIndex + (command == FocusLeft ? -1 : 1), targetsInRow(focusRow));
    }
    setFocusSLS(focusIndex, focusRow);
}

void MainScene::moveFocusPage(int command)
{
    static constexpr const char* names[] = {"LEFT", "RIGHT", "UP", "DOWN"};
    logLine("%s", names[command - FocusLeft]);
    if (command == FocusLeft || command == FocusRight) {
        focusIndex = wrapped(focusIndex + (command == FocusLeft ? -1 : 1), targetsInRow(focusRow));
    } else {
        const bool hasArrow = rightArrow.button->isEnabled() || leftArrow.button->isEnabled();
        // Skips rows without targets. It ends because the corner row is never skipped: without
        // arrows and points, Up from row 2 passes 0 and 1 and comes back to 2.
        do
            focusRow = wrapped(focusRow + (command == FocusUp ? 1 : -1), rows);
        while ((focusRow == arrowRow && !hasArrow) || (focusRow == pointRow && pageAnimPositions.empty()));
        focusIndex = 0;
    }
    skipAbsentPageTargets();
    setFocusPage(focusIndex, focusRow);
}

void MainScene::skipAbsentPageTargets()
{
    // With a single arrow this also undoes a step to the side: from 0 to 1, and back to 0 if the
    // left arrow is disabled.
    if (focusRow == arrowRow && !(focusIndex == 0 ? rightArrow : leftArrow).button->isEnabled())
        focusIndex = 1 - focusIndex;
    // The replay button is listed by mode, even if the page has reported none. The focus then goes
    // to the content button.
    if (focusRow == cornerRow && pagePositions.size() > 1 && isZero(replayButtonPos))
        focusIndex = 1;
}

void MainScene::moveFocusTo(const Vec2& position, const Size& size)
{
    if (focusNode)
        moveFocus(*focusNode, position, size);
}

void MainScene::moveFocusTo(const Node* item, float shift)
{
    // Positions of menu items count from the centre of the area, where the menus stand.
    if (item)
        moveFocusTo(visibleArea().centre() + item->getPosition() + Vec2(shift, 0), item->getContentSize());
}

void MainScene::setFocusSLS(int index, int row)
{
    if (!contentView || index < 0 || index >= targetsInRow(row))
        return;
    if (row != modeRow)
        return moveFocusTo(row == topRow ? slsPositions[index] : visibleArea().centre());
    // The outer buttons are placed by their outer ends.
    if (const Node* item = slsItems[index])
        moveFocusTo(item, (0.5f - item->getAnchorPoint().x) * 200);
}

void MainScene::setFocusPage(int index, int row)
{
    if (contentView || index < 0 || index >= targetsInRow(row))
        return;
    if (row == arrowRow)
        return moveFocusTo(pageItems[index]);
    if (row == pointRow)
        return moveFocusTo(visibleArea().origin + Vec2(pageAnimPositions[index].x, pageAnimPositions[index].y));
    // Computed anew from the reported place each time, so that a new report is followed and the
    // offset does not add up.
    if (pagePositions.size() > 1)
        pagePositions[0] = replayButtonPos + Vec2(30, -40);
    moveFocusTo(pagePositions[index]);
}

void MainScene::simulatePressButtonSLS(int index, int row)
{
    static constexpr const char* topEvents[] = {"simulateHomeBtnPressed", "simulateMuteBtnPressed",
                                                "simulateCancelBtnPressed"};
    constexpr int cancel = 2;
    if (!contentView || index < 0 || index >= targetsInRow(row))
        return;
    if (row == modeRow) {
        if (const Ref<MenuItem> item = slsItems[index])
            item->activate();
    } else if (row == topRow) {
        contentView->sendEvent(topEvents[index]);
        // If another mode was chosen since the focus started, the focus stays after cancel.
        if (index == cancel && playingMode == controllerStartMode)
            endController();
    } else {
        contentView->sendEvent("simulatePagePressed");
        logLine("jdi na stranku");
    }
}

void MainScene::simulatePressButtonPage(int index, int row)
{
    if (contentView || index < 0 || index >= targetsInRow(row))
        return;
    if (row == arrowRow)
        return pageItems[index]->activate();
    if (row == pointRow) {
        // A copy, because endController clears the list and the point is still needed for
        // removeAnimPos.
        const ControllerAnimPos point = pageAnimPositions[index];
        // A one-shot point is used up only when the click has hit something; otherwise it stays
        // for another try.
        if (currentPage->simulateClick(point.x, point.y) && point.oneShot) {
            endController();
            removeAnimPos(point.x, point.y);
        }
        return;
    }
    // Index 0 is the replay button only when two targets are listed; alone, it is the content
    // button.
    if (pagePositions.size() == 1 || index != 0)
        contentButton->activate();
    else
        sendToPage("simulateReplayButtonPressed");
    endController();
}
