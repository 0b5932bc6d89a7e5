/*
 * Builds a level map along one of two paths, chosen by the `scene` overload. The list path builds
 * its content and opens the map inside `init`. The record path only stores the records there, and
 * `onEnter` then starts the loading through `delayedLoad`. Both paths share the menus, the home
 * button and `instance`, which is set on entering and cleared on leaving.
 */
#include "screens/framework/SelectLevelScene.h"

#include "core/Shared.h"
#include "device/KLocalytics.h"
#include "platform/package/Log.h"
#include "ui/widgets/TouchableNode.h"
#include "ui/widgets/TouchableSpriteWithCallbacks.h"

#include <cstring>

namespace zu {

using namespace pelio2d;

Scene* SelectLevelScene::scene(const std::string& list, unsigned level, LevelCallback onLevel, BackCallback onBack)
{
    auto* map = pooled(new SelectLevelScene);
    return map->init(list, level, std::move(onLevel), std::move(onBack)) ? map->wrapInScene() : nullptr;
}

Scene* SelectLevelScene::scene(const std::string& list, LevelCallback onLevel, BackCallback onBack)
{
    // With 4 of 20 levels finished the map opens at 5. With all 20 finished the sum would be 21,
    // so the minimum keeps it at 20.
    const int level = std::min(Shared::getNumberOfFinishedLevel() + 1, Shared::getNumberOfLevelsCount());
    return scene(list, level, std::move(onLevel), std::move(onBack));
}

Scene* SelectLevelScene::scene(std::vector<ButtonInfo> buttons, std::vector<BackgroundInfo> backgrounds,
                               MenuItems extraItems, const Sprites& sprites, BackCallback onBack, const char* arrow,
                               FlurryPic analyticsPictures, const std::string& imageSuffix, int loadStage)
{
    auto* map = pooled(new SelectLevelScene);
    // The suffix must be there before `init`, which hands it on to `prepare`.
    map->setImageSuffix(imageSuffix);
    map->loadStage = loadStage;
    const bool ready = map->init(std::move(buttons), std::move(backgrounds), std::move(extraItems), sprites,
                                 std::move(onBack), arrow, std::move(analyticsPictures));
    return ready ? map->wrapInScene() : nullptr;
}

bool SelectLevelScene::init(const std::string& list, unsigned level, LevelCallback onLevel, BackCallback onBack)
{
    init();
    setLevelCallback(std::move(onLevel));
    currentLevel = level;
    // The last level stays the current one when it is finished: only the progress tells the two apart.
    const unsigned last = Shared::getNumberOfLevelsCount();
    // With 20 levels, level 20 counts as finished only if the progress is 20 too. Level 21 counts
    // as finished whatever the progress says.
    allFinished = level > last || (level == last && Shared::getNumberOfFinishedLevel() >= int(last));
    initMenus();
    initScreenConfig(list);
    addHomeButton(std::move(onBack));
    open();
    return true;
}

bool SelectLevelScene::init(std::vector<ButtonInfo> buttonRecords, std::vector<BackgroundInfo> backgroundRecords,
                            MenuItems items, const Sprites& sprites, BackCallback onBack, const char* arrow,
                            FlurryPic pictures)
{
    init();
    // Tells `onEnter` to start the loading. The list path leaves it false, because its content is
    // already built by then.
    isAsynchronous = true;
    buttons = std::move(buttonRecords);
    backgrounds = std::move(backgroundRecords);
    extraItems = std::move(items);
    analyticsPictures = std::move(pictures);
    // A string must not be constructed from a null pointer, so a null arrow becomes an empty path.
    arrowPath = arrow ? arrow : "";
    takeLevelFromProgress();
    prepare(*this, imageSuffix);
    initMenus();
    for (const Ref<Sprite>& sprite : sprites)
        contentNode->addChild(sprite, 101);
    addHomeButton(std::move(onBack));
    return true;
}

void SelectLevelScene::onEnter()
{
    instance = this;
    LevelMap::onEnter();
    KLocalytics::runTimeEvent();
    if (isAsynchronous)
        delayedLoad();
    for (size_t i = 0; i < analyticsPictures.positions.size(); i++)
        generateFlurry(i);
}

void SelectLevelScene::generateFlurry(size_t index)
{
    const FlurryPic& pictures = analyticsPictures;
    // The lists come from the caller and may differ in length, so the shortest decides. With three
    // positions but two sizes, index 2 is logged and skipped.
    if (index >= std::min({pictures.sizes.size(), pictures.positions.size(), pictures.flags.size()}))
        return logWarning("The analytics picture %zu of the level map is incomplete", index);
    if (pictures.flags[index] && index <= currentLevel)
        return;
    TouchableNode* area = TouchableNode::create({}, {});
    area->setContentSize(pictures.sizes[index]);
    // The area lies over the buttons, so it must let their touches through.
    area->setSwallowsTouches(false);
    place(*contentNode, area, pictures.positions[index], 99999);
}

void SelectLevelScene::onExit()
{
    LevelMap::onExit();
    // In a transition the next one has entered already.
    if (instance == this)
        instance = nullptr;
}

void SelectLevelScene::update(float seconds)
{
    LevelMap::update(seconds);
    updateArrow();
}

Sprite* SelectLevelScene::makeArrow() const
{
    return TouchableSpriteWithCallbacks::create(arrowPath, {}, {});
}

void SelectLevelScene::backButtonCallback()
{
    // Once leaving has begun, no level or extra item should be picked any more.
    levelMenu->setEnabled(false);
    extraMenu->setEnabled(false);
    LevelMap::backButtonCallback();
}

Vec2 SelectLevelScene::strToPoint(const char* text)
{
    const char* comma = std::strchr(text, ',');
    // `atof` stops at the comma, so "12.5,40" gives (12.5, 40) and "12" gives (12, 0). The text
    // must not be null.
    return Vec2(std::atof(text), comma ? std::atof(comma + 1) : 0);
}

} // namespace zu
