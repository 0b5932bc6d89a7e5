/*
 * Leads the one application object through its life: creation, launch, frames, background,
 * foreground and the loss of the GL context. A maker must be set before create, and create must
 * succeed before launch. Calls into the application are guarded, so what it throws becomes a log
 * line and the host carries on.
 */
#include "platform/engine/base/Application.h"

#include "platform/engine/base/Callback.h"
#include "platform/engine/base/Director.h"
#include "platform/engine/base/GlThread.h"
#include "platform/engine/base/View.h"
#include "platform/engine/input/EventDispatcher.h"
#include "platform/engine/render/GlResource.h"
#include "platform/package/FileWriter.h"
#include "platform/package/UserDefaults.h"

namespace pelio2d {

namespace {

// Set once by create and not deleted here.
Application* application = nullptr;
bool failed = false;

/// Set while the library is being loaded, before or after this file's own objects are made.
Application::Maker& maker()
{
    static Application::Maker instance;
    return instance;
}

template <class Hook>
void tell(const char* name, Hook hook)
{
    // Before the application exists, its hooks are skipped silently.
    if (application)
        guarded(name, [&] { (application->*hook)(); });
}

} // namespace

void Application::setMaker(Maker function)
{
    maker() = std::move(function);
}

Application* Application::current()
{
    return application;
}

bool Application::start(Host& host, JNIEnv* environment)
{
    return create(environment) && launch();
}

bool Application::create(JNIEnv* environment)
{
    // Refuses a second creation as well as one without a maker.
    if (!PELIO_CHECK(!application && maker()))
        return false;
    GlThread::claim();
    guarded("The creation of the application", [&] {
        application = maker()(environment);
        if (application)
            View::setAttributes(application->glAttributes());
    });
    // False when the maker threw or returned null.
    return application;
}

bool Application::launch()
{
    // Stays false when didLaunch throws, so a failed start looks the same to the host either way.
    bool launched = false;
    if (PELIO_CHECK(application))
        guarded("The start of the application", [&] { launched = application->didLaunch(); });
    return launched;
}

void Application::frame()
{
    Director::shared().runFrame();
}

void Application::toBackground()
{
    // Before the nodes fall asleep. The finger may lift where the host doesn't see it, and a phone closes its keyboard.
    Director::shared().events().endInput();
    tell("didEnterBackground", &Application::didEnterBackground);
    // After the hook, so that what the application stores there is part of the flush.
    UserDefaults::flush();
    FileWriter::finish();
}

void Application::toForeground()
{
    tell("willEnterForeground", &Application::willEnterForeground);
}

void Application::fail(const std::string& reason)
{
    logError("%s", reason.c_str());
    failed = true;
    Director::shared().end();
}

bool Application::hasFailed()
{
    return failed;
}

void Application::recreateGl()
{
    tell("glLost", &Application::glLost);
    // The order matters: glLost comes while the old resources are still in place, and glRecreated
    // and the listeners find the new ones.
    GlResource::recreateAll();
    tell("glRecreated", &Application::glRecreated);
    Director::shared().events().send("event_renderer_recreated");
}

} // namespace pelio2d
