#pragma once

#include "platform/engine/base/WeakRef.h"
#include "screens/framework/LevelMap.h"
#include "ui/widgets/BackKeyController.h"

namespace zu {

class SelectLevelScene2;

/// Builds the content of a `SelectLevelScene2`, which holds it. See LevelLoaders.h.
class Interface_SelectLevelLoader : public pelio2d::Object {
public:
    /// Called once. It may go on in the background, and then opens the map itself.
    virtual void loadResources(SelectLevelScene2* scene) = 0;
    virtual bool isLoaded() = 0;

protected:
    std::string imageSuffix;
};

/// The level selection whose content comes from a loader. Its levels count from 0, and the back key leaves it.
class SelectLevelScene2 : public LevelMap, public BackKeyDelegate {
public:
    static pelio2d::Scene* scene(Interface_SelectLevelLoader* loader, BackCallback onBack, const std::string& arrow);
    using LevelMap::init;
    /// False without a loader.
    bool init(Interface_SelectLevelLoader* loader, BackCallback onBack, const std::string& arrow);

    void onEnter() override;
    void onExit() override;
    void update(float seconds) override;
    bool backPressed() override;

    /// The one on the screen, or null.
    inline static SelectLevelScene2* instance = nullptr;

private:
    pelio2d::Ref<Interface_SelectLevelLoader> loader;
};

} // namespace zu
