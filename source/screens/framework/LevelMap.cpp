/*
 * Runs a level map whose buttons sit in a menu on the moving content node, while the home button,
 * the extra items and the arrow sit on the fixed node. The menus must exist and the progress must
 * be read before buttons are added, since buttons are found by their tag in the level menu and
 * locked by the current level. Opening places the content and glides to the current button; a
 * touch or leaving the scene ends that glide. A tap on a level goes through
 * univesralButtonCallback to the stored callback.
 */
#include "screens/framework/LevelMap.h"

#include "core/Shared.h"
#include "platform/engine/actions/Actions.h"
#include "platform/engine/base/Director.h"
#include "platform/package/Files.h"
#include "screens/framework/Pictures.h"
#include "ui/widgets/CallFunc.h"
#include "ui/widgets/MenuItemSprite.h"

namespace zu {

using namespace pelio2d;

namespace {

// The speed is in content units per second.
constexpr float centringSpeed = 300, centringRetrySeconds = 5;

Rect visibleArea()
{
    return pelio2d::Director::shared().visibleArea();
}

// The owner must be the node that runs the action. The field is cleared first, and the local
// reference keeps the action alive during the stop. An action that is null or already done is just
// forgotten.
void stop(Ref<Action>& pending, Node& owner)
{
    if (const Ref<Action> action = std::exchange(pending, nullptr); action && !action->isDone())
        owner.stopAction(action);
}

} // namespace

void LevelMap::initMenus()
{
    // The level menu moves with the content, above its pictures, and the extra menu stays fixed.
    // Later code uses both without a null check, so this has to run before any button or item is
    // added.
    levelMenu = place(*contentNode, MMenu::create(), {}, 100);
    extraMenu = place(*fixedNode, MMenu::create(), {}, 200);
    // A menu swallows a touch that begins on a button, and such a drag must slide the picture too.
    for (MMenu* menu : {levelMenu.get(), extraMenu.get()}) {
        menu->registerTouchBegan(
            whileAlive(this, [this](const Touches& touches, Event& event) { onTouchesBegan(touches, event); }));
        menu->registerTouchMoved(
            whileAlive(this, [this](const Touches& touches, Event& event) { onTouchesMoved(touches, event); }));
        menu->registerTouchEnded(
            whileAlive(this, [this](const Touches& touches, Event& event) { onTouchesEnded(touches, event); }));
    }
}

void LevelMap::addHomeButton(BackCallback callback)
{
    backCallback = std::move(callback);
    buttonBar = place(*fixedNode, StandardButtons::create(), {});
    // The button goes through the virtual backButtonCallback, so a subclass can change what it
    // does.
    if (Node* home =
            buttonBar->addButton(STANDARD_BUTTON_HOME, whileAlive(this, [this](Object*) { backButtonCallback(); })))
        home->setName("home");
}

void LevelMap::takeLevelFromProgress()
{
    // With 12 levels, 5 finished ones make 5 the current level, and 12 finished ones make it 11
    // with allFinished set. With no levels at all, max turns the -1 into 0.
    const int finished = Shared::getNumberOfFinishedLevel(), count = Shared::getNumberOfLevelsCount();
    allFinished = finished >= count;
    currentLevel = std::max(0, allFinished ? count - 1 : finished);
}

void LevelMap::buildFromList(const std::string& file, const std::string& suffix, PointReader readPoint)
{
    const Value list = Files::properties(file);
    if (list.kind() != Value::Kind::Map)
        logError("The level list %s is missing or damaged", file.c_str());
    arrowPath = list["ArrowPath"].asText();
    // hasOtherFields carries what one section needs beyond path and pos, such as "level" for
    // buttons. A pos of "120" is refused for want of a comma.
    const auto isComplete = [&](const std::string& key, const Value& entry, bool hasOtherFields) {
        const bool complete =
            hasOtherFields && entry.has("path") && entry["pos"].asText().find(',') != std::string::npos;
        if (!complete)
            logWarning("The entry \"%s\" of the level list %s is incomplete", key.c_str(), file.c_str());
        return complete;
    };

    float width = 0;
    for (size_t i = 0; i < list["background"].size(); i++) {
        if (Sprite* background = place(*contentNode, spriteOrWarning(list["background"][i].asText()), {width, 0})) {
            background->setAnchorPoint({});
            // Rounding down keeps the pictures on whole positions without a gap: after one of
            // width 1023.6 the next starts at 1023. A missing picture adds no width, so the next
            // one closes up.
            width = std::floor(width + background->textureRect().size.width);
        }
    }
    setContentWidth(width);

    for (const std::string& key : list["buttons"].keys()) {
        const Value& entry = list["buttons"][key];
        if (!isComplete(key, entry, entry.has("level")))
            continue;
        const int level = int(entry["level"].asInt());
        // A path "map/3" with the suffix ".png" gives "map/3.png", "map/3_hover.png" and
        // "map/3_locked.png".
        const auto look = [&](const char* name) { return spriteOrWarning(entry["path"].asText() + name + suffix); };
        // The text is captured by value, because the list it comes from ends with this method.
        const auto choose = [this, level, text = entry["callback"].asText()](Object*) {
            univesralButtonCallback(text, level);
        };
        // The comparison is unsigned, so a negative level becomes a huge one and stays locked.
        if (MenuItem* button = addLevelButton(level, readPoint(entry["pos"].asText().c_str()), look(""), look("_hover"),
                                              look("_locked"), whileAlive(this, choose)))
            button->setEnabled(unsigned(level) <= currentLevel);
    }
    pulseCurrentButton();

    for (const std::string& key : list["other"].keys())
        if (const Value& entry = list["other"][key]; isComplete(key, entry, true))
            place(*contentNode, spriteOrWarning(entry["path"].asText()), readPoint(entry["pos"].asText().c_str()));
}

MenuItem* LevelMap::addLevelButton(int level, const Vec2& position, Node* normal, Node* pressed, Node* locked,
                                   SenderCallback callback, int z)
{
    MenuItem* button = normal ? MenuItemSprite::create(normal, pressed, locked, std::move(callback)) : nullptr;
    if (!button)
        return nullptr;
    // The tag is what buttonOf searches for, so two buttons must not share a level.
    button->setTag(level);
    button->setName("level-" + std::to_string(level));
    return place(*levelMenu, button, position, z);
}

void LevelMap::pulse(Node* node, float large, float small)
{
    if (!node)
        return;
    // Without this, a second call would add another scaling loop to the one already running.
    node->stopActions();
    node->runAction(
        RepeatForever::create(Sequence::create({ScaleTo::create(0.5f, large), ScaleTo::create(0.5f, small)})));
}

void LevelMap::pulseCurrentButton()
{
    if (!allFinished)
        pulse(buttonOf(currentLevel));
}

/// Levels count from 0 or from 1.
Node* LevelMap::firstButton() const
{
    Node* button = buttonOf(0);
    return button ? button : buttonOf(1);
}

LevelMap::Opening LevelMap::opening() const
{
    const float middle = visibleArea().getMidX();
    const Node* current = allFinished ? firstButton() : buttonOf(currentLevel);
    if (!current)
        return {middle, middle};
    // The view starts two levels back, so for level 7 it glides from button 5. Levels 0 to 2 start
    // at button 3 and glide back, which also keeps the unsigned subtraction from wrapping. If that
    // button is missing, start and end are the same.
    const Node* before = allFinished ? nullptr : buttonOf(currentLevel <= 2 ? 3 : currentLevel - 2);
    // The content's x plus the button's x must equal the middle: with a middle of 512 and a button
    // at 1500, the content goes to -988.
    return {middle - (before ? before : current)->getPositionX(), middle - current->getPositionX()};
}

void LevelMap::open()
{
    contentNode->setPosition(opening().start, 0);
    // Uses the content's width, which must be set by now.
    checkBounds();
    if (!allFinished)
        centerViewToButton(buttonOf(currentLevel));
}

void LevelMap::centerViewToButton(Node* button)
{
    if (!button)
        return;
    if (coasting) {
        stop(delayedCentring, *this);
        // The button is looked up again when the delay ends, so no pointer is kept to one that may
        // be gone by then.
        const auto retry = [this] { centerViewToButton(buttonOf(currentLevel)); };
        delayedCentring = Sequence::create({Delay::create(centringRetrySeconds), CallFunc::create(retry)});
        return runAction(delayedCentring);
    }
    // Two moves at once would compete for the content's position.
    stop(centringMove, *contentNode);
    const float x = visibleArea().getMidX() - button->getPositionX();
    // The time follows from the distance: 750.6 units are rounded down to 750 and take 2.5
    // seconds.
    centringMove = MoveTo::create(std::floor(std::abs(contentNode->getPositionX() - x)) / centringSpeed, {x, 0});
    contentNode->runAction(centringMove);
}

void LevelMap::stopCentring()
{
    stop(delayedCentring, *this);
    stop(centringMove, *contentNode);
}

void LevelMap::updateArrow()
{
    const Node* button = allFinished ? nullptr : buttonOf(currentLevel);
    if (!button || !contentNode->isVisible())
        return;
    const Rect visible = visibleArea();
    const float half = button->getContentSize().width / 2;
    // The quarter width makes both edges alike. For a button 100 wide, the arrow appears once the
    // button's position is more than 25 beyond the left edge (reach below 0) or the right edge
    // (reach above the width plus 50).
    const float reach = contentNode->getPositionX() - visible.getMinX() + button->getPositionX() + half / 2;
    if (reach < 0) {
        showArrow({visible.getMinX() + half, visible.getMidY()}, 0);
    } else if (reach > visible.size.width + half) {
        showArrow({visible.getMaxX() - half, visible.getMidY()}, 180);
    } else {
        // With the button back in view the arrow goes, and the next one is armed.
        if (const Ref<Node> shown = std::exchange(arrow, nullptr))
            shown->removeFromParent();
        arrowArmed = true;
    }
}

void LevelMap::showArrow(const Vec2& position, float rotation)
{
    // Disarming lets repeated updates add a single arrow until the button has been in view again.
    // It also keeps a missing picture from being logged at each update.
    if (!std::exchange(arrowArmed, false))
        return;
    arrow = place(*fixedNode, makeArrow(), position);
    if (!arrow)
        return logWarning("The level map's arrow \"%s\" is missing", arrowPath.c_str());
    arrow->setName("arrow");
    arrow->setRotation(rotation);
    pulse(arrow);
}

Sprite* LevelMap::makeArrow() const
{
    return Sprite::create(arrowPath);
}

void LevelMap::univesralButtonCallback(const std::string& text, int level)
{
    // The copy keeps the function alive while it runs, even if it replaces the stored callback.
    if (const LevelCallback callback = levelCallback; callback && !sliding)
        callback(text, level);
}

void LevelMap::backButtonCallback()
{
    if (const BackCallback callback = backCallback)
        callback();
}

void LevelMap::setMenuEnabled(bool on)
{
    // The button bar is used without a null check, so addHomeButton must have run.
    for (MMenu* menu : {levelMenu.get(), extraMenu.get(), buttonBar->getMenu()})
        if (menu)
            menu->setEnabled(on);
}

void LevelMap::onTouchesBegan(const Touches& touches, Event& event)
{
    // Until the map opens, there is nothing to drag.
    if (!contentNode->isVisible())
        return;
    SlidableScene::onTouchesBegan(touches, event);
    // Otherwise the glide would pull the content away from the finger, or a delayed one would
    // start later.
    stopCentring();
}

void LevelMap::onExit()
{
    // From here on buttonOf finds nothing, so a map that has been left has no level buttons to
    // return to.
    levelMenu->removeAllChildren();
    stopCentring();
    SlidableScene::onExit();
}

} // namespace zu
