#pragma once

#include "screens/framework/RecordLoading.h"
#include "screens/framework/SelectLevelScene2.h"

/// The three ways to describe the content of a `SelectLevelScene2`. All lock the levels above the current one.
namespace zu {

/// At once, from a property list; see `LevelMap::buildFromList`.
class SyncLoader : public Interface_SelectLevelLoader {
public:
    static SyncLoader* create(const std::string& list, LevelMap::LevelCallback onLevel, const std::string& imageSuffix);
    void loadResources(SelectLevelScene2* scene) override;
    bool isLoaded() override { return loaded; }
    /// From "x,y". Empty pieces are skipped, and a missing number is 0.
    static pelio2d::Vec2 strToPoint(const char* text);

private:
    std::string list;
    LevelMap::LevelCallback levelCallback;
    bool loaded = false;
};

/// From records, mostly in the background.
class AsyncLoader : public Interface_SelectLevelLoader, public RecordLoading {
public:
    static AsyncLoader* create(std::vector<ButtonInfo> buttons, std::vector<BackgroundInfo> backgrounds,
                               MenuItems extraItems, Sprites extraSprites, FlurryPic analyticsPictures,
                               const std::string& imageSuffix);
    void loadResources(SelectLevelScene2* scene) override;
    bool isLoaded() override { return loadStage > 1; }

private:
    AsyncLoader() : RecordLoading(Locking::AboveCurrentLevel) {}

    Sprites extraSprites;
};

/// At once, from scene files among five rows of mesh sprites. A button's name is its whole picture file, whose pressed
/// and locked looks are blended.
class PelioLoader : public Interface_SelectLevelLoader {
public:
    /// A file's index is its z. The limits are the scene's left limit and its content width.
    static PelioLoader* create(std::vector<std::string> sceneFiles, std::vector<ButtonInfo> buttons,
                               const pelio2d::Vec2& limits);
    void loadResources(SelectLevelScene2* scene) override;
    bool isLoaded() override { return loaded; }

private:
    static void loadTriSprites(SelectLevelScene2& scene);
    void addButtons(SelectLevelScene2& scene) const;

    std::vector<std::string> sceneFiles;
    std::vector<ButtonInfo> buttons;
    pelio2d::Vec2 limits;
    bool loaded = false;
};

} // namespace zu
