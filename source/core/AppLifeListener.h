#pragma once

namespace zu {

/// Receives life-cycle events from its construction to its destruction. Often a second base beside an engine
/// class.
class AppLifeListener {
public:
    AppLifeListener();
    AppLifeListener(const AppLifeListener&) : AppLifeListener() {}
    AppLifeListener& operator=(const AppLifeListener&) { return *this; }
    virtual ~AppLifeListener();

    virtual void applicationDidFinishLaunching() {}
    virtual void applicationDidEnterBackground() {}
    virtual void applicationWillEnterForeground() {}
    virtual void clearGLResource() {}
    virtual void reinitGLResource() {}
};

} // namespace zu
