#pragma once

#include "platform/engine/input/TextReceiver.h"

#include <functional>
#include <string>

namespace pelio2d {

/// Passes typed text to the `TextReceiver` that is attached. On a phone it opens the on-screen keyboard; on the desktop
/// real keys type, and the host may pretend a height.
class Keyboard {
public:
    /// One receiver at a time: a new one detaches the old. The same one again brings back a keyboard that was closed.
    static void attach(TextReceiver& receiver);
    /// Nothing when another one is attached.
    static void detach(TextReceiver& receiver);
    static TextReceiver* receiver();
    /// Detaches whoever is attached, who hears that the keyboard is gone.
    static void endEditing();

    /// From the event dispatcher. True for a key that belongs to the text that is edited, from its press to its
    /// release.
    static bool takeKey(int code, bool pressed);

    /// From the host.
    static void type(const std::string& text);
    static void erase();
    static void setHeight(float pixels, float seconds);

    /// One slot, for the book's native manager: the height in pixels, 0 when closed.
    static void onHeight(std::function<void(int)> function);
};

} // namespace pelio2d
