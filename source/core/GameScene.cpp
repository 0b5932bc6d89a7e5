/*
 * Ties the scene's stay on stage to the day's play time: entering starts the count and the
 * updates, leaving stops both, and each update passes `timeOut` to the check.
 */
#include "core/GameScene.h"

#include "core/Chain.h"
#include "platform/package/Log.h"

namespace zu {

void GameScene::updateCallback(Callback first)
{
    // Entering the stage sets `timeOut` anew, so a call made before `onEnter` has no effect.
    timeOut = chain(std::move(first), AccountServices::current().goToMenu());
}

void GameScene::onEnter()
{
    Layer::onEnter();
    timeOut = AccountServices::current().goToMenu();
    PlayTimeServices::current().run();
    startUpdates();
}

void GameScene::onEnterTransitionDidFinish()
{
    Layer::onEnterTransitionDidFinish();
    // The play scene that this one replaces has just left, and stopped the count.
    PlayTimeServices::current().run();
}

void GameScene::onExit()
{
    constexpr int millisecondsPerMinute = 60000;
    stopUpdates();
    PlayTimeServices::current().stop();
    // Whole minutes, rounded down: 90000 ms left are logged as 1.
    pelio2d::logLine("TIMER: %i m", PlayTimeServices::current().time() / millisecondsPerMinute);
    Layer::onExit();
}

void GameScene::pause()
{
    stopUpdates();
}

void GameScene::resume()
{
    // Stopping first lets a resume without an earlier pause begin from the same state.
    stopUpdates();
    startUpdates();
}

void GameScene::update(float)
{
    PlayTimeServices& playTime = PlayTimeServices::current();
    if (playTime.isActive())
        playTime.checkTimeout("level", timeOut, {});
}

} // namespace zu
