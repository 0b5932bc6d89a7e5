#pragma once

#include "core/KeyController.h"
#include "platform/engine/base/Director.h"
#include "platform/engine/input/EventDispatcher.h"
#include "ui/widgets/BackKeyController.h"

#include <type_traits>

namespace zu {

/// Who is asked first for a key, from the bottom up: whatever covers the screen gets the keys.
namespace KeyLayer {
enum : int {
    Scene = -4,
    ProfileChooser,
    ContextMenu,
    Introduction,
    /// The lowest one. Each has the layer above the dialog that it covers, and so has a parental gate.
    Dialog = 1,
    /// A web view lies above everything that is drawn. While a gate hides it, it takes no keys.
    WebPage = 1'000'000,
    Video
};
} // namespace KeyLayer

/// Registers for the back key, and for the others if the object can receive them. What it covers is no longer pressed
/// or edited.
template <class Receiver>
void takeKeys(Receiver* receiver, int layer)
{
    pelio2d::Director::shared().events().endInput();
    BackKeyController::shared().addDelegate(receiver, layer);
    if constexpr (std::is_base_of_v<KeyDelegate, Receiver>)
        KeyController::shared().addDelegate(receiver, layer);
}

template <class Receiver>
void releaseKeys(Receiver* receiver)
{
    BackKeyController::shared().removeDelegate(receiver);
    if constexpr (std::is_base_of_v<KeyDelegate, Receiver>)
        KeyController::shared().removeDelegate(receiver);
}

} // namespace zu
