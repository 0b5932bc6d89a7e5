#pragma once

#include "platform/engine/base/Application.h"

namespace desktop {

/// Tries the engine: a scene that moves and answers to touches.
class Demonstration : public pelio2d::Application {
public:
    bool didLaunch() override;
    void didEnterBackground() override;
    void willEnterForeground() override;
};

} // namespace desktop
