#include "ui/widgets/TransitionReplaceScene.h"

#include "platform/engine/actions/Actions.h"
#include "ui/widgets/CallFunc.h"

namespace zu {

using namespace pelio2d;

namespace {

constexpr int runningTag = 333;
constexpr auto newSceneTimer = "setNewScene";

} // namespace

TransitionReplaceScene* TransitionReplaceScene::create(float seconds, Scene* incoming)
{
    auto* transition = pooled(new TransitionReplaceScene);
    return transition->initWithDuration(seconds, incoming) ? transition : nullptr;
}

void TransitionReplaceScene::onEnter()
{
    // The base class would switch touches off and let the incoming scene enter at once.
    Scene::onEnter();
    setTag(runningTag);
    outgoing->startExit();
    incoming->setVisible(false);
    runAction(Sequence::create({Show::create(), Delay::create(duration), CallFunc::create([this] { callback(); }),
                                Call::create([this] { finish(); })}));
}

void TransitionReplaceScene::onExit()
{
    // Replaced during the delay, it must not leave a hidden scene behind.
    incoming->setVisible(true);
    SceneTransition::onExit();
}

void TransitionReplaceScene::callback()
{
    incoming->setVisible(true);
    incoming->startEntrance();
}

void TransitionReplaceScene::finish()
{
    incoming->setVisible(true);
    for (Scene* scene : {incoming.get(), outgoing.get()}) {
        scene->setPosition(0, 0);
        scene->setScale(1);
        scene->setRotation(0);
    }
    schedule(newSceneTimer, 0, [this](float seconds) { setNewScene(seconds); });
}

void TransitionReplaceScene::setNewScene(float)
{
    unschedule(newSceneTimer);
    SceneTransition::finish();
    outgoing->setVisible(true);
}

} // namespace zu
