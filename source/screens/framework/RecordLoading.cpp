/*
 * Fills a level map from button and background records, starting with what the opening view
 * passes. After prepare, delayedLoad builds a few buttons and requests the backgrounds along the
 * glide, in rounds, with the content hidden. Once none of those is missing, the map opens and the
 * rest is requested. Counters of pending textures decide when a stage is complete, and built flags
 * keep early records from being handled twice. The stages give up when the map is gone or has been
 * left.
 */
#include "screens/framework/RecordLoading.h"

#include "device/NativeManager.h"
#include "platform/engine/base/Director.h"
#include "platform/engine/render/TextureCache.h"
#include "screens/framework/Pictures.h"

namespace zu {

using namespace pelio2d;

namespace {

// Enough for LevelMap::opening, which needs the current button and the one two before it, or
// button 3 for the first levels.
constexpr size_t earlyButtons = 4;
constexpr float leastContentWidth = 1195;
constexpr int backgroundTagStep = 1000, modelWithoutBackgroundLoading = 11;

} // namespace

RecordLoading::~RecordLoading()
{
    // The texture callbacks hold a plain pointer to this object, so none may arrive after it is
    // gone.
    TextureCache::cancel(this);
}

Ref<LevelMap> RecordLoading::openMap() const
{
    // The target does not keep the map alive. The returned reference does, for as long as the
    // caller's step lasts.
    const Ref<LevelMap> map = target.lock();
    return map && !map->hasLeft() ? map : Ref<LevelMap>();
}

void RecordLoading::prepare(LevelMap& map, const std::string& imageSuffix)
{
    target = &map;
    suffix = imageSuffix;
    TextureCache::removeAll();
}

void RecordLoading::delayedLoad()
{
    const Ref<LevelMap> map = openMap();
    if (!map)
        return;
    const bool atOnce =
        locking == Locking::None && NativeManager::shared()->getDeviceModel() == modelWithoutBackgroundLoading;
    buildEarlyButtons(*map);
    for (const Ref<MenuItem>& item : extraItems)
        map->addExtraItem(item);
    if (!atOnce)
        return requestEarlyBackgrounds(*map);
    // A count of 1 makes each direct call below act as the arrival of the last texture. The
    // backgrounds set the content's width, which open needs.
    pendingBackgrounds = pendingButtons = 1;
    asyncLoadBackgrounds(nullptr);
    asyncLoadButtons(nullptr);
    map->open();
}

void RecordLoading::buildEarlyButtons(LevelMap& map)
{
    // For level 9 this builds buttons 6 to 9; for level 1, or when all levels are finished,
    // buttons 0 to 3. The loop also stops at the end of the records.
    const size_t end = std::max<size_t>(earlyButtons, map.isAllFinished() ? 0 : map.getCurrentLevel() + 1);
    for (size_t i = end - earlyButtons; i < std::min(end, buttons.size()); i++) {
        generateButtonWithIndex(i);
        // Set after the call, which skips built records. It is set even if the picture is missing,
        // so the button is not requested again later.
        buttons[i].built = true;
    }
}

// Works out which backgrounds the screen shows between the start and the end of the glide. With a
// width of 1000, a screen from 0 to 1024 and a glide from -1500 to -2500 over ten backgrounds,
// these are 1 to 3. Each round uses the width learned from the pictures of the round before, and
// the map opens when a round has nothing left to request.
void RecordLoading::requestEarlyBackgrounds(LevelMap& map)
{
    const Rect visible = pelio2d::Director::shared().visibleArea();
    // The content will be held between its ends, also where the level's button is close to one.
    const float least = std::min(visible.getMaxX() - backgrounds.size() * backgroundWidth, 0.f);
    const LevelMap::Opening opening = map.opening();
    // The braces matter: minmax of a list returns values, while with two arguments it would return
    // references to temporaries that are already gone. clamp needs least to be at most 0, which
    // the min above ensures.
    const auto [left, right] =
        std::minmax({std::clamp(opening.start, least, 0.f), std::clamp(opening.end, least, 0.f)});
    const auto backgroundAt = [this](float x) { return size_t(std::max(x / backgroundWidth, 0.f)); };
    const size_t end = std::min(backgroundAt(visible.getMaxX() - left) + 1, backgrounds.size());
    for (size_t i = backgroundAt(visible.getMinX() - right); i < end; i++) {
        if (backgrounds[i].built)
            continue;
        pendingEarlyBackgrounds++;
        TextureCache::load(backgrounds[i].path, this, [this, i](Texture*) { earlyBackgroundArrived(i); });
    }
    // While the content is hidden, the map ignores touches and shows no arrow.
    map.getContentNode().setVisible(pendingEarlyBackgrounds == 0);
    if (pendingEarlyBackgrounds > 0)
        return;
    // The width covers just the backgrounds up to the end of the glide, so the view is not limited
    // by ones still to come. It must be set before open checks the bounds.
    map.setContentWidth(std::max(end * backgroundWidth, leastContentWidth));
    map.open();
    requestLateBackgrounds();
    requestButtons();
}

void RecordLoading::earlyBackgroundArrived(size_t index)
{
    const Ref<LevelMap> map = openMap();
    if (!map)
        return;
    generateBackgroundWithIndex(index);
    // Also set when the picture could not be made. Otherwise the next round would request it
    // again, without end.
    backgrounds[index].built = true;
    // Narrower backgrounds than expected leave a gap, so it looks again.
    if (--pendingEarlyBackgrounds == 0)
        requestEarlyBackgrounds(*map);
}

void RecordLoading::requestLateBackgrounds()
{
    for (const BackgroundInfo& background : backgrounds) {
        if (background.built)
            continue;
        // Counted per request, so that the last arrival starts the building of all late
        // backgrounds together.
        pendingBackgrounds++;
        TextureCache::load(background.path, this, [this](Texture* texture) { asyncLoadBackgrounds(texture); });
    }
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
        // With locking, 6 buttons still to build add 24 to the initial 1. The call after the loop
        // takes that 1 away, so the count cannot reach 0 before all requests are made.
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
    // The texture itself is not used; its arrival just counts. The pictures are made from their
    // paths afterwards.
    if (!map || --pendingBackgrounds != 0)
        return;
    for (size_t i = 0; i < backgrounds.size(); i++)
        generateBackgroundWithIndex(i);
    // Relies on equal widths, as backgroundWidth holds that of the last background made.
    map->setContentWidth(backgrounds.size() * backgroundWidth);
    logLine("asyncLoadBackgrounds end");
}

void RecordLoading::asyncLoadButtons(Object*)
{
    // The order of the conditions matters: the stage rises when the last texture is in, and not
    // with each one.
    if (!openMap() || --pendingButtons != 0 || ++loadStage <= 1)
        return;
    addAsyncButtons();
    logLine("asyncLoadButtons end");
}

void RecordLoading::generateBackgroundWithIndex(size_t index)
{
    const Ref<LevelMap> map = openMap();
    const int tag = int(index) * backgroundTagStep;
    // Late backgrounds do not get the built flag, so the tag shows whether one is already there.
    if (!map || index >= backgrounds.size() || backgrounds[index].built || map->getContentNode().getChildByTag(tag))
        return;
    Sprite* background = spriteOrWarning(backgrounds[index].path);
    if (!background)
        return;
    // Replaces the expected width. If 1000 was expected and the picture is 900 wide, background 2
    // goes to 1800.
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
    // The index becomes the button's level, so the records must be in level order from 0. Without
    // locking, each button is enabled.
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
    // The current button may have been there since the early stage, but it starts to pulse when
    // the others are in place.
    if (const Ref<LevelMap> map = openMap())
        map->pulseCurrentButton();
}

} // namespace zu
