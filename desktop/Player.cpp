#include "desktop/Player.h"

#include "desktop/HeadlessHost.h"
#include "desktop/WindowHost.h"
#include "platform/engine/base/Application.h"
#include "platform/engine/base/Director.h"
#include "platform/java/Java.h"
#include "platform/package/Log.h"

#include <csignal>
#include <filesystem>
#include <thread>
#include <unistd.h>

namespace desktop {

using namespace pelio2d;

namespace {

volatile std::sig_atomic_t interrupted = 0;

void onInterrupt(int signal)
{
    interrupted = 1;
    // Whoever asks twice is not kept waiting.
    std::signal(signal, SIG_DFL);
}

void takeInterrupts()
{
    std::signal(SIGINT, onInterrupt);
    std::signal(SIGTERM, onInterrupt);
}

} // namespace

Player::Player(Options options) : _options(std::move(options))
{
    if (!_options.headless && WindowHost::isPossible()) {
        auto window = std::make_unique<WindowHost>(_options.host);
        _window = window.get();
        _host = std::move(window);
    } else {
        _host = std::make_unique<HeadlessHost>(_options.host);
        if (!_options.headless)
            showInPictures();
    }
    _host->onFrameDrawn = [this] { keepPicture(); };
}

Player::~Player() = default;

int Player::run()
{
    takeInterrupts();
    if (!_options.input.empty() && !(_input = InputFile::read(_options.input)))
        return 2;
    // The book's file readers try a plain file first, which must not find anything here.
    if (chdir(_host->writableFolder().c_str()) != 0)
        logLine("The writable folder %s cannot be entered", _host->writableFolder().c_str());
    if (!_options.java.empty())
        Java::start(_options.java, {{"book.folder", _host->writableFolder()},
                                    {"book.package", _host->assetFolder()},
                                    {"java.awt.headless", _window ? "false" : "true"}});
    if (!Application::start(*_host, Java::env()))
        return 1;
    // The book leaves a trace when a signal ends it; these two are no accidents here.
    takeInterrupts();

    _start = _nextFrame = std::chrono::steady_clock::now();
    bool leaving = false;
    while (!_host->hasQuit()) {
        if (!leaving && !goesOn()) {
            leaving = true;
            Director::shared().end();
            // In the background no frame would run, not even the last.
            Director::shared().startLoop();
        }
        // What is left of the recording could send the book to the background, where it would never end.
        if (_input && !leaving)
            _input->play(now());
        ++_frame;
        Application::frame();
        waitForNextFrame();
    }
    // Should the rest of the end get stuck, the first interrupt ends it.
    std::signal(SIGINT, SIG_DFL);
    std::signal(SIGTERM, SIG_DFL);
    if (!_options.pictures.empty())
        logLine("The pictures are in %s", _options.pictureFolder.c_str());
    return 0;
}

void Player::showInPictures()
{
    logLine("There is no screen here");
    if (_options.pictures.empty())
        _options.pictures = {1, 60, 180};
    if (!_options.frames)
        _options.frames = *_options.pictures.rbegin();
}

bool Player::goesOn()
{
    bool windowOpen = !_window || _window->handleEvents();
    return windowOpen && !interrupted && (!_options.frames || _frame < _options.frames);
}

double Player::now() const
{
    if (!_window)
        return _frame / 60.0;
    return std::chrono::duration<double>(std::chrono::steady_clock::now() - _start).count();
}

void Player::waitForNextFrame()
{
    using namespace std::chrono;
    if (!_window)
        return;
    _nextFrame += duration_cast<steady_clock::duration>(duration<double>(Director::shared().animationInterval()));
    // After a long frame the lost ones are not made up for.
    _nextFrame = std::max(_nextFrame, steady_clock::now() - milliseconds(100));
    std::this_thread::sleep_until(_nextFrame);
}

void Player::keepPicture()
{
    if (!_options.pictures.count(_frame))
        return;
    std::error_code failure;
    std::filesystem::create_directories(_options.pictureFolder, failure);
    DesktopHost::picture().save(_options.pictureFolder + "/frame-" + std::to_string(_frame) + ".png", true);
}

} // namespace desktop
