#include "screens/settings/GameplayTimerSettingsComponent.h"

#include "core/Utilities.h"
#include "platform/engine/scene/NinePatch.h"
#include "screens/settings/GameplayTimerHelpDialog.h"
#include "screens/settings/SettingsParts.h"
#include "screens/settings/TimerSettingsDialog.h"
#include "services/playtime/GameplayTimer.h"
#include "services/playtime/TimerLook.h"
#include "ui/widgets/MenuItemToggle.h"

namespace zu {

using namespace pelio2d;

namespace {

constexpr float inset = 15;

/// With room for a finger on both sides.
MenuItem* switchState(const std::string& file)
{
    Sprite* picture = spriteOrStandIn(file, {90, 50});
    Node* area = Node::create();
    area->setContentSize(picture->getContentSize() + Size(200, 0));
    placeAnchored(*area, picture, {0.5f, 0}, {middleOf(*area).x, 0});
    return SpriteMenuItem::create(area, area, nullptr, {});
}

} // namespace

GameplayTimerSettingsComponent* GameplayTimerSettingsComponent::create(const Size& size,
                                                                       TimerSettingsDialogTablet* owner)
{
    return createAndInit<GameplayTimerSettingsComponent>(size, owner);
}

void GameplayTimerSettingsComponent::addFooter(StandardDialog& dialog, TimerSettingsDialogTablet* owner)
{
    constexpr int beneathFrame = -2;
    constexpr float visibleHeight = 62;
    const Size size(dialog.getContentSize().width, 71);
    Node* footer = placeAnchored(dialog, Node::create(), {0, 1}, {0, 10}, beneathFrame);
    footer->setContentSize(size);
    if (NinePatch* bar = NinePatch::create("images/dialogs/top_bar.png", {}, {9, 9, 4.5f, 2.5f})) {
        bar->setColor(colours::orange);
        bar->setContentSize(size);
        // Upside down, its round corners are the lower ones.
        bar->setRotation(180);
        placeAnchored(*footer, bar, {1, 1}, {});
    }
    footer->addChild(create(size, owner));
    dialog.moveToCentre(visibleHeight);
}

bool GameplayTimerSettingsComponent::init(const Size& size, TimerSettingsDialogTablet* dialog)
{
    setContentSize(size);
    owner = dialog;
    Menu* menu = place(*this, Menu::create(), {}, 10);

    const Vec2 start = mirrored({inset, inset}, size.width), anchor = mirroredAnchor({0, 0});
    helpItem = makeGlyphButton("timer-help", glyphs::help, 35, colours::white, [this](Object*) { showHelp(); });
    orientQuestionMark(*place(*menu, helpItem.get(), start), {0, 0});

    Label* caption = makeLabel(tr["LABEL_TIMER_LIMIT"], getFont(fonts::bodyBold), 20, {254, 254, 254});
    placeAnchored(*this, caption, anchor, start + Vec2(helpItem->getContentSize().width + 15, 5) * ltrOrRtl(1, -1));

    auto* toggle = MenuItemToggleInOut::createWithTarget(
        [this](Object*) { buttonStateCallback(); },
        {switchState("images/settings/switch_timer_on.png"), switchState("images/settings/switch_timer_off.png")});
    toggle->setName("timer");
    const bool isOn = GameplayTimer::getInstance()->isActive();
    toggle->setSelectedIndex(isOn ? 0 : 1);
    placeAnchored(*menu, toggle, anchor, start + mirrored({caption->getContentSize().width + 5, -5}));

    initLabel(size);
    showMinutes(isOn);
    return true;
}

void GameplayTimerSettingsComponent::initLabel(const Size& size)
{
    const std::string text = remainingMinutes(ltrOrRtl(WordOrder::NumberFirst, WordOrder::UnitFirst)).getText();
    const Vec2 end = mirrored({size.width - inset, inset}, size.width), anchor = mirroredAnchor({1, 0});
    minutesLabel = placeAnchored(*this, makeLabel(text, getFont(fonts::display), 33, colours::white), anchor, end);
    clockLabel = placeAnchored(*this, makeClockGlyph(33), anchor, end);
}

void GameplayTimerSettingsComponent::showMinutes(bool on)
{
    minutesLabel->setVisible(on);
    clockLabel->setVisible(on);
    clockLabel->setPosition(minutesLabel->getPosition() -
                            mirrored({minutesLabel->getBoundingBox().size.width + 10, 0}));
}

void GameplayTimerSettingsComponent::refreshTimer()
{
    removeAllChildren();
    init(getContentSize(), nullptr);
}

void GameplayTimerSettingsComponent::buttonStateCallback()
{
    GameplayTimer& timer = *GameplayTimer::getInstance();
    const bool on = !timer.isActive();
    timer.setTimer(on, timer.getDefaultTime());
    minutesLabel->setString(remainingMinutes().getText());
    showMinutes(on);
    if (on)
        TimerSettingsDialog::showTimerSettings(this);
    else if (owner)
        owner->close();
}

void GameplayTimerSettingsComponent::showHelp()
{
    GameplayTimerHelpDialog::create()->openAt(*helpItem);
}

void GameplayTimerSettingsComponent::onEnter()
{
    Layer::onEnter();
    setTouchMode(TouchMode::OneByOne);
    setTouchEnabled(true);
}

void GameplayTimerSettingsComponent::onExit()
{
    setTouchEnabled(false);
    Layer::onExit();
}

} // namespace zu
