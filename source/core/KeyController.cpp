/*
 * Passes released keys from the engine's dispatcher to a list of delegates. The listener calls
 * `keyClicked`, which ends the event's journey and leaves the choice of delegate to `onClick`. The
 * list is kept sorted when delegates are added, so that offering a key is a plain walk from front
 * to back. It holds bare pointers, so a delegate has to be removed before it is destroyed.
 */
#include "core/KeyController.h"

#include "platform/engine/actions/Actions.h"
#include "platform/engine/base/Director.h"
#include "platform/engine/input/EventDispatcher.h"
#include "platform/engine/input/KeyCode.h"

#include <algorithm>

namespace zu {

using namespace pelio2d;

bool KeyDelegate::keyPressed(int code)
{
    if (code != exitKey)
        return false;
    pelio2d::Director::shared().end();
    return true;
}

KeyController& KeyController::shared()
{
    static auto* controller = new KeyController;
    return *controller;
}

KeyController::KeyController() : listener(KeyListener::create())
{
    listener->released = [this](int code, Event& event) { keyClicked(code, event); };
    // After the back-key chain, which listens at 1.
    pelio2d::Director::shared().events().add(listener, 2);
}

KeyController::~KeyController()
{
    pelio2d::Director::shared().events().remove(listener);
}

void KeyController::addDelegate(KeyDelegate* delegate, int priority)
{
    // The priority counts at the moment of sorting. A later `setKeypadPriority` moves nothing
    // until the next delegate is added.
    delegate->setKeypadPriority(priority);
    delegate->setKeyEnabled(true);
    const auto higher = [](const KeyDelegate* one, const KeyDelegate* other) {
        // The arguments are swapped to sort downwards: priorities 1, 5, 3 become 5, 3, 1.
        return KeyDelegate::Compare(other, one);
    };
    delegates.push_back(delegate);
    std::stable_sort(delegates.begin(), delegates.end(), higher);
}

void KeyController::removeDelegate(KeyDelegate* delegate)
{
    // The delegate's own enabled flag stays as it is.
    delegates.erase(std::remove(delegates.begin(), delegates.end(), delegate), delegates.end());
}

void KeyController::keyClicked(int code, Event& event)
{
    event.stopPropagation();
    onClick(code);
}

bool KeyController::onClick(int code)
{
    if (code == KeyCode::Enter)
        code = KeyCode::Centre;
    // Walks a copy, because a delegate may add or remove others in `keyPressed`, which would
    // invalidate the iterators of the list itself. One added meanwhile waits for the next key.
    for (KeyDelegate* delegate : std::vector(delegates)) {
        const bool isThere = std::count(delegates.begin(), delegates.end(), delegate);
        if (isThere && delegate->getKeyEnabled() && delegate->keyPressed(code))
            return true;
    }
    return false;
}

Sprite* KeyController::createFocus()
{
    Sprite* focus = Sprite::create("images/focus.png");
    if (!focus)
        return nullptr;
    constexpr float beat = 0.4f;
    focus->setAnchorPoint({0.25f, 0.9f});
    // Grows to 1.2 and shrinks back, 0.8 seconds for a whole pulse.
    focus->runAction(RepeatForever::create(Sequence::create({ScaleTo::create(beat, 1.2f), ScaleTo::create(beat, 1)})));
    return focus;
}

} // namespace zu
