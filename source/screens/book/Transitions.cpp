/*
 * Changes scenes by a page turn or a slide. For the turn, onEnter() hands the moving scene to the
 * grid and runs the action on it, draw() paints the resting scene with the grid over it, and
 * finished() ends both the drawing of the grid and the transition.
 */
#include "screens/book/Transitions.h"

#include "platform/engine/actions/Actions.h"
#include "platform/engine/base/Director.h"
#include "screens/book/PageTurn.h"
#include "ui/widgets/CallFunc.h"

using namespace pelio2d;

TransitionPageTurn::TransitionPageTurn() : grid(PageTurn::makeGrid(Director::shared().visibleArea().origin)) {}

TransitionPageTurn* TransitionPageTurn::create(float seconds, Scene* scene, bool back)
{
    auto* transition = pooled(new TransitionPageTurn);
    return transition->initWithDuration(seconds, scene, back) ? transition : nullptr;
}

bool TransitionPageTurn::initWithDuration(float seconds, Scene* scene, bool turnsBack)
{
    back = turnsBack;
    return initWithDuration(seconds, scene);
}

void TransitionPageTurn::onEnter()
{
    SceneTransition::onEnter();
    grid->setTarget(back ? incoming : outgoing);
    // Sets the first frame's shape before the action's first update: gone for a turn back, flat
    // for a turn forward.
    PageTurn::update(*grid, back ? 1 : 0);
    grid->enter();
    PageTurn* turn = PageTurn::create(duration);
    grid->runAction(Sequence::create({back ? turn->reverse() : turn, zu::CallFunc::create([this] { finished(); })}));
}

void TransitionPageTurn::finished()
{
    // Set before finish(), so that any later draw shows the incoming scene without the grid.
    isFinished = true;
    finish();
}

void TransitionPageTurn::onExit()
{
    // The grid isn't a child, so its scene and its exit have to be handled here by hand.
    grid->setTarget(nullptr);
    grid->leave();
    SceneTransition::onExit();
}

void TransitionPageTurn::draw(Renderer& renderer, const Mat4& transform, uint32_t flags)
{
    (back && !isFinished ? outgoing : incoming)->visit(renderer, transform, flags);
    if (!isFinished)
        grid->visit(renderer, transform, flags);
}

template <int direction>
float TransitionSlideIn<direction>::distance() const
{
    return direction * (Director::shared().visibleArea().size.width - overlap);
}

// distance() is defined in this source file, so both directions are instantiated here; another one
// would fail to link.
template class TransitionSlideIn<1>;
template class TransitionSlideIn<-1>;
