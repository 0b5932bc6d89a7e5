#pragma once

#include <memory>
#include <string>

namespace pelio2d {

class View;

/// Bits of the framebuffer.
struct GlAttributes {
    int red = 8, green = 8, blue = 8, alpha = 8;
    int depth = 24;
    int stencil = 8;
};

/// What the book asks of the program that runs it: the desktop program, a test, a Java activity.
///
/// A host sets the folders of `Package` and `Files`, calls `Application::start`, then `Application::frame`
/// in its own loop, and hands touches and keys to `Director::events()`. It starts in a working folder without
/// assets, because the book's file readers try plain files first.
class Host {
public:
    /// The one host of the process; null while there is none.
    static Host* current();
    Host();
    Host(const Host&) = delete;
    Host& operator=(const Host&) = delete;
    virtual ~Host();

    /// An OpenGL ES 2.0 context, current on this thread. Null when there is none to be had.
    virtual std::unique_ptr<View> openView(const std::string& title, const GlAttributes& attributes) = 0;
    /// Never 0. With the frame size it decides between phone and tablet layouts.
    virtual int dotsPerInch() const = 0;
    /// "en", "pt_BR"; empty when unknown.
    virtual std::string language() const = 0;
    virtual std::string assetFolder() const = 0;
    virtual std::string writableFolder() const = 0;

    virtual void keepScreenOn(bool on) = 0;
    virtual void showKeyboard(bool on) = 0;
    /// Known schemes only, and never through a shell.
    virtual bool openUrl(const std::string& address) = 0;
    /// The last scene has left.
    virtual void quit() = 0;
};

} // namespace pelio2d
