/*
 * Fills a level selection scene from a property list, from records, or from scene files laid among
 * mesh sprites. Creating a loader just stores the description; building starts when loadResources
 * receives the scene. The list and scene file loaders finish within that call and set their flag
 * last, while the record loader hands over to RecordLoading, which raises loadStage once the
 * button textures are in.
 */
#include "screens/framework/LevelLoaders.h"

#include "platform/engine/scene/ColourLayer.h"
#include "platform/engine/scene/SceneFile.h"
#include "screens/framework/Pictures.h"
#include "ui/effects/SpriteWithBlend.h"
#include "ui/effects/TriSprite.h"

#include <cstring>

namespace zu {

using namespace pelio2d;

namespace {

// The z is 6 minus the number that begins the name, so the rows overlap in a fixed order: "2_3"
// has z 4 and "5_1" has z 1.
constexpr struct {
    const char* name;
    Vec2 position;
    int z;
} meshes[] = {{"1_1", {1439.019f, 0}, 5}, {"1_2", {1891.568f, 0}, 5}, {"1_3", {2588.592f, 0}, 5},
              {"1_4", {2943.657f, 0}, 5}, {"1_5", {3504.239f, 0}, 5}, {"2_1", {0, 0}, 4},
              {"2_2", {2321.202f, 0}, 4}, {"2_3", {2775, 0}, 4},      {"2_4", {4166.187f, 0}, 4},
              {"3_1", {0, 0}, 3},         {"3_2", {1995.993f, 0}, 3}, {"3_3", {3368.203f, 10}, 3},
              {"4", {1589.578f, 10}, 2},  {"5_1", {0, 33.929f}, 1},   {"5_2", {1436.859f, 0}, 1}};

Sprite* blended(const std::string& file, const BlendMode& mode)
{
    SpriteWithBlend* sprite = SpriteWithBlend::create(file);
    if (sprite)
        sprite->setBlendMode(mode);
    return sprite;
}

} // namespace

SyncLoader* SyncLoader::create(const std::string& list, LevelMap::LevelCallback onLevel, const std::string& imageSuffix)
{
    auto* loader = pooled(new SyncLoader);
    loader->list = list;
    loader->levelCallback = std::move(onLevel);
    loader->imageSuffix = imageSuffix;
    return loader;
}

void SyncLoader::loadResources(SelectLevelScene2* scene)
{
    scene->setLevelCallback(levelCallback);
    scene->buildFromList(list, imageSuffix, strToPoint);
    loaded = true;
}

// With "120,45", atof stops at the comma and gives 120, and what follows the comma gives 45. ",,7"
// becomes (7, 0), since nothing is left for y. The text must not be null.
Vec2 SyncLoader::strToPoint(const char* text)
{
    const char* x = text + std::strspn(text, ",");
    const char* afterX = x + std::strcspn(x, ",");
    return Vec2(std::atof(x), std::atof(afterX + std::strspn(afterX, ",")));
}

AsyncLoader* AsyncLoader::create(std::vector<ButtonInfo> buttons, std::vector<BackgroundInfo> backgrounds,
                                 MenuItems extraItems, Sprites extraSprites, FlurryPic analyticsPictures,
                                 const std::string& imageSuffix)
{
    auto* loader = pooled(new AsyncLoader);
    loader->buttons = std::move(buttons);
    loader->backgrounds = std::move(backgrounds);
    loader->extraItems = std::move(extraItems);
    loader->extraSprites = std::move(extraSprites);
    loader->analyticsPictures = std::move(analyticsPictures);
    loader->imageSuffix = imageSuffix;
    // asyncLoadButtons raises the stage when its count runs out, and builds the remaining buttons
    // if the result is above 1. From 0, the first completion would be ignored.
    loader->loadStage = 1;
    return loader;
}

void AsyncLoader::loadResources(SelectLevelScene2* scene)
{
    // The target must be set first, because delayedLoad does nothing without an open map.
    prepare(*scene, imageSuffix);
    for (const Ref<Sprite>& sprite : extraSprites)
        scene->getContentNode().addChild(sprite);
    delayedLoad();
}

PelioLoader* PelioLoader::create(std::vector<std::string> sceneFiles, std::vector<ButtonInfo> buttons,
                                 const Vec2& limits)
{
    auto* loader = pooled(new PelioLoader);
    loader->sceneFiles = std::move(sceneFiles);
    loader->buttons = std::move(buttons);
    loader->limits = limits;
    return loader;
}

void PelioLoader::loadResources(SelectLevelScene2* scene)
{
    StopWatch watch;
    watch.start();
    loadTriSprites(*scene);
    logLine("TRISPRITE LOADING TIME: %f", watch.getTime() / 1000.0);

    // Scene files share the z range of the meshes: the second file, at z 1, is level with the "5_"
    // row.
    for (size_t i = 0; i < sceneFiles.size(); i++)
        place(scene->getContentNode(), SceneFile::read(sceneFiles[i]), {}, int(i));
    addButtons(*scene);
    scene->setLeftLimit(limits.x);
    scene->setContentWidth(limits.y);
    logLine("SELECT SCENE LOADING TIME: %f", watch.getTime() / 1000.0);
    loaded = true;
}

void PelioLoader::loadTriSprites(SelectLevelScene2& scene)
{
    // A child of the scene and not of the content node, so it stays put while the content moves.
    scene.addChild(ColourLayer::create({121, 231, 237, 255}), -10);
    for (const auto& mesh : meshes)
        place(scene.getContentNode(), TriSprite::create(std::string("TriSprites/") + mesh.name + ".tri", 1),
              mesh.position, mesh.z);
}

void PelioLoader::addButtons(SelectLevelScene2& scene) const
{
    const BlendOverlay pressed(FloatColour(0.4f, 0.1f, 0.1f, 1));
    const BlendDesaturate locked(1);
    // The index serves as the level, so levels count from 0: with a current level of 2, buttons 0
    // to 2 are enabled and the rest are locked.
    for (size_t i = 0; i < buttons.size(); i++) {
        const ButtonInfo& info = buttons[i];
        if (MenuItem* button =
                scene.addLevelButton(int(i), info.position, spriteOrWarning(info.name), blended(info.name, pressed),
                                     blended(info.name, locked), info.callback, 10))
            button->setEnabled(i <= scene.getCurrentLevel());
    }
}

} // namespace zu
