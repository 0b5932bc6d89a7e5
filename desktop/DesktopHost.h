#pragma once

#include "desktop/HostOptions.h"
#include "platform/engine/base/Host.h"
#include "platform/engine/render/Image.h"

#include <functional>

namespace desktop {

/// What hosts with and without a window have in common.
class DesktopHost : public pelio2d::Host {
public:
    explicit DesktopHost(HostOptions options);

    /// Called with each frame that was drawn, before it leaves for the screen.
    std::function<void()> onFrameDrawn;
    /// The frame just drawn, while `onFrameDrawn` runs; without a window at any time.
    static pelio2d::Image picture();

    /// The book has ended.
    bool hasQuit() const { return _quit; }
    const HostOptions& options() const { return _options; }

    int dotsPerInch() const override { return _options.dotsPerInch; }
    std::string language() const override { return _options.language; }
    std::string assetFolder() const override { return _options.package; }
    std::string writableFolder() const override { return _options.writableFolder; }
    void keepScreenOn(bool on) override {}
    void showKeyboard(bool on) override {}
    bool openUrl(const std::string& address) override;
    void quit() override { _quit = true; }

private:
    HostOptions _options;
    bool _quit = false;
};

} // namespace desktop
