/*
 * Routes typed text, deletions, key presses and changes of the keyboard's height to the one
 * attached TextReceiver. The host and the event dispatcher call in here; the receiver is looked up
 * in one shared state and called inside guarded, and text or deletions go nowhere while none is
 * attached. A change of height is announced at once and confirmed by a timer once the keyboard has
 * arrived or gone. A keyboard that has gone ends the editing.
 */
#include "platform/engine/input/Keyboard.h"

#include "platform/engine/base/Callback.h"
#include "platform/engine/base/Director.h"
#include "platform/engine/base/Host.h"
#include "platform/engine/base/Scheduler.h"
#include "platform/engine/input/KeyCode.h"

#include <cmath>
#include <set>

namespace pelio2d {

namespace {

struct State {
    TextReceiver* receiver = nullptr;
    /// Of the on-screen keyboard, in pixels.
    float height = 0;
    /// They went down while a text was edited.
    std::set<int> typedKeys;
    std::function<void(int)> heightSlot;
};

// Never destroyed: receivers detach themselves when they die.
State& state()
{
    static State& only = *new State;
    return only;
}

void open(bool on)
{
    if (Host* host = Host::current())
        host->showKeyboard(on);
}

void tell(void (TextReceiver::*notice)(const KeyboardNotice&), float height, float seconds)
{
    if (TextReceiver* receiver = state().receiver)
        guarded("A keyboard notice", [&] { (receiver->*notice)({height, seconds}); });
}

} // namespace

TextReceiver::~TextReceiver()
{
    // detach sends no notice, so no virtual function is called on an object whose derived part is
    // already destroyed.
    Keyboard::detach(*this);
}

TextReceiver* Keyboard::receiver()
{
    return state().receiver;
}

void Keyboard::attach(TextReceiver& receiver)
{
    if (state().receiver != &receiver) {
        // The old receiver hears this before it is replaced. Replacing it here, not through
        // detach, asks for no closing of the on-screen keyboard between two fields.
        tell(&TextReceiver::keyboardDidHide, 0, 0);
        state().receiver = &receiver;
        if (state().height > 0)
            tell(&TextReceiver::keyboardWillShow, state().height, 0);
    }
    open(true);
}

void Keyboard::detach(TextReceiver& receiver)
{
    if (state().receiver != &receiver)
        return;
    state().receiver = nullptr;
    open(false);
}

void Keyboard::endEditing()
{
    TextReceiver* const receiver = state().receiver;
    tell(&TextReceiver::keyboardDidHide, 0, 0);
    // The notice may have detached or destroyed the receiver, or attached another. Then the
    // pointers differ and the old one is not touched.
    if (receiver && state().receiver == receiver)
        detach(*receiver);
}

bool Keyboard::takeKey(int code, bool pressed)
{
    if (code == KeyCode::Back)
        return false;
    TextReceiver* const receiver = state().receiver;
    // Return may end the editing before it is released.
    const bool wasTyped = state().typedKeys.erase(code) > 0;
    if (!pressed)
        return receiver || wasTyped;
    if (!receiver)
        return false;
    // Noted before the receiver hears of it: when Return ends the editing in keyPressed, its
    // release is still claimed though no receiver is left.
    state().typedKeys.insert(code);
    guarded("A key", [&] { receiver->keyPressed(code); });
    return true;
}

void Keyboard::type(const std::string& text)
{
    if (TextReceiver* receiver = state().receiver)
        guarded("Typed text", [&] { receiver->insertText(text.data(), text.size()); });
}

void Keyboard::erase()
{
    if (TextReceiver* receiver = state().receiver)
        guarded("A deletion", [&] { receiver->deleteBackward(); });
}

void Keyboard::setHeight(float pixels, float seconds)
{
    const bool shows = pixels > 0, showed = std::exchange(state().height, pixels) > 0;
    // Called through a copy, so the function may replace itself through onHeight while it runs.
    if (const auto slot = state().heightSlot)
        guarded("The keyboard's height", [&] { slot(int(std::lround(pixels))); });
    // A phone may report its layout before the keyboard has opened, which ends nothing.
    if (!shows && !showed)
        return;
    tell(shows ? &TextReceiver::keyboardWillShow : &TextReceiver::keyboardWillHide, pixels, seconds);

    Scheduler& services = Director::shared().services();
    services.addTimer(&state(), "arrival", seconds, [=](float) {
        Director::shared().services().removeAll(&state());
        shows ? tell(&TextReceiver::keyboardDidShow, pixels, seconds) : endEditing();
    });
}

void Keyboard::onHeight(std::function<void(int)> function)
{
    state().heightSlot = std::move(function);
}

} // namespace pelio2d
