/*
 * Keeps one list of listeners for the process and calls the same virtual method on each in turn.
 * Listeners enter and leave through their own constructor and destructor; leaving blanks the slot,
 * which is erased once no broadcast runs.
 */
#include "core/AppLifeController.h"

#include "platform/engine/base/Callback.h"

#include <algorithm>

namespace zu {

AppLifeListener::AppLifeListener()
{
    AppLifeController::get().addListener(this);
}

AppLifeListener::~AppLifeListener()
{
    AppLifeController::get().removeListener(this);
}

AppLifeController& AppLifeController::get()
{
    // Never destroyed: static listeners leave after everything else.
    static auto* controller = new AppLifeController;
    return *controller;
}

void AppLifeController::removeListener(AppLifeListener* listener)
{
    std::replace(listeners.begin(), listeners.end(), listener, static_cast<AppLifeListener*>(nullptr));
    sweep();
}

void AppLifeController::tell(void (AppLifeListener::*event)())
{
    broadcasts++;
    // Index and size are read afresh each turn, because a listener added during a call may
    // reallocate the vector.
    for (size_t i = 0; i < listeners.size(); i++)
        if (AppLifeListener* listener = listeners[i])
            pelio2d::guarded("A listener of the application's life", [&] { (listener->*event)(); });
    broadcasts--;
    sweep();
}

void AppLifeController::sweep()
{
    if (broadcasts == 0)
        listeners.erase(std::remove(listeners.begin(), listeners.end(), nullptr), listeners.end());
}

} // namespace zu
