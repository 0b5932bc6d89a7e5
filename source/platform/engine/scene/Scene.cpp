/*
 * Makes a scene a world root with one default camera, and sizes it to the window once, in `init`.
 */
#include "platform/engine/scene/Scene.h"

#include "platform/engine/base/Director.h"

namespace pelio2d {

Scene* Scene::create()
{
    auto* scene = pooled(new Scene);
    return scene->init() ? scene : nullptr;
}

Scene::Scene()
{
    becomeWorldRoot();
    setIgnoresAnchor(true);
    allCameras.push_back(Ref<Camera>::adopt(new Camera));
}

bool Scene::init()
{
    setContentSize(Director::shared().windowSize());
    return true;
}

} // namespace pelio2d
