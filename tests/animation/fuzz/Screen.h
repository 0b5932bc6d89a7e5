#pragma once

#include "desktop/HeadlessHost.h"
#include "platform/engine/base/Director.h"
#include "platform/engine/base/View.h"
#include "platform/package/Package.h"

/// A tiny GL context for a fuzz target that draws. It lives until the process ends.
inline void openScreen(const std::string& package)
{
    static desktop::HeadlessHost& host = *new desktop::HeadlessHost({64, 64, 160, "en", "", "", ""});
    pelio2d::Package::setFolder(package + "/");
    pelio2d::Director::shared().setView(pelio2d::View::create("fuzz"));
    host.frames(1);
}
