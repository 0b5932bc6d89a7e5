/*
 * Connects the host's life cycle to the book. A maker registered while the library loads creates
 * the application, the launch runs the start order, and later calls go on to the director, the
 * life controller and the sounds.
 */
#include "app/BookApplication.h"

#include "app/StartOrder.h"
#include "core/AppLifeController.h"
#include "platform/engine/base/Director.h"
#include "platform/package/Log.h"
#include "sound/SoundsController.h"

#include <chrono>
#include <exception>
#include <memory>

using namespace pelio2d;
using zu::AppLifeController;

namespace {

/// Before every other object of the library, so that the start of the interpreter counts too.
__attribute__((init_priority(101))) const std::chrono::steady_clock::time_point loadingTime =
    std::chrono::steady_clock::now();

} // namespace

void BookApplication::install()
{
    setMaker([](JNIEnv*) -> Application* {
        logTagged(LogPriority::Debug, "app", "The book is loaded");
        static std::unique_ptr<BookApplication> application;
        // The new application is constructed before `reset` destroys an earlier one. The pointer
        // returned is good until the maker runs again.
        application.reset(new BookApplication);
        return application.get();
    });
}

GlAttributes BookApplication::glAttributes()
{
    GlAttributes attributes;
    attributes.red = attributes.green = attributes.blue = attributes.alpha = 8;
    attributes.depth = 24;
    attributes.stencil = 8;
    return attributes;
}

bool BookApplication::didLaunch()
{
    try {
        zu::launch();
    } catch (const std::exception& error) {
        // An exception ends here and becomes false for the host; its text names the step that
        // failed.
        logTagged(LogPriority::Error, "app", "The book cannot start: %s", error.what());
        return false;
    }
    const std::chrono::duration<double, std::milli> sinceLoading = std::chrono::steady_clock::now() - loadingTime;
    logTagged(LogPriority::Debug, "app", "Ready for the first scene %.0f ms after loading", sinceLoading.count());
    return true;
}

void BookApplication::didEnterBackground()
{
    // The loop stops before the controller is told, and `willEnterForeground` goes the other way:
    // controller first, then the loop.
    Director::shared().stopLoop();
    Director::shared().pause();
    AppLifeController::applicationDidEnterBackground();
}

void BookApplication::willEnterForeground()
{
    AppLifeController::applicationWillEnterForeground();
    Director::shared().startLoop();
    Director::shared().resume();
    zu::SoundsController::shared()->resumeBackgroundMusic();
}

// Whoever made GL objects of his own makes them anew.

void BookApplication::glLost()
{
    AppLifeController::clearGLResource();
}

void BookApplication::glRecreated()
{
    AppLifeController::reinitGLResource();
}

void BookApplication::willQuit()
{
    // `Final` also finalises the interpreter, so the book cannot be launched again in this
    // process.
    zu::shutDown(zu::Shutdown::Final);
}

namespace {

// The comma expression gives the constant a value, so that `install` runs during static
// initialisation.
[[maybe_unused]] const bool isInstalled = (BookApplication::install(), true);

} // namespace
