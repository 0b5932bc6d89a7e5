/*
 * Runs a level map whose content is supplied by a loader. `init` keeps the loader and passes the
 * map to it, then opens the map itself only if the loader has already finished. The back key is
 * taken on entering and released on leaving, and pressing it does the same as the back button.
 */
#include "screens/framework/SelectLevelScene2.h"

#include "device/KLocalytics.h"
#include "ui/widgets/KeyLayer.h"

namespace zu {

using namespace pelio2d;

Scene* SelectLevelScene2::scene(Interface_SelectLevelLoader* loader, BackCallback onBack, const std::string& arrow)
{
    auto* map = pooled(new SelectLevelScene2);
    return map->init(loader, std::move(onBack), arrow) ? map->wrapInScene() : nullptr;
}

bool SelectLevelScene2::init(Interface_SelectLevelLoader* value, BackCallback onBack, const std::string& arrow)
{
    constexpr Vec2 whileLoading(-1500, 0);
    if (!value || !init())
        return false;
    loader = value;
    arrowPath = arrow;
    takeLevelFromProgress();
    initMenus();
    // Must come before `loadResources`: the loader may open the map, and moving the content
    // afterwards would undo its position.
    contentNode->setPosition(whileLoading);
    loader->loadResources(this);
    addHomeButton(std::move(onBack));
    if (loader->isLoaded()) {
        open();
        pulse(buttonOf(currentLevel), 1.05f, 0.95f);
    }
    return true;
}

void SelectLevelScene2::onEnter()
{
    instance = this;
    LevelMap::onEnter();
    KLocalytics::screenFlow("Level Select");
    KLocalytics::runTimeEvent();
    takeKeys(this, KeyLayer::Scene);
}

void SelectLevelScene2::onExit()
{
    LevelMap::onExit();
    if (instance == this)
        instance = nullptr;
    releaseKeys(this);
}

void SelectLevelScene2::update(float seconds)
{
    LevelMap::update(seconds);
    if (!allFinished && loader->isLoaded())
        updateArrow();
}

bool SelectLevelScene2::backPressed()
{
    backButtonCallback();
    return true;
}

} // namespace zu
