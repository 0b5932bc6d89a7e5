/*
 * Builds the buttons of the bar and puts them into its menu. The shorter addButton overloads lead
 * to the one with six pictures, which checks the id, lets makeButton choose a maker and hands the
 * item to addItem. Buttons in disablingButtons disable the menu when pressed, and a wrapper around
 * the caller's callback enables it again if that throws. Without a menu nothing is built.
 */
#include "core/Debugger.h"
#include "core/Report.h"
#include "core/Utilities.h"
#include "platform/engine/base/WeakRef.h"
#include "screens/buttonbar/StandardButtons.h"
#include "services/playtime/GameplayTimer.h"
#include "ui/effects/SpriteWithBlend.h"
#include "ui/widgets/Label.h"
#include "ui/widgets/MenuItemSprite.h"
#include "ui/widgets/MenuItemToggle.h"
#include "ui/widgets/Mirroring.h"

#include <map>
#include <set>

namespace zu {

using namespace pelio2d;

namespace {

constexpr float labelSize = 33, slideSeconds = 0.5f;

enum class Source { File, Sheet };

struct Look {
    Source source;
    const char *normal, *selected;
};

/// The buttons that are just two pictures.
const std::map<int, Look> looks{
    {STANDARD_BUTTON_PLAY, {Source::File, "mainmenu/play.png", "mainmenu/play_hover.png"}},
    {STANDARD_BUTTON_MORE_GAMES, {Source::File, "mainmenu/more_games.png", "mainmenu/more_games_hover.png"}},
    {STANDARD_BUTTON_HELP, {Source::Sheet, "buttons/help.png", "buttons/help-hover.png"}},
    {STANDARD_BUTTON_PHOTO, {Source::Sheet, "buttons/foto2.png", "buttons/foto2-hover.png"}},
    {STANDARD_BUTTON_PLAY_NEXT, {Source::Sheet, "buttons/playNext.png", "buttons/playNext-hover.png"}},
    {STANDARD_BUTTON_SKIP, {Source::File, "images/skip_button.png", "images/skip_button_hover.png"}},
    {STANDARD_BUTTON_RESTART, {Source::Sheet, "buttons/restart.png", "buttons/restart-hover.png"}},
    {STANDARD_BUTTON_FINAL_REWARD, {Source::Sheet, "buttons/btn_blue.png", "buttons/btn_blue_hover.png"}},
    {STANDARD_BUTTON_PAUSE, {Source::Sheet, "buttons/pause.png", "buttons/pause_hover.png"}},
};

/// A second tap must not reach the bar while the action of one of these starts.
const std::set<int> disablingButtons{STANDARD_BUTTON_HOME, STANDARD_BUTTON_PLAY, STANDARD_BUTTON_MORE_GAMES,
                                     STANDARD_BUTTON_FOR_PARENTS, STANDARD_BUTTON_PLAY_NEXT};
/// A bar has room for two of these.
const std::set<int> rivals{STANDARD_BUTTON_MUTE, STANDARD_BUTTON_MUTE_BOTTOM, STANDARD_BUTTON_SETTINGS};

// An id without an entry makes at throw std::out_of_range, so callers pass a listed id or ask
// looks.count first.
template <class Item>
Item* makeWithLook(int id, SenderCallback callback)
{
    const Look& look = looks.at(id);
    const auto sprite = [&](const char* name) {
        return look.source == Source::File ? Sprite::create(name) : Sprite::createWithFrameName(name);
    };
    return Item::create(sprite(look.normal), sprite(look.selected), std::move(callback));
}

MenuItem* makeSettings(SenderCallback callback)
{
    constexpr auto file = "mainmenu/settings.png";
    SpriteWithBlend* selected = SpriteWithBlend::create(file);
    if (selected)
        selected->setBlendMode(BlendOverlay(FloatColour(0.3f, 0.3f, 0.3f, 0.7f)));
    return MenuItemSpriteInOut::create(Sprite::create(file), selected, std::move(callback));
}

// Slots 0 to 2 are the first state and 3 to 5 the second, so state(3) reads slots 3, 4 and 5. The
// states have empty callbacks, since the toggle around them carries the caller's.
MenuItem* makeContentToggle(SenderCallback callback, const std::array<const char*, 6>& images)
{
    if (!images[0] || !images[3])
        ZU_REPORT("You need to specify custom images when adding STANDARD_BUTTON_CONTENT_TOGGLE.");
    const auto sprite = [&](size_t index) { return images[index] ? Sprite::create(images[index]) : nullptr; };
    const auto state = [&](size_t first) {
        return SpriteMenuItem::create(sprite(first), sprite(first + 1), sprite(first + 2), {});
    };
    return MenuItemToggleInOut::createWithTarget(std::move(callback), {state(0), state(3)});
}

} // namespace

MenuItem* StandardButtons::addButton(int id, SenderCallback callback, const char* image1, const char* image2,
                                     const char* image3)
{
    return addButton(id, std::move(callback), image1, image2, image3, nullptr, nullptr, nullptr);
}

MenuItem* StandardButtons::addButton(int id, SenderCallback callback, const char* image1, const char* image2,
                                     const char* image3, const char* image4)
{
    // The four pictures land in slots 0, 1, 3 and 4. Without the null in slot 2, the second
    // state's normal picture would become the first one's disabled picture.
    return addButton(id, std::move(callback), image1, image2, nullptr, image3, image4, nullptr);
}

MenuItem* StandardButtons::addButton(int id, SenderCallback callback, const char* image1, const char* image2,
                                     const char* image3, const char* image4, const char* image5, const char* image6)
{
    buttonAdded = true;
    if (!menu)
        return nullptr;
    if (button(id))
        ZU_REPORT("Cannot add a button with the same tag twice.");
    // With mute and settings in the bar, adding the lower mute makes all three rivals present or
    // new, which is reported; the first two pass.
    const auto isThereOrNew = [&](int rival) { return rival == id || button(rival); };
    if (rivals.count(id) && std::all_of(rivals.begin(), rivals.end(), isThereOrNew))
        ZU_REPORT("Cannot add second button to that position.");

    // An empty callback must stay empty, because makeButton chooses the default page by that.
    if (callback && disablingButtons.count(id))
        callback = enablingAfterFailure(std::move(callback));
    MenuItem* item = makeButton(id, std::move(callback), {image1, image2, image3, image4, image5, image6});
    if (!item)
        return nullptr;
    // The cast throws std::bad_cast for another class, so the maker of each id in disablingButtons
    // has to return a MenuItemSprite.
    if (disablingButtons.count(id))
        dynamic_cast<MenuItemSprite&>(*item).setPreCallback([this] { disableMenu(); });
    addItem(item, id);
    // Restart's place depends on play next, so a restart that was added earlier is placed again,
    // now that play next is in the menu.
    if (MenuItem* restart = button(STANDARD_BUTTON_RESTART); restart && id == STANDARD_BUTTON_PLAY_NEXT)
        placeButton(restart, STANDARD_BUTTON_RESTART);

    // Repeated after each button, so that the mute toggles end up hidden in whatever order the
    // buttons are added.
    if (Debugger::hidesButtons()) {
        if (id != STANDARD_BUTTON_PLAY)
            item->setOpacity(0);
        setButtonVisible(STANDARD_BUTTON_MUTE_BOTTOM, false);
        setButtonVisible(STANDARD_BUTTON_MUTE, false);
    }
    return item;
}

void StandardButtons::addItem(MenuItem* item, int id)
{
    placeButton(item, id);
    if (auto* slider = dynamic_cast<MoveInOutProtocol*>(item))
        slider->setMoveDuration(slideSeconds);
    item->setTag(id);
    menu->addChild(item);
}

// Null for an id with neither a case nor an entry in looks; addButton then stops before anything
// is placed. Adding settings puts two items into the menu, the hint first.
MenuItem* StandardButtons::makeButton(int id, SenderCallback callback, const Images& images)
{
    switch (id) {
    case STANDARD_BUTTON_HOME:
        return MenuItemSpriteBlended::create(Sprite::create("contextmenu/home_button.png"), std::move(callback),
                                             BlendOverlay(FloatColour(0.2f, 0.2f, 0.2f, 0.5f)), BlendDesaturate(0.8f));
    case STANDARD_BUTTON_PLAY:
        return makeWithLook<MenuItemSprite>(id, withPlayTimeCheck(std::move(callback)));
    case STANDARD_BUTTON_MORE_GAMES:
        return makeMoreGames(callback ? callback : [this](Object* sender) { openMoreGames(sender); });
    case STANDARD_BUTTON_FOR_PARENTS:
        return makeForParents(callback ? callback : [this](Object* sender) { showParentalLockForParents(sender); });
    case STANDARD_BUTTON_MUTE:
    case STANDARD_BUTTON_MUTE_BOTTOM:
        return makeMuteToggle(std::move(callback));
    case STANDARD_BUTTON_FINAL_REWARD: {
        MenuItem* item = makeWithLook<MenuItemSprite>(id, std::move(callback));
        addButtonLabel(tr["final reward"], item, 99);
        return item;
    }
    case STANDARD_BUTTON_SETTINGS:
        addMuteHint();
        return makeSettings(std::move(callback));
    case STANDARD_BUTTON_CONTENT_TOGGLE:
        return makeContentToggle(std::move(callback), images);
    default:
        if (looks.count(id))
            return makeWithLook<MenuItemSpriteInOut>(id, std::move(callback));
        ZU_REPORT("Unknown buttong type/tag.");
        return nullptr;
    }
}

/// A callback that throws neither leaves the scene nor enables the bar.
SenderCallback StandardButtons::enablingAfterFailure(SenderCallback callback)
{
    return [this, callback = std::move(callback)](Object* sender) {
        // Keeps the bar alive until the lambda ends: the callback may release the last other
        // reference, and the handler still needs the bar. It stands outside the try block because
        // the locals of that block are destroyed before the handler runs.
        const Ref<StandardButtons> alive(this);
        try {
            callback(sender);
        } catch (...) {
            enableMenu();
            throw;
        }
    };
}

// Asks the timer before the action runs. If checkTimeout returns false, play runs at once.
// Otherwise the timer holds both ways out: enabling the menu that the press disabled, or play.
SenderCallback StandardButtons::withPlayTimeCheck(SenderCallback callback)
{
    return [this, callback = std::move(callback)](Object* sender) {
        // Has its own copy of the callback, because it may run after this press is over. The
        // sender is a bare pointer, hence whileAlive.
        const auto play = whileAlive(sender, [callback, sender] {
            if (callback)
                callback(sender);
        });
        if (!GameplayTimer::getInstance()->checkTimeout("Main Menu", whileAlive(this, [this] { enableMenu(); }), play))
            play();
    };
}

MenuItem* StandardButtons::makeMoreGames(SenderCallback callback)
{
    constexpr int iconTag = 121221;
    MenuItem* item = makeWithLook<MenuItemSpriteInOut>(STANDARD_BUTTON_MORE_GAMES, std::move(callback));
    item->setAnchorPoint({0.5f, 0.65f});
    // The icon's name is the product's id. Copied to the item, it reaches openMoreGames through
    // the sender, so the page opens at the product that the icon shows. Without a product the
    // button has no icon.
    if (Sprite* icon = place(*item, pickMoreGamesIcon(), {86, 90}, 2)) {
        icon->setTag(iconTag);
        item->setName(icon->getName());
    }
    addNewAppButton();
    return item;
}

MenuItem* StandardButtons::makeForParents(SenderCallback callback)
{
    const auto compose = [this](const RgbColour& tint) {
        constexpr float gap = 40;
        Node* look = Node::create();
        // Without cascading, the tint would stay on the parent node and not reach the label and
        // the picture.
        look->setCascadesColor(true);
        look->setCascadesOpacity(true);
        Label* label =
            createButtonLabel(tr["LABEL_BUTTON_FOR_PARENTS"], getFont(fonts::display), labelSize, {}, labelOffsetY);
        look->addChild(label);
        const float x = label->getContentSize().width + gap;
        const Node* picture = place(*look, Sprite::create("images/characters.png"), Vec2(x, phoneOrTablet(25, 23)));
        // The node has no size of its own, so it is worked out here. A label 200 wide puts the
        // picture at x = 240, and a picture 80 wide makes the look 320 wide and as high as the
        // picture. Without a picture the label gives the size.
        look->setContentSize(picture ? picture->getContentSize() + Size(x, 0) : label->getContentSize());
        look->setColor(tint);
        return look;
    };
    return MenuItemSpriteInOut::create(compose(colours::white), compose({150, 150, 150}), std::move(callback));
}

Label* StandardButtons::createButtonLabel(const Translator::Result& text, const std::string& fontFile, float fontSize,
                                          const Size&, float offsetY)
{
    constexpr int labelTag = 54321;
    Label* label = makeLabel(text, fontFile, fontSize, colours::white);
    label->setAlignment(HorizontalAlignment::Centre, VerticalAlignment::Centre);
    label->setAnchorPoint({0, 0});
    label->setTag(labelTag);
    label->setStroke({1, 101, 124, 255}, 6);
    label->setPosition(0, offsetY);
    return label;
}

// The label is created with offset 0, since it gets a new anchor and position here, and the offset
// goes into that. With labelOffsetY at 0, the text's middle is 2 units above the button's.
void StandardButtons::addButtonLabel(const Translator::Result& text, MenuItem* item, int z)
{
    Label* label = createButtonLabel(text, getFont(fonts::display), labelSize, item->getContentSize(), 0);
    placeAnchored(*item, label, {0.5f, 0.5f}, middleOf(*item) + Vec2(0, labelOffsetY + 2), z);
}

} // namespace zu
