/*
 * Slides both scenes to the right by the same distance with the same easing, so they move as one
 * strip. The end of the outgoing scene's action finishes the transition.
 */
#include "platform/engine/scene/SlideInFromLeft.h"

#include "platform/engine/actions/Actions.h"
#include "platform/engine/base/Director.h"
#include "platform/engine/base/WeakRef.h"

namespace pelio2d {

float SlideInFromLeft::distance() const
{
    return Director::shared().windowSize().width - overlap;
}

void SlideInFromLeft::initScenes()
{
    // With a width of 480 the scene starts at -479.5, so its right edge covers the outgoing
    // scene's first half unit.
    incoming->setPosition(-distance(), 0);
}

IntervalAction* SlideInFromLeft::action()
{
    return MoveBy::create(duration, {distance(), 0});
}

void SlideInFromLeft::onEnter()
{
    SceneTransition::onEnter();
    initScenes();
    incoming->runAction(Eased::create(action(), PowerOut(2)));
    outgoing->runAction(
        Sequence::create({Eased::create(action(), PowerOut(2)), Call::create(whileAlive(this, [this] { finish(); }))}));
}

void SlideInFromLeft::onExit()
{
    // Both scenes outlive the transition, so neither may keep a running move or a shifted
    // position.
    for (const Ref<Scene>& scene : {incoming, outgoing}) {
        scene->stopActions();
        scene->setPosition(0, 0);
    }
    SceneTransition::onExit();
}

} // namespace pelio2d
