#include "screens/framework/RecordLoading.h"

#include "device/NativeManager.h"
#include "platform/engine/base/Director.h"
#include "platform/engine/render/TextureCache.h"
#include "screens/framework/Pictures.h"

namespace zu {

using namespace pelio2d;

namespace {

constexpr size_t earlyButtons = 4;
constexpr float leastContentWidth = 1195;
constexpr int backgroundTagStep = 1000, modelWithoutBackgroundLoading = 11;

} // namespace

RecordLoading::~RecordLoading()
{
    TextureCache::cancel(this);
}

Ref<LevelMap> RecordLoading::openMap() const
{
    const Ref<LevelMap> map = target.lock();
    return map && !map->hasLeft() ? map : Ref<LevelMap>();
}

void RecordLoading::prepare(LevelMap& map, const std::string& imageSuffix)
{
    target = &map;
    suffix = imageSuffix;
    TextureCache::removeAll();
    if (buttons.empty())
        return;
    const auto backgroundUnder = [&](size_t button) {
        const float x = buttons[std::min(button, buttons.size() - 1)].position.x;
        return size_t(std::clamp<float>(x / backgroundWidth, 0, backgrounds.size()));
    };
    const size_t last = std::max<size_t>(earlyButtons, map.isAllFinished() ? 0 : map.getCurrentLevel());
    firstEarlyBackground = backgroundUnder(last - earlyButtons);
    lastEarlyBackground = backgroundUnder(last);
}

void RecordLoading::delayedLoad()
{
    const Ref<LevelMap> map = openMap();
    if (!map)
        return;
    const bool atOnce =
        locking == Locking::None && NativeManager::shared()->getDeviceModel() == modelWithoutBackgroundLoading;
    buildEarlyButtons(*map);
    if (atOnce) {
        pendingBackgrounds = pendingButtons = 1;
        asyncLoadBackgrounds(nullptr);
        asyncLoadButtons(nullptr);
    } else {
        requestBackgrounds(*map);
        requestButtons();
    }
    if (map->isAllFinished())
        map->getContentNode().setPosition(pelio2d::Director::shared().visibleArea().getMidX(), 0);
    else
        map->moveToOpeningPosition();
    for (const Ref<MenuItem>& item : extraItems)
        map->addExtraItem(item);
}

void RecordLoading::buildEarlyButtons(LevelMap& map)
{
    const size_t end = std::max<size_t>(earlyButtons, map.isAllFinished() ? 0 : map.getCurrentLevel() + 1);
    for (size_t i = end - earlyButtons; i < std::min(end, buttons.size()); i++) {
        generateButtonWithIndex(i);
        buttons[i].built = true;
    }
}

void RecordLoading::requestBackgrounds(LevelMap& map)
{
    const auto isEarly = [this](size_t index) { return index >= firstEarlyBackground && index <= lastEarlyBackground; };
    // The decoder works in order, so the early ones arrive first.
    for (size_t i = 0; i < backgrounds.size(); i++) {
        if (backgrounds[i].built || !isEarly(i))
            continue;
        pendingEarlyBackgrounds++;
        TextureCache::load(backgrounds[i].path, this,
                           [this, i](Texture* texture) { earlyBackgroundArrived(i, texture); });
    }
    for (size_t i = 0; i < backgrounds.size(); i++) {
        if (backgrounds[i].built || isEarly(i))
            continue;
        pendingBackgrounds++;
        TextureCache::load(backgrounds[i].path, this, [this](Texture* texture) { asyncLoadBackgrounds(texture); });
    }
    // A missing picture is answered before all others, and must not have the early ones decoded on this thread.
    hasLateBackgrounds = pendingBackgrounds > 0;
    if (hasLateBackgrounds)
        pendingBackgrounds += pendingEarlyBackgrounds;
    showEarlyPart(map);
}

void RecordLoading::earlyBackgroundArrived(size_t index, Object* texture)
{
    const Ref<LevelMap> map = openMap();
    if (!map)
        return;
    generateBackgroundWithIndex(index);
    backgrounds[index].built = true;
    pendingEarlyBackgrounds--;
    showEarlyPart(*map);
    if (hasLateBackgrounds)
        asyncLoadBackgrounds(texture);
}

void RecordLoading::showEarlyPart(LevelMap& map)
{
    map.getContentNode().setVisible(pendingEarlyBackgrounds == 0);
    map.setContentWidth(std::max((lastEarlyBackground + 1) * backgroundWidth, leastContentWidth));
}

void RecordLoading::requestButtons()
{
    std::vector<std::string> looks{"", "_hover"};
    if (locking == Locking::AboveCurrentLevel)
        looks.insert(looks.end(), {"_disabled", "_disabled_hover"});
    // One more than is requested, so that a map without further buttons finishes too.
    pendingButtons = 1;
    for (const ButtonInfo& button : buttons) {
        if (button.built)
            continue;
        if (locking == Locking::None)
            logPictures(&button - buttons.data());
        pendingButtons += looks.size();
        for (const std::string& look : looks)
            TextureCache::load(button.name + look + suffix, this,
                               [this](Texture* texture) { asyncLoadButtons(texture); });
    }
    asyncLoadButtons(nullptr);
}

void RecordLoading::asyncLoadBackgrounds(Object*)
{
    const Ref<LevelMap> map = openMap();
    if (!map || --pendingBackgrounds != 0)
        return;
    for (size_t i = 0; i < backgrounds.size(); i++)
        generateBackgroundWithIndex(i);
    map->setContentWidth(backgrounds.size() * backgroundWidth);
    logLine("asyncLoadBackgrounds end");
}

void RecordLoading::asyncLoadButtons(Object*)
{
    if (!openMap() || --pendingButtons != 0 || ++loadStage <= 1)
        return;
    addAsyncButtons();
    logLine("asyncLoadButtons end");
}

void RecordLoading::generateBackgroundWithIndex(size_t index)
{
    const Ref<LevelMap> map = openMap();
    const int tag = int(index) * backgroundTagStep;
    if (!map || index >= backgrounds.size() || backgrounds[index].built || map->getContentNode().getChildByTag(tag))
        return;
    Sprite* background = spriteOrWarning(backgrounds[index].path);
    if (!background)
        return;
    backgroundWidth = background->getContentSize().width;
    background->setAnchorPoint({});
    background->setTag(tag);
    place(map->getContentNode(), background, {index * backgroundWidth, 0}, 10);
}

void RecordLoading::generateButtonWithIndex(size_t index)
{
    const Ref<LevelMap> map = openMap();
    if (!map || index >= buttons.size() || buttons[index].built || map->buttonOf(index))
        return;
    const ButtonInfo& info = buttons[index];
    const std::string normal = info.name + suffix, hover = info.name + "_hover" + suffix;
    logPictures(index);
    const bool locks = locking == Locking::AboveCurrentLevel;
    Sprite* locked = locks ? spriteOrWarning(info.name + "_disabled" + suffix) : nullptr;
    if (MenuItem* button = map->addLevelButton(int(index), info.position, spriteOrWarning(normal),
                                               spriteOrWarning(hover), locked, info.callback))
        button->setEnabled(!locks || index <= map->getCurrentLevel());
}

void RecordLoading::logPictures(size_t index) const
{
    const std::string& name = buttons[index].name;
    logLine("i=%i, normal=%s, hover=%s", int(index), (name + suffix).c_str(), (name + "_hover" + suffix).c_str());
}

void RecordLoading::addAsyncButtons()
{
    logLine("addAsyncButtons: buttons.size=%i", int(buttons.size()));
    for (size_t i = 0; i < buttons.size(); i++)
        generateButtonWithIndex(i);
    if (const Ref<LevelMap> map = openMap())
        map->pulseCurrentButton();
}

} // namespace zu
