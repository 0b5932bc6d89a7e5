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
    static constexpr int failure = 1, wrongUsage = 2;

    explicit Player(Options options);
    ~Player();

    /// The exit code of the program.
    int run();

private:
    /// Without a screen somebody who wants to see the book gets pictures.
    void showInPictures();
    [[nodiscard]] bool readInput();
    [[nodiscard]] bool startBook();
    /// On a thread of its own. The book runs also when the JVM doesn't start.
    void startJava() const;
    void loseContext();
    void runFrames();
    /// Without a window: every picture is kept and all input is played, where any was asked for.
    bool isWorkDone() const;
    /// False once someone wants to leave.
    bool goesOn();
    void waitForNextFrame();
    double now() const;
    void keepPictures();

    Options _options;
    std::unique_ptr<DesktopHost> _host;
    /// The host when it has a window, else null.
    WindowHost* _window = nullptr;
    std::optional<InputFile> _input;
    int _frame = 0;
    /// The names under which the next frame is kept.
    std::vector<std::string> _duePictures;
    bool _keptPictures = false, _failed = false;
    std::chrono::steady_clock::time_point _start, _nextFrame;
};

} // namespace desktop
