/*
 * Assembles a dialog from engine nodes: header bar, paper strewn with drawings, empty body, and a
 * menu holding the close button. The longest `init` runs the steps in a fixed order, because the
 * button goes into the menu and is measured from the dialog's size. It calls the virtual drawing
 * steps, so overrides in derived dialogs take part. The small, medium and large variants work out
 * a size and hand it to that `init`.
 */
#include "ui/dialogs/StandardDialog.h"

#include "core/Shared.h"
#include "core/Utilities.h"
#include "platform/engine/base/Director.h"
#include "platform/engine/scene/NinePatch.h"
#include "platform/engine/scene/Sprite.h"
#include "ui/dialogs/DialogTools.h"
#include "ui/widgets/ScissorNode.h"

#include <algorithm>
#include <set>

namespace zu {

using namespace pelio2d;
using DialogTools::ColoredRect;

namespace {

// Header, paper, line and drawings share `frameZ`, so among them the order of adding decides which
// covers which.
constexpr int frameZ = -1, bodyZ = 0, menuZ = 2;
constexpr FloatColour headerColour{0, 0.655f, 0.71f, 1}, lineColour{0.01f, 0.46f, 0.5f, 1}, paper{1, 1, 1, 1};

Rect visibleArea()
{
    return pelio2d::Director::shared().visibleArea();
}

/// With round corners at the top; null without the picture.
Node* roundedBar(const Size& size, const RgbColour& colour)
{
    NinePatch* bar = NinePatch::create("images/dialogs/top_bar.png", {}, {9, 9, 4.5f, 2.5f});
    if (bar) {
        bar->setContentSize(size);
        bar->setColor(colour);
    }
    return bar;
}

template <class Dialog>
StandardDialog* createSized(DialogSystem::CloseButtonType type)
{
    auto* dialog = pooled(new Dialog);
    return dialog->init(type) ? dialog : nullptr;
}

} // namespace

StandardDialog* StandardDialog::create(const Size& size, CloseButtonType type, float headerHeight)
{
    auto* dialog = pooled(new StandardDialog);
    return dialog->init(size, type, headerHeight) ? dialog : nullptr;
}

bool StandardDialog::init(const Size& size, CloseButtonType type, float headerHeight)
{
    setContentSize(size);
    setAnchorPoint({0.5f, 0.5f});
    menu = place(*this, Menu::create(), {}, menuZ);
    generateGraphics(size, headerHeight);
    generateCloseButton(size, type);
    return true;
}

void StandardDialog::generateGraphics(const Size& size, float headerHeight)
{
    // On a phone a dialog of 840 x 582 gets a header 90 high, which leaves a body of 840 x 492.
    if (headerHeight == defaultHeaderHeight)
        headerHeight = phoneOrTablet(90.f, 72.f);
    const Size headerSize(size.width, headerHeight), bodySize(size.width, size.height - headerHeight);
    const auto add = [this](Node* part, float y, int z) {
        part->setAnchorPoint({0, 0});
        return place(*this, part, {0, y}, z);
    };

    const bool isNarrow = size.width < visibleArea().size.width;
    Node* roundHeader = isNarrow ? roundedBar(headerSize, colours::teal) : nullptr;
    header = add(roundHeader ? roundHeader : ColoredRect::create(headerSize, headerColour), bodySize.height, frameZ);
    // Follows the header that was really made, not `isNarrow`: without the picture both parts
    // become plain rectangles.
    Node* background =
        add(roundHeader ? roundedBar(bodySize, colours::white) : ColoredRect::create(bodySize, paper), 0, frameZ);
    if (roundHeader) {
        // Upside down, its round corners are the dialog's lower ones.
        background->setAnchorPoint({1, 1});
        // The half turn goes round the anchor point. With the upper right corner held at the
        // dialog's origin the sheet swings back over its own area; held by its lower left corner
        // it would land outside, below and to the left.
        background->setRotation(180);
    }
    add(ColoredRect::create({size.width, phoneOrTablet(3.f, 2.f)}, lineColour), bodySize.height, frameZ);
    generateBackground(bodySize);

    body = add(Node::create(), 0, bodyZ);
    body->setContentSize(bodySize);
}

void StandardDialog::generateBackground(const Size& bodySize)
{
    constexpr int drawings = 26, gap = 20, jitter = 20;
    constexpr float border = 10;
    const auto drawing = [](int number) {
        return Sprite::create("images/dialogs/lineart/" + std::to_string(number) + ".png");
    };

    ScissorNode* pattern = place(*this, ScissorNode::create(), {border, border}, frameZ);
    pattern->setContentSize(bodySize - Size(2 * border, 2 * border));
    const Sprite* first = drawing(1);
    if (!first)
        return;
    // The first drawing sets the square grid for all 26: one of 100 x 80 gives cells of 120.
    // Without it the pattern stays empty.
    const float cell = std::max(first->getContentSize().width, first->getContentSize().height) + gap;
    for (const Vec2& point :
         DialogTools::RandomGridGenerator::createGrid(pattern->getContentSize(), {cell, cell}, jitter))
        place(*pattern, drawing(std::rand() % drawings + 1), point);
}

void StandardDialog::generateCloseButton(const Size& size, CloseButtonType type)
{
    const bool isCross = type == CloseButtonType::Cross;
    const std::string glyph = isCross ? "\uF00D" : "\uF053";
    const float inset = isCross ? phoneOrTablet(43.f, 35.f) : phoneOrTablet(46.f, 37.5f);
    const float fontSize = isCross ? phoneOrTablet(80.f, 60.f) : phoneOrTablet(70.f, 50.f);
    closeButton = MenuItemText::create(
        glyph, [this](Object*) { onCloseButton(); }, fontSize, colours::white, fonts::icons);
    if (!closeButton)
        return;
    closeButton->setName("close");
    closeButton->setSelectedFontColor(colours::grey);
    if (!isCross && Shared::isRtlActive())
        closeButton->setScale(-1, 1);
    // A cross sits on the right and a chevron on the left; right-to-left reading swaps both. On a
    // phone, a cross in an 840 x 582 dialog lands at (797, 539).
    const bool isRight = isCross != Shared::isRtlActive();
    place(*menu, closeButton, {isRight ? size.width - inset : inset, size.height - inset});
}

void StandardDialog::onCloseButton()
{
    // The callback may drop the last other reference to this dialog, and `close` still has to run
    // on a living object. The callback is copied too, so it may replace or clear
    // `closeButtonAction` while it runs.
    const Ref<StandardDialog> alive(this);
    if (const auto callback = closeButtonAction)
        callback();
    close();
}

void StandardDialog::moveToCentre(float below)
{
    const Rect area = visibleArea();
    // With 640 visible, a dialog of 600 and 200 below it, the scale is 640 / 800 = 0.8. The dialog
    // is then 480 high and moves up by 80, so it fills 160 to 640 and the hanging part 0 to 160.
    // The scale never exceeds 1.
    const float scale = std::min(1.f, area.size.height / (getContentSize().height + below));
    setScale(scale);
    setPosition(area.centre() + Vec2(0, scale * below / 2));
}

Label* StandardDialog::addTitle(const Translator::Result& title, float fontSize)
{
    return place(*header, makeLabel(title, getFont(fonts::display), fontSize, colours::white), middleOf(*header));
}

bool StandardDialog::useSystemFont(const std::string& language)
{
    static const std::set<std::string> languages{"zh", "ru", "ja", "ar", "th", "vi", "he", "hi", "uk", "ko"};
    return languages.count(language);
}

StandardDialog* StandardDialogSmall::create(CloseButtonType type)
{
    return createSized<StandardDialogSmall>(type);
}

bool StandardDialogSmall::init(CloseButtonType type)
{
    return init(phoneOrTablet(Size(700, 451), Size(670, 435)), type);
}

StandardDialog* StandardDialogMedium::create(CloseButtonType type)
{
    return createSized<StandardDialogMedium>(type);
}

bool StandardDialogMedium::init(CloseButtonType type)
{
    return init(phoneOrTablet(Size(840, 582), Size(800, 600)), type);
}

StandardDialog* StandardDialogLarge::create(CloseButtonType type)
{
    return createSized<StandardDialogLarge>(type);
}

float StandardDialogLarge::fitHeight(float distance)
{
    constexpr float header = 90;
    const float full = pelio2d::Director::shared().windowSize().height;
    // Only what lies under the header shrinks, hence 90 off both heights. With 590 visible of 690,
    // a distance of 120 becomes 120 * 500 / 600 = 100. Tablets keep the distance.
    return isPhone() ? distance * (visibleArea().size.height - header) / (full - header) : distance;
}

bool StandardDialogLarge::init(CloseButtonType type)
{
    moveToCentre();
    return init(visibleArea().size, type);
}

} // namespace zu
