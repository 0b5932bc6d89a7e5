#pragma once

#include "desktop/DesktopHost.h"
#include "desktop/InputFile.h"
#include "desktop/Options.h"

#include <chrono>
#include <memory>

namespace desktop {

class WindowHost;

/// Runs the book from its start to its end, as the options say.
class Player {
public:
    explicit Player(Options options);
    ~Player();

    /// The exit code of the program.
    int run();

private:
    /// Without a screen somebody who wants to see the book gets pictures.
    void showInPictures();
    /// False once someone wants to leave.
    bool goesOn();
    void waitForNextFrame();
    double now() const;
    void keepPicture();

    Options _options;
    std::unique_ptr<DesktopHost> _host;
    /// The host when it has a window, else null.
    WindowHost* _window = nullptr;
    std::optional<InputFile> _input;
    int _frame = 0;
    std::chrono::steady_clock::time_point _start, _nextFrame;
};

} // namespace desktop
