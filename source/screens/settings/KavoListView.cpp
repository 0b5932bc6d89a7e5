#include "screens/settings/KavoListView.h"

#include "core/Report.h"
#include "platform/engine/scene/NinePatch.h"
#include "screens/settings/SettingsParts.h"
#include "ui/widgets/Mirroring.h"

namespace zu {

using namespace pelio2d;

KavoScrollViewBar* KavoScrollViewBar::create(ListView* parent, ScrollDirection direction)
{
    auto* bar = pooled(new KavoScrollViewBar(parent, direction));
    return bar->init() ? bar : nullptr;
}

KavoScrollViewBar::KavoScrollViewBar(ListView* parent, ScrollDirection direction) : ScrollBar(parent, direction)
{
    if (!parent)
        ZU_REPORT("Parent scroll view must not be null!");
    if (direction == ScrollDirection::Both)
        ZU_REPORT("Illegal scroll direction for scroll bar!");
    displayOpacity = 255;
}

bool KavoScrollViewBar::init()
{
    Node* ball = isPhone()
                     ? NinePatch::create("images/settings/scroll_ball_language_mobile.png", {}, {35, 34, 2, 2})
                     : NinePatch::create("images/settings/scroll_ball_language_tablet.png", {}, {11.5f, 14.5f, 2, 2});
    if (!ball)
        return ScrollBar::init();
    initWithBody(ball);
    return true;
}

KavoListView* KavoListView::create()
{
    return createAndInit<KavoListView>();
}

void KavoListView::initScrollBar()
{
    constexpr int barZ = 2;
    if (direction() != ScrollDirection::Horizontal && !verticalBar)
        addProtectedChild(verticalBar = KavoScrollViewBar::create(this, ScrollDirection::Vertical), barZ);
    if (direction() != ScrollDirection::Vertical && !horizontalBar)
        addProtectedChild(horizontalBar = KavoScrollViewBar::create(this, ScrollDirection::Horizontal), barZ);
}

void KavoListView::handleMoveLogic(Touch& touch)
{
    Vec2 now, before;
    if (!movePoints(touch, now, before))
        return;
    Vec2 delta = now - before;
    if (isNearBar(touch)) {
        const float view = getContentSize().height, content = innerContainer()->getContentSize().height;
        logLine("Content height: %f, inner height: %f", view, content);
        delta.y *= -content / view;
    }
    scrollChildren(delta);
    recordMove(touch);
}

bool KavoListView::isNearBar(const Touch& touch) const
{
    constexpr float reach = 30;
    return direction() == ScrollDirection::Vertical && verticalBar &&
           mirrored(touch.location() - toWorld(verticalBar->getPosition())).x > -reach;
}

} // namespace zu
