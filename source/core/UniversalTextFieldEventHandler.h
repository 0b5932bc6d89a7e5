#pragma once

#include "platform/engine/widgets/TextField.h"

namespace zu {

/// Keeps a text field in sight above the on-screen keyboard, by moving the camera of the running scene.
struct UniversalTextFieldEventHandler {
    UniversalTextFieldEventHandler() = delete;

    /// For `TextField::onEvent`. Both movements also stop the scene's own actions.
    static void handleEvent(pelio2d::Object* sender, pelio2d::TextField::EventType event);
};

} // namespace zu
