#pragma once

#include "core/KeyDelegate.h"
#include "platform/engine/input/Listener.h"
#include "platform/engine/scene/Sprite.h"

#include <vector>

namespace zu {

/// Offers every released key to the delegates, the highest priority first, until one handles it.
///
/// Delegates may leave while a key is offered, and are then skipped. Nothing behind the controller hears of the key,
/// handled or not. GL thread.
class KeyController : public pelio2d::Object {
public:
    static KeyController& shared();

    /// Enables the delegate. Among equal priorities the first one added is asked first.
    void addDelegate(KeyDelegate* delegate, int priority);
    /// Every occurrence.
    void removeDelegate(KeyDelegate* delegate);

    void keyClicked(int code, pelio2d::Event& event);
    /// Whether a delegate handled the key. Enter arrives as the centre key.
    bool onClick(int code);

    /// The pulsing marker of what the keys have chosen. The caller places it.
    static pelio2d::Sprite* createFocus();

private:
    KeyController();
    ~KeyController() override;

    pelio2d::Ref<pelio2d::KeyListener> listener;
    /// In the order in which they are asked.
    std::vector<KeyDelegate*> delegates;
};

} // namespace zu
