/*
 * Shows a white layer while the document engine starts, then moves on to the menu. init() starts
 * the engine before it queues anything, so a failure leaves the layer standing with the reason on
 * it and no change of scene. The static goToMenu() needs no splash layer, which is why other
 * screens can use it as well.
 */
#include "screens/book/SplashScene.h"

#include "core/Shared.h"
#include "device/KLocalytics.h"
#include "device/NativeManager.h"
#include "pages/FolioGlue.h"
#include "platform/engine/actions/Actions.h"
#include "platform/engine/scene/Scene.h"
#include "platform/engine/text/TextLabel.h"
#include "platform/package/Log.h"
#include "screens/book/MenuScene.h"

#include <exception>

using namespace pelio2d;

Scene* SplashScene::scene()
{
    SplashScene* layer = create();
    if (!layer)
        return nullptr;
    Scene* scene = Scene::create();
    scene->addChild(layer);
    return scene;
}

SplashScene* SplashScene::create()
{
    auto* layer = pooled(new SplashScene);
    return layer->init() ? layer : nullptr;
}

bool SplashScene::init()
{
    constexpr ByteColour white{255, 255, 255, 255};
    if (!initWithColour(white))
        return false;
    try {
        // Called for the start-up alone; the result isn't used.
        FolioGlue::instance();
    } catch (const std::exception& error) {
        logTagged(LogPriority::Error, "pages", "The pages cannot start: %s", error.what());
        showFailure(error.what());
        // Still a success for the caller: with false, create() would return null and nobody would
        // see the reason.
        return true;
    }
    zu::KLocalytics::screenFlow("SplashScene");
    zu::KLocalytics::tagEvent("Splash Screen Started");
    constexpr float seconds = 0.2f;
    runAction(Sequence::create({Delay::create(seconds), Call::create(goToMenu)}));
    return true;
}

void SplashScene::showFailure(const std::string& reason)
{
    constexpr float size = 28, margin = 100;
    const Size stage = getContentSize();
    // A package that is damaged may lack its fonts too.
    constexpr auto systemFont = "";
    // The text keeps 100 free on both sides: a stage 1024 wide leaves it 824.
    TextLabel* label = TextLabel::create(reason, systemFont, size, {stage.width - 2 * margin, 0});
    if (!label)
        return;
    label->setFillColor({60, 60, 60, 255});
    label->setPosition(stage.width / 2, stage.height / 2);
    addChild(label);
}

void SplashScene::goToMenu()
{
    zu::NativeManager::shared()->replaceScene(MenuScene::scene(), 1);
}
