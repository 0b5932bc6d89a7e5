#pragma once

#include "platform/engine/base/Application.h"

/// The book as its host sees it: how it starts, goes to the background, and comes back.
class BookApplication : private pelio2d::Application {
public:
    /// Lets the host's start make this application. The library does so when it is loaded.
    static void install();

private:
    pelio2d::GlAttributes glAttributes() override;
    bool didLaunch() override;
    void didEnterBackground() override;
    void willEnterForeground() override;
    void glLost() override;
    void glRecreated() override;
    void willQuit() override;
};
