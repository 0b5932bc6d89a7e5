#pragma once

#include "platform/engine/base/Director.h"
#include "platform/engine/input/EventDispatcher.h"
#include "platform/engine/scene/Scene.h"

#include <gtest/gtest.h>

namespace pelio2d {

/// The director without a view, with frames of a sixtieth of a second and an empty scene that runs.
class DirectorFixture : public testing::Test {
protected:
    DirectorFixture()
    {
        director.setFixedStep(1 / 60.);
        show(scene);
    }

    void TearDown() override
    {
        director.resume();
        director.resumeMainScheduler();
        show(Scene::create());
    }

    void show(Scene* next)
    {
        director.replaceScene(next);
        director.runFrame();
    }

    void runFrames(int count)
    {
        while (count--)
            director.runFrame();
    }

    /// Without a view, pixels of the frame are design units with y down.
    void touch(TouchPhase phase, float x, float y, int finger = 0)
    {
        director.events().touches(phase, {{finger, x, director.windowSize().height - y}});
    }

    Director& director = Director::shared();
    const Ref<Scene> scene = Scene::create();
};

} // namespace pelio2d
