#include "screens/settings/GameplayTimerHelpDialog.h"

#include "core/Utilities.h"
#include "screens/settings/SettingsAnalyticsController.h"
#include "screens/settings/SettingsParts.h"
#include "ui/widgets/Mirroring.h"

namespace zu {

using namespace pelio2d;

GameplayTimerHelpDialog* GameplayTimerHelpDialog::create()
{
    SettingsAnalyticsController::getInstance()->hintUsed();
    if (isPhone())
        return GameplayTimerHelpDialogMobile::create();
    return GameplayTimerHelpDialogTablet::create();
}

Size GameplayTimerHelpDialog::addQuestionMark(float size, const Vec2& anchor)
{
    Label* mark = place(*this, makeGlyph(glyphs::help, size, colours::white), {});
    orientQuestionMark(*mark, anchor);
    return mark->getContentSize();
}

void GameplayTimerHelpDialog::addText(float size, float margin, const Vec2& offset)
{
    const float width = bubble->getContentSize().width - margin;
    place(*bubble, makeLabel(tr["LABEL_TIMER_LONG_DESC"], getFont(fonts::body), size, colours::text, width),
          middleOf(*bubble) + offset);
}

GameplayTimerHelpDialogMobile* GameplayTimerHelpDialogMobile::create()
{
    return createAndInit<GameplayTimerHelpDialogMobile>();
}

bool GameplayTimerHelpDialogMobile::init()
{
    constexpr Size size(786, 336);
    const Size mark = addQuestionMark(90, {1, 0.5f});
    addBubble(size, {1.025f, ltrOrRtl(0.52f, 0.48f)}, {-20 - mark.width, 0});
    addArrow({ltrOrRtl(size.width, 2.f), size.height / 2}, ltrOrRtl(270, 90));
    addText(30, 150, {-22.5f, 0});
    return true;
}

GameplayTimerHelpDialogTablet* GameplayTimerHelpDialogTablet::create()
{
    return createAndInit<GameplayTimerHelpDialogTablet>();
}

bool GameplayTimerHelpDialogTablet::init()
{
    constexpr Size size(451, 200);
    const Size mark = addQuestionMark(35, {0, 0});
    addBubble(size, {0.244f, -0.15f}, {mark.width / 2, 25 + mark.height / 2});
    addArrow(mirrored({110, 0}, size.width), 0);
    addText(19, 100, {0, -10});
    return true;
}

} // namespace zu
