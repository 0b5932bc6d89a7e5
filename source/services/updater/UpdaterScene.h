#pragma once

#include "platform/engine/scene/Layer.h"
#include "platform/engine/scene/Scene.h"

namespace zu {

/// A white scene for a product to show before its first one. It runs the automatic update flow, and then moves on.
class UpdaterScene : public pelio2d::Layer {
public:
    using SceneFactory = std::function<pelio2d::Scene*()>;

    static pelio2d::Scene* scene(const std::string& game, SceneFactory nextScene);

    void onEnter() override;
    void continueToGame();
    void continueToGameAfterDelay();

private:
    std::string game;
    SceneFactory nextScene;
};

} // namespace zu
