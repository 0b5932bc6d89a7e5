/*
 * Passes a released back key to registered delegates, one after the other, until one returns true
 * from backPressed. The list is kept sorted and is read from its end, so the last enabled delegate
 * is asked first, and isFirst looks from the same side. Delegates remove themselves on
 * destruction.
 */
#include "ui/widgets/BackKeyController.h"

#include "core/Report.h"
#include "platform/engine/base/Director.h"
#include "platform/engine/input/EventDispatcher.h"
#include "platform/engine/input/KeyCode.h"

#include <algorithm>

namespace zu {

using namespace pelio2d;

BackKeyDelegate::~BackKeyDelegate()
{
    BackKeyController::shared().removeDelegate(this);
}

bool BackKeyDelegate::backPressed()
{
    ZU_REPORT("BackKeyController: backPressed is not overrided in delegate");
    return false;
}

BackKeyController& BackKeyController::shared()
{
    // It is never deleted, so the listener's captured pointer stays valid, and delegates destroyed
    // at exit can still call removeDelegate.
    static auto* controller = new BackKeyController;
    return *controller;
}

BackKeyController::BackKeyController()
{
    KeyListener* listener = KeyListener::create();
    listener->released = [this](int code, Event& event) { keyBackClicked(code, event); };
    pelio2d::Director::shared().events().add(listener, 1);
}

void BackKeyController::addDelegate(BackKeyDelegate* delegate, int priority)
{
    delegate->setKeypadPriority(priority);
    delegate->setBackKeyEnabled(true);
    // Inserted in front and sorted stably, a newcomer stays before those that compare equal to it.
    // As the list is read backwards, the older of two equals is asked first.
    delegates.insert(delegates.begin(), delegate);
    std::stable_sort(delegates.begin(), delegates.end(), BackKeyDelegate::Compare);
}

void BackKeyController::removeDelegate(BackKeyDelegate* delegate)
{
    delegates.erase(std::remove(delegates.begin(), delegates.end(), delegate), delegates.end());
}

bool BackKeyController::isFirst(const BackKeyDelegate* delegate) const
{
    const auto first = std::find_if(delegates.rbegin(), delegates.rend(),
                                    [](const BackKeyDelegate* one) { return one->getBackKeyEnabled(); });
    return first != delegates.rend() && *first == delegate;
}

void BackKeyController::keyBackClicked(int code, Event& event)
{
    if (code != KeyCode::Back)
        return;
    // The event ends here even if no delegate handles the key.
    event.stopPropagation();
    gotoBack();
}

void BackKeyController::gotoBack()
{
    // This walks a copy, since backPressed may add or remove delegates.
    for (BackKeyDelegate* delegate : std::vector(delegates.rbegin(), delegates.rend())) {
        // An earlier delegate may have destroyed this one, so the pointer must be found in the
        // live list before it is used.
        const bool isThere = std::count(delegates.begin(), delegates.end(), delegate);
        if (isThere && delegate->getBackKeyEnabled() && delegate->backPressed())
            return;
    }
}

} // namespace zu
