/*
 * Moves the running scene's first camera vertically when the keyboard appears for a field, and
 * centres it on the visible area when the keyboard goes; without a running scene nothing happens.
 */
#include "core/UniversalTextFieldEventHandler.h"

#include "core/Shared.h"
#include "platform/engine/base/Director.h"
#include "platform/engine/scene/Scene.h"

#include <cmath>

namespace zu {

using namespace pelio2d;

void UniversalTextFieldEventHandler::handleEvent(Object* sender, TextField::EventType event)
{
    constexpr float aboveMiddle = 100;
    Scene* scene = pelio2d::Director::shared().runningScene();
    if (!scene)
        return;
    Camera& camera = *scene->cameras().front();
    const Rect visible = pelio2d::Director::shared().visibleArea();

    if (auto* field = dynamic_cast<Node*>(sender); field && event == TextField::EventType::KeyboardShown) {
        const float half = visible.size.height / 2;
        // The field's height as a whole number: with a half of 384 and a field at 150 it is 150,
        // and the camera goes to 50.
        const float y = std::trunc(std::trunc(half) - (half - Shared::getAbsolutePosition(field).y));
        scene->stopActions();
        camera.setPosition(camera.getPosition().x, y - aboveMiddle);
    } else if (event == TextField::EventType::KeyboardDetached) {
        scene->stopActions();
        camera.setPosition(visible.centre());
    }
}

} // namespace zu
