#pragma once

#include "core/AppLifeListener.h"

#include <vector>

namespace zu {

/// Sends life-cycle events to every listener, in the order of their construction.
///
/// Listeners may add, remove and destroy themselves and others meanwhile: a removed one gets nothing, a new one is
/// still reached. GL thread.
class AppLifeController {
public:
    static AppLifeController& get();

    void addListener(AppLifeListener* listener) { listeners.push_back(listener); }
    /// Every occurrence.
    void removeListener(AppLifeListener* listener);

    void sendApplicationDidFinishLaunching() { tell(&AppLifeListener::applicationDidFinishLaunching); }
    void sendApplicationDidEnterBackground() { tell(&AppLifeListener::applicationDidEnterBackground); }
    void sendApplicationWillEnterForeground() { tell(&AppLifeListener::applicationWillEnterForeground); }
    void sendClearGLResource() { tell(&AppLifeListener::clearGLResource); }
    void sendReinitGLResource() { tell(&AppLifeListener::reinitGLResource); }

    static void applicationDidFinishLaunching() { get().sendApplicationDidFinishLaunching(); }
    static void applicationDidEnterBackground() { get().sendApplicationDidEnterBackground(); }
    static void applicationWillEnterForeground() { get().sendApplicationWillEnterForeground(); }
    static void clearGLResource() { get().sendClearGLResource(); }
    static void reinitGLResource() { get().sendReinitGLResource(); }

private:
    void tell(void (AppLifeListener::*event)());
    void sweep();

    /// Whoever leaves during a broadcast stays as a null until the outermost one has ended, so that places hold.
    std::vector<AppLifeListener*> listeners;
    int broadcasts = 0;
};

} // namespace zu
