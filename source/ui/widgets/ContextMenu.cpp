/*
 * Runs the menu as a small state machine. A press leads through `mainButtonClicked` to `showMenu`
 * or `hideMenu`, then `repositionButtons` starts the flight, and `callShowMenuCallback` or
 * `callHideMenuCallback` finishes it. `isShown` holds the state that was asked for and
 * `isAnimating` tells that buttons are in flight, so a change of mind is noticed on landing and
 * the menu turns round. The game is paused only after the fan has opened and resumed before it
 * closes, because the flights are actions and need a running scheduler. Leaving the scene clears
 * `menu`, which the operations check before they touch the buttons.
 */
#include "ui/widgets/ContextMenu.h"

#include "core/Debugger.h"
#include "device/KLocalytics.h"
#include "platform/engine/actions/Actions.h"
#include "platform/engine/base/Director.h"
#include "platform/engine/base/View.h"
#include "platform/engine/input/EventDispatcher.h"
#include "platform/package/Log.h"
#include "platform/package/UserDefaults.h"
#include "sound/MusicMute.h"
#include "sound/SoundsController.h"
#include "sound/VolumeKeys.h"
#include "ui/effects/SpriteWithBlend.h"
#include "ui/widgets/CallFunc.h"
#include "ui/widgets/KeyLayer.h"

#include <algorithm>
#include <cfloat>

namespace zu {

using namespace pelio2d;

namespace {

// How `callCallback` treats a press. `Sound` goes through `musicCallback` instead, which passes
// its own flags.
struct ButtonKind {
    const char* picture;
    bool disablesMenu, closesMenu, isDelayed;
};

/// By type, from 1 on.
constexpr ButtonKind buttonKinds[] = {
    {"contextmenu/repeat_button.png", true, true, true},  {"contextmenu/home_button.png", true, true, true},
    {"contextmenu/sound_button.png", false, true, false}, {"contextmenu/settings_button.png", false, true, false},
    {"contextmenu/help_button.png", true, true, false},   {"contextmenu/pause_button.png", false, false, false},
    {"contextmenu/photo_button.png", false, true, false},
};

constexpr int mainTag = 0, greyTag = 8;
// The grey layer lies below the action buttons, and the main button above them all, so that closed
// buttons are hidden behind it.
constexpr int greyZ = 400, buttonZ = 500, mainZ = 1000;
// The step is in radians, -30 degrees.
constexpr float fanRadius = 187, fanStep = -0.5235988f, staggerSeconds = 0.1f, flightSeconds = 0.3f;
constexpr float iconRate = 3.3666666f, actionDelaySeconds = 0.7f;
constexpr auto analyticsName = "Context menu";

bool isButtonType(int type)
{
    return type >= ContextMenu::Repeat && type <= ContextMenu::Photo;
}

const char* pictureOf(ContextMenu::Type type)
{
    // The type must have passed `isButtonType`: types start at 1 and the table at 0, so `Repeat`
    // reads entry 0.
    return type == ContextMenu::Sound && isMusicMuted() ? "contextmenu/sound_disabled_button.png"
                                                        : buttonKinds[type - 1].picture;
}

BlendMode pressedLook()
{
    return BlendOverlay({0.2f, 0.2f, 0.2f, 1});
}

BlendMode disabledLook()
{
    return BlendDesaturate(0.9f);
}

void replacePicture(MenuItemSprite& button, const char* file)
{
    Sprite* sprite = Sprite::create(file);
    if (!sprite)
        return;
    // The pressed and disabled looks are drawn from the same frame as the normal one, so one file
    // serves all three.
    const auto blended = [&](const BlendMode& mode) {
        SpriteWithBlend* look = SpriteWithBlend::createWithSpriteFrame(sprite->spriteFrame());
        look->setBlendMode(mode);
        return look;
    };
    button.replaceImages(sprite, blended(pressedLook()), blended(disabledLook()));
}

void fly(Node& button, int turn, const Vec2& target, Curve curve)
{
    button.runAction(Sequence::create({Delay::create(float(turn) * staggerSeconds),
                                       Eased::create(MoveTo::create(flightSeconds, target), std::move(curve))}));
}

/// By value: the callback may replace itself.
void run(std::function<void()> callback)
{
    if (callback)
        callback();
}

} // namespace

Ref<ContextMenu> ContextMenu::create()
{
    auto menu = Ref<ContextMenu>::adopt(new ContextMenu);
    return menu->init() ? menu : nullptr;
}

bool ContextMenu::init()
{
    volumesWereZero =
        UserDefaults::getFloat(keys::effectsVolume, 0) == 0 || UserDefaults::getFloat(keys::musicVolume, 0) == 0;
    menu = place(*this, MMenu::create(), {});
    const Vec2 corner = pelio2d::Director::shared().visibleArea().topLeft();
    mainButton = place(*menu, createButton("contextmenu/main_button.png"), corner + Vec2(80, -80), mainZ);
    if (!mainButton)
        return false;
    mainButton->setTag(mainTag);
    // Replaces the placeholder callback that `createButton` gives to every button.
    mainButton->setCallback([this](Object*) { mainButtonClicked(); });
    if (Debugger::hidesButtons())
        mainButton->setOpacity(0);
    resetShowMenuCallback();
    resetHideMenuCallback();
    iconNode = place(*mainButton, ShapeNode::create(2), {40, 40});
    drawMainIcon(0);
    return true;
}

void ContextMenu::onEnter()
{
    Node::onEnter();
    startUpdates();
    isAnimating = false;
    takeKeys(this, KeyLayer::ContextMenu);
}

void ContextMenu::onExit()
{
    releaseKeys(this);
    stopUpdates();
    // If the scene is left while the menu is open, nothing else here would start the scheduler and
    // the effects again.
    resumeGame();
    Node::onExit();
    removeAllChildrenWithCleanup(true);
    menu = nullptr;
    mainButton = greyLayer = nullptr;
    iconNode = nullptr;
    slots = {};
    isShown = false;
}

MenuItemSprite* ContextMenu::createButton(const std::string& file)
{
    return MenuItemSpriteBlended::create(
        Sprite::create(file), [this](Object*) { doNothing(); }, pressedLook(), disabledLook());
}

void ContextMenu::addButton(Type type, SenderCallback action)
{
    if (!isButtonType(type))
        return logError("The context menu has no button of type %d", int(type));
    MenuItemSprite* button = menu ? createButton(pictureOf(type)) : nullptr;
    if (!button)
        return;

    // The button is found through its slot from now on. It waits unseen behind the main button
    // until `fanOut` shows it.
    button->setCallback([this, type, action = std::move(action)](Object* item) {
        const ButtonKind& kind = buttonKinds[type - 1];
        if (type == Sound)
            musicCallback(action, item);
        else
            callCallback(action, kind.disablesMenu, kind.closesMenu, kind.isDelayed, item);
    });
    button->setTag(type);
    button->setVisible(false);
    button->setEnabled(false);
    slots[type] = {place(*menu, button, mainButton->getPosition(), buttonZ + type), true};
}

void ContextMenu::addCustomButton(MenuItemSprite* item, bool disableMenu, bool delayed)
{
    if (!menu || !item)
        return;
    // The item's own callback is read before it is replaced and then runs inside the new one. The
    // item gets no slot, so the fan never moves, hides or disables it.
    item->setCallback(whileAlive(this, [this, disableMenu, delayed, action = item->getCallback()](Object* sender) {
        callCallback(action, disableMenu, true, delayed, sender);
    }));
    menu->addChild(item, item->getZ());
}

void ContextMenu::setButtonEnabled(Type type, bool on)
{
    if (!isButtonType(type) || !slots[type].button)
        return;
    // During a flight only the wish is noted, and `setButtonsVisible` applies it on landing. In an
    // open menu the fan is laid out afresh to close or make the gap.
    slots[type].isInFan = on;
    if (isAnimating)
        return;
    slots[type].button->setEnabled(on);
    slots[type].button->setVisible(on);
    if (isShown)
        repositionButtons(true);
}

void ContextMenu::setEnabled(bool on)
{
    // Remembered for `callHideMenuCallback`, which would otherwise enable the menu again after
    // closing.
    disabledFromOutside = !on;
    enable(on);
}

void ContextMenu::enable(bool on)
{
    if (!menu)
        return;
    menu->setEnabled(on);
    mainButton->setEnabled(on);
}

void ContextMenu::setPosition(float x, float y)
{
    if (mainButton)
        mainButton->setPosition(x, y);
}

void ContextMenu::setMainButtonVisible(bool on)
{
    if (mainButton)
        mainButton->setVisible(on);
}

void ContextMenu::mainButtonClicked()
{
    localyticsValue = "close";
    iconSpeed = isShown ? -iconRate : iconRate;
    if (isShown)
        hideMenu();
    else
        showMenu();
}

void ContextMenu::showMenu()
{
    // The callback below may drop the last reference to this menu, or take it out of the scene. In
    // the second case `menu` is null and the menu doesn't count as shown.
    const Ref<ContextMenu> alive(this);
    KLocalytics::screenFlow(analyticsName);
    pelio2d::Director::shared().events().endInput();
    enable(false);
    showSoundState();
    showGreyLayer();
    run(openCallback);
    isShown = menu != nullptr;
    repositionButtons(true);
}

void ContextMenu::hideMenu()
{
    const Ref<ContextMenu> alive(this);
    KLocalytics::tagEvent(analyticsName, "Level", localyticsValue);
    enable(false);
    // Must come before the buttons fly back, since their actions stand still while the game is
    // paused.
    resumeGame();
    run(closeCallback);
    isShown = false;
    repositionButtons(false);
}

void ContextMenu::pauseGame()
{
    // The flag pairs each pause with one resume. Laying out an open menu again comes through here
    // a second time and changes nothing.
    if (std::exchange(hasPausedGame, true))
        return;
    pelio2d::Director::shared().pauseMainScheduler();
    SoundsController::shared()->pauseAllEffects();
}

void ContextMenu::resumeGame()
{
    if (!std::exchange(hasPausedGame, false))
        return;
    pelio2d::Director::shared().resumeMainScheduler();
    SoundsController::shared()->resumeAllEffects();
}

void ContextMenu::repositionButtons(bool open)
{
    // A call during a flight stops here. The flight's last step compares `isShown` with its own
    // direction and starts the way back if they differ.
    if (isAnimating || !menu)
        return;
    isAnimating = true;
    const int count = open ? fanOut() : fanIn();
    if (focusMarker) {
        setFocus(mainTag);
        focusMarker->setVisible(open);
    }

    const auto arrive = [this, open] {
        setButtonsVisible(open);
        if (open)
            return callShowMenuCallback();
        hideGreyLayer();
        callHideMenuCallback();
    };
    // An open menu is being laid out again: `fanOut` has already put the buttons in place, and an
    // action would never run.
    if (hasPausedGame)
        return arrive();
    // With four buttons the last one leaves at 0.3 s and lands at 0.6 s, and this step follows at
    // 0.7 s.
    mainButton->runAction(Sequence::create(
        {Delay::create(float(count) * staggerSeconds + flightSeconds), CallFunc::create(whileAlive(this, arrive))}));
}

int ContextMenu::fanOut()
{
    const Vec2 centre = mainButton->getPosition();
    int count = 0;
    for (const auto& [button, isInFan] : slots) {
        if (!button)
            continue;
        button->setPosition(centre);
        if (!isInFan)
            continue;
        // Only buttons in the fan are counted, so there are no gaps. The first goes to the right,
        // the second 30 degrees lower, at about (162, -94) from the centre, and the fourth
        // straight down.
        const float angle = float(count) * fanStep;
        const Vec2 target = centre + Vec2(std::cos(angle), std::sin(angle)) * fanRadius;
        button->setVisible(true);
        button->setEnabled(false);
        // No action of ours runs while the game is paused.
        if (hasPausedGame)
            button->setPosition(target);
        else
            fly(*button, count, target, PowerOut(2));
        ++count;
    }
    return count;
}

int ContextMenu::fanIn()
{
    int count = 0;
    for (const Slot& slot : slots) {
        if (slot.button) {
            // Buttons outside the fan take a turn too, though `fanOut` left them at the centre, so
            // the count may be higher than on the way out.
            fly(*slot.button, count++, mainButton->getPosition(), PowerIn(2));
            slot.button->setEnabled(false);
        }
    }
    return count;
}

void ContextMenu::setButtonsVisible(bool on)
{
    for (const Slot& slot : slots) {
        if (slot.button) {
            // One that is switched off lies under the main button, where its rim could still be pressed.
            slot.button->setVisible(on && slot.isInFan);
            slot.button->setEnabled(on && slot.isInFan);
        }
    }
}

void ContextMenu::callShowMenuCallback()
{
    isAnimating = false;
    // Closed by a call while the buttons were still flying out.
    if (!isShown)
        return repositionButtons(false);
    enable(true);
    pauseGame();
    run(showMenuCallback);
}

void ContextMenu::callHideMenuCallback()
{
    isAnimating = false;
    if (isShown) {
        // Opened again while the buttons were flying back. The grey layer was dropped just before
        // this call and has to be made anew.
        showGreyLayer();
        return repositionButtons(true);
    }
    // `homePressed` is never cleared here, so after `Home` the menu stays disabled.
    if (!homePressed && !disabledFromOutside)
        enable(true);
    run(hideMenuCallback);
}

void ContextMenu::resetShowMenuCallback()
{
    showMenuCallback = [this] { doNothing(); };
}

void ContextMenu::resetHideMenuCallback()
{
    hideMenuCallback = [this] { doNothing(); };
}

void ContextMenu::doNothing()
{
    if (menu)
        menu->enableTouch();
}

void ContextMenu::callCallback(SenderCallback action, bool disableMenu, bool closeMenu, bool delayed, Object* item)
{
    const Ref<ContextMenu> alive(this);
    if (const auto* node = dynamic_cast<Node*>(item)) {
        // Both values are set before `hideMenu`, which reports `localyticsValue` at once.
        homePressed = homePressed || node->getTag() == Home;
        setLocalyticsValue(node->getTag());
    }
    if (closeMenu) {
        iconSpeed = -iconRate;
        hideMenu();
    } else {
        // The click lock is an action, which would never end while the game stays paused.
        doNothing();
    }
    // When the menu closes, this lasts until the buttons are back, where `callHideMenuCallback`
    // may enable it again.
    if (disableMenu)
        enable(false);
    if (!delayed)
        return callBack(std::move(action), item);
    // The sender is held by a reference, so it outlives the delay even if its button is removed
    // meanwhile.
    runAction(Sequence::create({Delay::create(actionDelaySeconds),
                                CallFunc::create([action, sender = Ref<Object>(item)] { callBack(action, sender); })}));
}

void ContextMenu::musicCallback(SenderCallback action, Object* item)
{
    logLine("is min sound %d", volumesWereZero);
    const bool unmutes = isMusicMuted();
    if (unmutes) {
        // Music that was turned down to nothing, and not muted, has no volume to come back to.
        if (UserDefaults::getFloat(keys::musicVolumeAtMute, 0) <= FLT_EPSILON)
            UserDefaults::setFloat(keys::musicVolumeAtMute, 1);
        volumesWereZero = false;
    }
    // Muting comes before the picture and the report, as both read the new state: a press that
    // mutes is reported as "sound off".
    setMusicMuted(!unmutes);
    showSoundState();
    callCallback(std::move(action), false, true, false, item);
}

/// The settings mute too.
void ContextMenu::showSoundState()
{
    if (slots[Sound].button)
        replacePicture(*slots[Sound].button, pictureOf(Sound));
}

void ContextMenu::setLocalyticsValue(int tag)
{
    const std::pair<int, const char*> values[] = {{Repeat, "restart"},
                                                  {Home, "home"},
                                                  {Sound, isMusicMuted() ? "sound off" : "sound on"},
                                                  {Help, "tutorial"},
                                                  {greyTag, "close"}};
    // A tag that is not listed, such as that of `Settings`, leaves the earlier value in place.
    for (const auto& [known, value] : values)
        if (known == tag)
            localyticsValue = value;
}

void ContextMenu::showGreyLayer()
{
    if (greyLayer || !menu)
        return;
    constexpr Size size = View::standardDesign;
    constexpr float grey = 63 / 255.f;
    ShapeNode* veil = ShapeNode::create();
    veil->drawSolidRect({}, {size.width, size.height}, {grey, grey, grey, 0.6f});
    veil->setContentSize(size);
    greyLayer = MenuItemSprite::create(veil, veil, [this](Object*) { greyLayerClicked(); });
    greyLayer->setTag(greyTag);
    place(*menu, greyLayer.get(), pelio2d::Director::shared().visibleArea().centre(), greyZ);
}

void ContextMenu::hideGreyLayer()
{
    // The field is emptied before the layer is removed, so `showGreyLayer` can make a new one
    // afterwards.
    if (const Ref<Node> layer = std::exchange(greyLayer, nullptr))
        layer->removeFromParent();
}

void ContextMenu::greyLayerClicked()
{
    // Presses during a flight are ignored. The back key is still consumed then if the menu is
    // opening, but passes on while it closes.
    if (!isAnimating)
        mainButtonClicked();
}

bool ContextMenu::backPressed()
{
    if (!isShown)
        return false;
    greyLayerClicked();
    return true;
}

void ContextMenu::setFocus(int tag)
{
    const Node* child = menu ? menu->getChildByTag(tag) : nullptr;
    if (!child || !focusMarker)
        return;
    focusMarker->setPosition(child->getPosition());
    focusedTag = tag;
}

void ContextMenu::simulatePressButton(int tag)
{
    if (auto* item = menu ? dynamic_cast<MenuItem*>(menu->getChildByTag(tag)) : nullptr)
        item->activate();
}

void ContextMenu::update(float seconds)
{
    if (iconSpeed == 0)
        return;
    const float next = iconProgress + iconSpeed * seconds;
    iconProgress = std::clamp(next, 0.f, 1.f);
    // Clamping changed the value, so the end is reached: at 0.95, a step of 1/60 s gives about
    // 1.006, which becomes 1 and stops the icon. A full change takes about 0.3 s, like one
    // button's flight.
    if (iconProgress != next)
        iconSpeed = 0;
    drawMainIcon(iconProgress);
}

void ContextMenu::drawMainIcon(float progress)
{
    if (Debugger::hidesButtons() || !iconNode)
        return;
    constexpr float reach = 10, radius = 3;
    constexpr FloatColour white{1, 1, 1, 1};
    // At 0 the rise is -10 and the middle 10, which gives three level bars. At 0.5 the outer bars
    // meet at (10, 0) like an arrowhead. At 1 they cross, and the middle bar has shrunk to a dot
    // under the crossing.
    const float rise = (2 * progress - 1) * reach, middle = (1 - progress) * reach;
    iconNode->clear();
    iconNode->drawSegment({-reach, -reach}, {reach, rise}, radius, white);
    iconNode->drawSegment({-middle, 0}, {middle, 0}, radius, white);
    iconNode->drawSegment({-reach, reach}, {reach, -rise}, radius, white);
}

} // namespace zu
