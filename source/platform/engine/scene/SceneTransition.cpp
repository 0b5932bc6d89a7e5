/*
 * Keeps an outgoing and an incoming scene alive together and passes both through the stages of
 * leaving and entering. `onEnter` starts both changes, `finish` asks the director for the next
 * scene, and `onExit` completes what `onEnter` began.
 */
#include "platform/engine/scene/SceneTransition.h"

#include "platform/engine/base/Callback.h"
#include "platform/engine/base/Director.h"
#include "platform/engine/input/EventDispatcher.h"

namespace pelio2d {

bool SceneTransition::initWithDuration(float seconds, Scene* scene)
{
    if (!Scene::init() || !PELIO_CHECK(scene != nullptr))
        return false;
    duration = seconds;
    incoming = scene;
    outgoing = Director::shared().runningScene();
    // If another transition is running, its incoming scene is the one to leave. Starting B to C
    // during A to B thus makes B the outgoing scene instead of nesting transitions.
    if (const auto* transition = dynamic_cast<SceneTransition*>(outgoing.get()))
        outgoing = transition->incoming;
    if (!outgoing)
        outgoing = Scene::create();
    sceneOrder();
    return PELIO_CHECK(incoming != outgoing);
}

void SceneTransition::finish()
{
    Director& director = Director::shared();
    // Stored for `onExit`, which runs after this; without `finish` it stays true.
    cleansOutgoing = director.cleansReplacedScene();
    // A scene that was set meanwhile takes the place of the incoming one.
    if (!director.nextScene())
        director.replaceScene(incoming);
}

void SceneTransition::onEnter()
{
    Scene::onEnter();
    Director::shared().events().setTouchesEnabled(false);
    outgoing->startExit();
    incoming->startEntrance();
}

void SceneTransition::onExit()
{
    Scene::onExit();
    Director::shared().events().setTouchesEnabled(true);
    outgoing->leave();
    if (cleansOutgoing)
        outgoing->cleanUp();
    incoming->finishEntrance();
}

// The scene visited later covers the other.
void SceneTransition::draw(Renderer& renderer, const Mat4& transform, uint32_t flags)
{
    Scene& below = incomingOnTop ? *outgoing : *incoming;
    Scene& onTop = incomingOnTop ? *incoming : *outgoing;
    below.visit(renderer, transform, flags);
    onTop.visit(renderer, transform, flags);
}

} // namespace pelio2d
