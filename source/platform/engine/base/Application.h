#pragma once

#include "platform/engine/base/Host.h"

#include <functional>
#include <jni.h>

namespace pelio2d {

/// The book's own object, which answers to its life cycle. The host drives it through the static operations.
class Application {
public:
    using Maker = std::function<Application*(JNIEnv*)>;

    /// The factory of the object. Start-up calls it with the JNI environment or null. The object lives as long as the
    /// process.
    static void setMaker(Maker maker);
    /// Null before the start.
    static Application* current();

    /// Once. False: the host ends.
    static bool start(Host& host, JNIEnv* environment = nullptr);
    /// The two halves of `start`, for a host that opens the view itself in between. The first makes the object and
    /// takes its GL attributes; only the second may call into Java.
    [[nodiscard]] static bool create(JNIEnv* environment = nullptr);
    [[nodiscard]] static bool launch();
    /// One frame; nothing while the loop is stopped.
    static void frame();
    /// Ends every touch and the editing of a text.
    static void toBackground();
    static void toForeground();
    /// After a lost context, or by hand to show that the book survives it.
    static void recreateGl();
    /// The book cannot go on: logs the reason as an error, and ends after this frame.
    static void fail(const std::string& reason);
    /// For the host's exit code.
    static bool hasFailed();

    virtual ~Application() = default;

    /// Asked before the context is made.
    virtual GlAttributes glAttributes() { return {}; }
    /// Before the first frame. Makes the view when the director has none.
    virtual bool didLaunch() = 0;
    /// The book stops and restarts the frame loop in these two.
    virtual void didEnterBackground() = 0;
    virtual void willEnterForeground() = 0;
    virtual void glLost() {}
    virtual void glRecreated() {}
    /// The last scene has left, and the host is about to quit: worker threads stop here.
    virtual void willQuit() {}
};

} // namespace pelio2d
