#pragma once

#include "platform/engine/scene/ColourLayer.h"

#include <string>

namespace pelio2d {
class Scene;
}

/// The first scene: white, while scripts and the document engine start, and shortly after that the book.
class SplashScene : public pelio2d::ColourLayer {
public:
    static pelio2d::Scene* scene();
    static SplashScene* create();
    /// Replaces the running scene by a new menu. Also the way back from everywhere: the reset of progress, an account's
    /// change, the end of the day's play time.
    static void goToMenu();

    bool init() override;

private:
    void showFailure(const std::string& reason);
};
