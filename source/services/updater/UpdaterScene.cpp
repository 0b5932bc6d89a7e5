/*
 * Shows a white scene that runs the update flow for one game and then replaces itself with another
 * scene. The flow is created and started when the scene is entered, and its cancel callback leads
 * through a short delay to the replacement.
 */
#include "services/updater/UpdaterScene.h"

#include "platform/engine/actions/Actions.h"
#include "platform/engine/base/Director.h"
#include "platform/engine/scene/ColourLayer.h"
#include "services/updater/UpdaterManager.h"

namespace zu {

using namespace pelio2d;

Scene* UpdaterScene::scene(const std::string& game, SceneFactory nextScene)
{
    auto* layer = pooled(new UpdaterScene);
    if (!layer->init())
        return nullptr;
    // Both are stored before the scene can be entered, because onEnter already reads the game.
    layer->game = game;
    layer->nextScene = std::move(nextScene);
    Scene* scene = Scene::create();
    scene->addChild(layer);
    return scene;
}

void UpdaterScene::onEnter()
{
    Layer::onEnter();
    addChild(ColourLayer::create({255, 255, 255, 255}));
    UpdaterManager* flow = UpdaterManager::create(game, this, true, true, false, "");
    flow->setCallback([flow] { flow->removeFromParent(); });
    flow->setOnCancelCallback(whileAlive(this, [this] { continueToGame(); }));
    addChild(flow);
    flow->update();
}

void UpdaterScene::continueToGame()
{
    runAction(Sequence::create({Delay::create(0.2f), Call::create([this] { continueToGameAfterDelay(); })}));
}

void UpdaterScene::continueToGameAfterDelay()
{
    // The factory is called only now, so the next scene does not exist while the flow runs.
    pelio2d::Director::shared().replaceScene(nextScene());
}

} // namespace zu
