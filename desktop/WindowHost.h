#pragma once

#include "desktop/DesktopHost.h"

#include <SDL.h>
#include <map>

namespace desktop {

/// A host with a window, where the mouse is a finger.
class WindowHost : public DesktopHost {
public:
    /// False without a display: then only a host without a window will do.
    static bool isPossible();
    /// In a window of its own, until it is closed. Nothing without a display.
    static void showMessage(const std::string& text);

    explicit WindowHost(HostOptions options);
    ~WindowHost() override;

    /// Hands on what happened since the last call. False once the window has been closed.
    bool handleEvents();

    std::unique_ptr<pelio2d::View> openView(const std::string& title, const pelio2d::GlAttributes& attributes) override;
    int dotsPerInch() const override;
    void keepScreenOn(bool on) override;

private:
    void minimise(bool minimised);
    void touch(const SDL_Event& event);
    void pressKey(const SDL_Keysym& key);
    void releaseKey(const SDL_Keysym& key);
    void type(const std::string& text);

    /// The codes of the keys that are down, by their place on the keyboard.
    std::map<SDL_Scancode, int> _keysDown;
    SDL_Scancode _lastKey = SDL_SCANCODE_UNKNOWN;
    bool _minimised = false;
};

} // namespace desktop
