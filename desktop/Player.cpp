#include "desktop/Player.h"

#include "core/Shared.h"
#include "core/StopWatch.h"
#include "desktop/BookSearch.h"
#include "desktop/HeadlessHost.h"
#include "desktop/ProgramLog.h"
#include "desktop/WindowHost.h"
#include "platform/engine/base/Application.h"
#include "platform/engine/base/Director.h"
#include "platform/engine/base/View.h"
#include "platform/engine/render/ShaderProgram.h"
#include "platform/java/Java.h"
#include "platform/package/Log.h"

#include <csignal>
#include <cstdio>
#include <filesystem>
#include <future>
#include <thread>
#include <unistd.h>

namespace desktop {

using namespace pelio2d;

namespace {

volatile std::sig_atomic_t interrupted = 0;

void onInterrupt(int signal)
{
    interrupted = 1;
    // A second signal ends the program at once.
    std::signal(signal, SIG_DFL);
}

void takeInterrupts()
{
    std::signal(SIGINT, onInterrupt);
    std::signal(SIGTERM, onInterrupt);
}

void advanceClock(std::chrono::seconds step)
{
    static std::chrono::seconds ahead;
    ahead += step;
    zu::StopWatch::now = [] { return std::chrono::system_clock::now() + ahead; };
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
        Director::shared().setFixedStep(1.0 / _options.rate);
        if (!_options.headless)
            showInPictures();
    }
    ProgramLog::open(_host->writableFolder(),
                     _options.verbose ? ProgramLog::Terminal::Everything : ProgramLog::Terminal::Failures);
    _host->onFrameDrawn = [this] { keepPictures(); };
}

Player::~Player() = default;

int Player::run()
{
    takeInterrupts();
    if (!_options.input.empty() && !readInput())
        return wrongUsage;
    // The book's file readers try a plain file first, which must not find anything here.
    if (chdir(_host->writableFolder().c_str()) != 0)
        logWarning("The writable folder %s cannot be entered", _host->writableFolder().c_str());
    _failed = !startBook();
    // The book leaves a trace when a signal ends it; these two are no accidents here.
    takeInterrupts();
    // Also after a start that failed: threads may run already, and the last frame stops them.
    runFrames();
    // Should the rest of the end get stuck, the first interrupt ends it.
    std::signal(SIGINT, SIG_DFL);
    std::signal(SIGTERM, SIG_DFL);
    if (_keptPictures)
        std::printf("The pictures are in %s\n", _options.pictureFolder.c_str());
    return _failed || Application::hasFailed() || (_input && _input->hasFailed()) ? failure : 0;
}

bool Player::startBook()
{
    // The JVM and the GL driver are the slowest to start, and neither needs the other. An early return waits too.
    std::future<void> java = std::async(std::launch::async, [this] { startJava(); });
    zu::Shared::prefersDeviceLanguage = _options.namesLanguage;
    if (!Application::create())
        return false;
    Director::shared().setView(View::create(zu::Shared::getGameName()));
    if (!Director::shared().view())
        return false;
    // The JVM takes longer, and a driver is slow with its first shader. Nearly every frame needs this one.
    if (ShaderProgram* program = ShaderProgram::standard(ShaderProgram::Standard::Quad))
        program->use();
    // The book's first steps call into Java, and its crash handler must replace the JVM's signal handlers.
    java.get();
    return Application::launch();
}

void Player::startJava() const
{
    if (!_options.java.empty())
        Java::start(_options.java, {{"book.folder", _host->writableFolder()},
                                    {"book.package", _host->assetFolder()},
                                    {"java.awt.headless", _window ? "false" : "true"}});
}

bool Player::readInput()
{
    _input = InputFile::read(_options.input);
    if (!_input)
        return false;
    ProgramLog::remember();
    _input->surroundings = {locateInBook, ProgramLog::takeLine, ProgramLog::forget,
                            [this](const std::string& name) { _duePictures.push_back(name); }, advanceClock,
                            [this] { loseContext(); },
                            // The user may bring a window back.
                            [this] { return !_window && !Director::shared().isLoopRunning(); }, isTypingHidden};
    return true;
}

void Player::loseContext()
{
    if (_window)
        Application::recreateGl();
    else
        static_cast<HeadlessHost&>(*_host).loseContext();
}

void Player::runFrames()
{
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
        if (_options.pictures.count(++_frame) && !leaving)
            _duePictures.push_back("frame-" + std::to_string(_frame));
        Application::frame();
        // In the background nothing is drawn.
        _duePictures.clear();
        waitForNextFrame();
    }
}

void Player::showInPictures()
{
    std::puts("There is no screen here, so the book is shown in pictures");
    if (_options.pictures.empty() && _options.input.empty())
        _options.pictures = {1, 60, 180};
}

bool Player::isWorkDone() const
{
    if (_window || _options.frames || (_options.pictures.empty() && !_input))
        return false;
    return _options.pictures.upper_bound(_frame) == _options.pictures.end() && (!_input || _input->hasEnded());
}

bool Player::goesOn()
{
    const bool windowOpen = !_window || _window->handleEvents();
    const bool failed = _failed || (_input && _input->hasFailed());
    return windowOpen && !interrupted && !failed && !isWorkDone() && (!_options.frames || _frame < _options.frames);
}

double Player::now() const
{
    if (!_window)
        return double(_frame) / _options.rate;
    return std::chrono::duration<double>(std::chrono::steady_clock::now() - _start).count();
}

void Player::waitForNextFrame()
{
    using namespace std::chrono;
    if (!_window) {
        // What the recording waits for may be the work of another thread or process, which needs the processor more.
        if (_input && _input->isWaiting())
            std::this_thread::sleep_for(milliseconds(3));
        return;
    }
    _nextFrame += duration_cast<steady_clock::duration>(duration<double>(Director::shared().animationInterval()));
    // After a long frame the lost ones are not made up for.
    _nextFrame = std::max(_nextFrame, steady_clock::now() - milliseconds(100));
    std::this_thread::sleep_until(_nextFrame);
}

void Player::keepPictures()
{
    for (const std::string& name : std::exchange(_duePictures, {})) {
        std::error_code ignored;
        std::filesystem::create_directories(_options.pictureFolder, ignored);
        if (DesktopHost::picture().save(_options.pictureFolder + "/" + name + ".png", true)) {
            _keptPictures = true;
        } else {
            logError("Pictures cannot be written to %s. Name another folder with --to.",
                     _options.pictureFolder.c_str());
            _failed = true;
        }
    }
}

} // namespace desktop
