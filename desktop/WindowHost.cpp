#include "desktop/WindowHost.h"

#include "desktop/ScaledFrame.h"
#include "platform/audio/Mixer.h"
#include "platform/engine/base/Application.h"
#include "platform/engine/base/Director.h"
#include "platform/engine/base/View.h"
#include "platform/engine/input/EventDispatcher.h"
#include "platform/engine/input/KeyCode.h"
#include "platform/engine/input/Keyboard.h"
#include "platform/engine/render/GlResource.h"
#include "platform/package/Log.h"

#include <cmath>
#include <cstdlib>
#include <cstring>
#include <optional>
#include <thread>

namespace desktop {

using namespace pelio2d;

namespace {

/// How many pixels can be drawn in the 16 ms of a frame. Without a graphics card the processor draws them, and a large
/// screen has too many.
float affordablePixels()
{
    constexpr float pixelsOfACore = 250000;
    const auto* renderer = reinterpret_cast<const char*>(glGetString(GL_RENDERER));
    const bool isProcessor = renderer && (std::strstr(renderer, "llvmpipe") || std::strstr(renderer, "softpipe"));
    return isProcessor ? pixelsOfACore * float(std::thread::hardware_concurrency()) : INFINITY;
}

/// As sharp as the window shows it, though not coarser than the host's options for want of speed.
Size frameSizeIn(const Size& window, const Size& least)
{
    const Size whole = ScaledFrame::fitInto(window, least);
    const float share = std::sqrt(affordablePixels() / (whole.width * whole.height));
    return share < 1 && whole.width > least.width
               ? ScaledFrame::fitInto({std::max(whole.width * share, least.width), whole.height}, least)
               : whole;
}

class WindowView : public View {
public:
    WindowView(SDL_Window* window, SDL_GLContext context, const DesktopHost& host)
        : _window(window), _context(context), _host(host),
          _size(frameSizeIn(drawableSize(), Size(host.options().width, host.options().height)))
    {
        GlResource::contextMade();
        _frame.emplace(_size);
    }

    ~WindowView() override
    {
        GlResource::contextEnds();
        SDL_GL_DeleteContext(_context);
        SDL_DestroyWindow(_window);
    }

    Size frameSize() const override { return _size; }

    /// From a fraction of the window's width and height to pixels of the frame.
    Vec2 toFrame(float x, float y) const
    {
        const Size window = drawableSize();
        const Rect place = ScaledFrame::placeIn(window, _size);
        return {(x * window.width - place.origin.x) * _size.width / place.size.width,
                (y * window.height - place.origin.y) * _size.height / place.size.height};
    }

    /// The mouse counts in window units, which are larger than pixels on fine screens.
    Vec2 mouseToFrame(float x, float y) const
    {
        int width = 1, height = 1;
        SDL_GetWindowSize(_window, &width, &height);
        return toFrame(x / width, y / height);
    }

    void swapBuffers() override
    {
        if (_host.onFrameDrawn)
            _host.onFrameDrawn();
        _frame->present(drawableSize());
        SDL_GL_SwapWindow(_window);
    }

private:
    Size drawableSize() const
    {
        int width = 0, height = 0;
        SDL_GL_GetDrawableSize(_window, &width, &height);
        return Size(width, height);
    }

    SDL_Window* _window;
    SDL_GLContext _context;
    const DesktopHost& _host;
    /// From the window's size when it opened.
    const Size _size;
    std::optional<ScaledFrame> _frame;
};

/// What the window manager has put around the window: it does so some time after the window was made.
SDL_Rect awaitBorders(SDL_Window* window)
{
    constexpr Uint32 patience = 50;
    int top = 0, left = 0, bottom = 0, right = 0;
    for (const Uint32 start = SDL_GetTicks(); !top && SDL_GetTicks() - start < patience; SDL_Delay(1)) {
        SDL_PumpEvents();
        if (SDL_GetWindowBordersSize(window, &top, &left, &bottom, &right) != 0)
            break;
    }
    return {left, top, left + right, top + bottom};
}

/// So that all of the window, borders too, lies on its screen.
void fitIntoScreen(SDL_Window* window, const HostOptions& options)
{
    SDL_Rect screen{};
    if (SDL_GetDisplayUsableBounds(SDL_GetWindowDisplayIndex(window), &screen) != 0)
        return;
    const SDL_Rect borders = awaitBorders(window);
    const Size room(screen.w - borders.w, screen.h - borders.h), wanted(options.width, options.height);
    const bool fits = wanted.width <= room.width && wanted.height <= room.height;
    const Size size = fits && !options.fillsScreen ? wanted : ScaledFrame::fitInto(room, wanted);
    SDL_SetWindowSize(window, int(size.width), int(size.height));
    SDL_SetWindowPosition(window, screen.x + borders.x + int(room.width - size.width) / 2,
                          screen.y + borders.y + int(room.height - size.height) / 2);
}

/// The keys that type nothing; the others are known by what they type.
const std::map<SDL_Keycode, int> plainKeys{{SDLK_ESCAPE, KeyCode::Back},
                                           {SDLK_AC_BACK, KeyCode::Back},
                                           {SDLK_BACKSPACE, KeyCode::Backspace},
                                           {SDLK_TAB, KeyCode::Tab},
                                           {SDLK_LEFT, KeyCode::Left},
                                           {SDLK_RIGHT, KeyCode::Right},
                                           {SDLK_UP, KeyCode::Up},
                                           {SDLK_DOWN, KeyCode::Down},
                                           {SDLK_SELECT, KeyCode::Centre},
                                           {SDLK_RETURN, KeyCode::Enter},
                                           {SDLK_KP_ENTER, KeyCode::PadEnter},
                                           {SDLK_KP_PLUS, KeyCode::PadPlus},
                                           {SDLK_KP_MINUS, KeyCode::PadMinus},
                                           {SDLK_KP_MULTIPLY, KeyCode::PadMultiply},
                                           {SDLK_KP_DIVIDE, KeyCode::PadDivide}};

} // namespace

bool WindowHost::isPossible()
{
    // Without this look SDL would take over the bare screen of a machine that has no desktop.
    if (!std::getenv("DISPLAY") && !std::getenv("WAYLAND_DISPLAY"))
        return false;
    return SDL_InitSubSystem(SDL_INIT_VIDEO) == 0;
}

void WindowHost::showMessage(const std::string& text)
{
    // Otherwise SDL keeps an interrupt for an event loop that doesn't run here.
    SDL_SetHint(SDL_HINT_NO_SIGNAL_HANDLERS, "1");
    if (isPossible())
        SDL_ShowSimpleMessageBox(SDL_MESSAGEBOX_INFORMATION, "Lanterns", text.c_str(), nullptr);
}

WindowHost::WindowHost(HostOptions options) : DesktopHost(std::move(options))
{
    SDL_SetHint(SDL_HINT_TOUCH_MOUSE_EVENTS, "0");
    // The mouse comes as a finger: SDL drops the next press of a button that was lifted while the window was away.
    SDL_SetHint(SDL_HINT_MOUSE_TOUCH_EVENTS, "1");
    // Otherwise the device can wait for the first sound.
    if (!this->options().audioRecording.empty())
        audio::Mixer::shared().start({audio::MixerSettings::Clock::Device, this->options().audioRecording});
}

WindowHost::~WindowHost()
{
    audio::Mixer::shared().stop();
    Director::shared().setView(nullptr);
    SDL_QuitSubSystem(SDL_INIT_VIDEO);
}

std::unique_ptr<View> WindowHost::openView(const std::string& title, const GlAttributes& attributes)
{
    const std::pair<SDL_GLattr, int> wanted[] = {{SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_ES},
                                                 {SDL_GL_CONTEXT_MAJOR_VERSION, 2},
                                                 {SDL_GL_CONTEXT_MINOR_VERSION, 0},
                                                 {SDL_GL_RED_SIZE, attributes.red},
                                                 {SDL_GL_GREEN_SIZE, attributes.green},
                                                 {SDL_GL_BLUE_SIZE, attributes.blue},
                                                 {SDL_GL_ALPHA_SIZE, attributes.alpha},
                                                 {SDL_GL_DEPTH_SIZE, attributes.depth},
                                                 {SDL_GL_STENCIL_SIZE, attributes.stencil}};
    for (auto [attribute, value] : wanted)
        SDL_GL_SetAttribute(attribute, value);

    SDL_Window* window =
        SDL_CreateWindow(title.c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, options().width,
                         options().height, SDL_WINDOW_OPENGL | SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI);
    SDL_GLContext context = window ? SDL_GL_CreateContext(window) : nullptr;
    if (!context) {
        logError("No window can be opened: %s", SDL_GetError());
        if (window)
            SDL_DestroyWindow(window);
        return nullptr;
    }
    fitIntoScreen(window, options());
    SDL_GL_SetSwapInterval(1);
    auto view = std::make_unique<WindowView>(window, context, *this);
    // What start-up made before there was a view.
    GlResource::recreateAll();
    return view;
}

int WindowHost::dotsPerInch() const
{
    // The layout depends on inches, so it must not change with the number of pixels that the window has room for.
    const View* view = Director::shared().view();
    return view ? int(std::lround(options().dotsPerInch * view->frameSize().width / float(options().width)))
                : options().dotsPerInch;
}

void WindowHost::keepScreenOn(bool on)
{
    (on ? SDL_DisableScreenSaver : SDL_EnableScreenSaver)();
}

bool WindowHost::handleEvents()
{
    bool open = true;
    for (SDL_Event event; SDL_PollEvent(&event);) {
        switch (event.type) {
        case SDL_QUIT:
            open = false;
            break;
        case SDL_WINDOWEVENT:
            if (event.window.event == SDL_WINDOWEVENT_MINIMIZED)
                minimise(true);
            else if (event.window.event == SDL_WINDOWEVENT_RESTORED)
                minimise(false);
            break;
        case SDL_KEYDOWN:
            pressKey(event.key.keysym);
            break;
        case SDL_KEYUP:
            releaseKey(event.key.keysym);
            break;
        case SDL_TEXTINPUT:
            type(event.text.text);
            break;
        default:
            touch(event);
        }
    }
    return open;
}

void WindowHost::minimise(bool minimised)
{
    // Some desktops report a window as restored that never was away.
    if (minimised == _minimised)
        return;
    _minimised = minimised;
    (minimised ? Application::toBackground : Application::toForeground)();
}

void WindowHost::touch(const SDL_Event& event)
{
    const auto* view = static_cast<const WindowView*>(Director::shared().view());
    if (!view)
        return;
    switch (event.type) {
    case SDL_MOUSEWHEEL: {
        constexpr int linesPerNotch = 3;
        const Vec2 pixel = view->mouseToFrame(event.wheel.mouseX, event.wheel.mouseY);
        Director::shared().events().wheel(pixel.x, pixel.y, -linesPerNotch * event.wheel.y);
        break;
    }
    case SDL_FINGERDOWN:
    case SDL_FINGERMOTION:
    case SDL_FINGERUP: {
        constexpr int mouse = -1;
        const SDL_TouchFingerEvent& finger = event.tfinger;
        const Vec2 pixel = view->toFrame(finger.x, finger.y);
        Director::shared().events().touches(
            event.type == SDL_FINGERDOWN ? TouchPhase::Began
            : event.type == SDL_FINGERUP ? TouchPhase::Ended
                                         : TouchPhase::Moved,
            {{finger.touchId == SDL_MOUSE_TOUCHID ? mouse : int(finger.fingerId), pixel.x, pixel.y}});
        break;
    }
    }
}

void WindowHost::pressKey(const SDL_Keysym& key)
{
    _lastKey = key.scancode;
    auto plain = plainKeys.find(key.sym);
    if (plain == plainKeys.end())
        return;
    if (_keysDown.emplace(key.scancode, plain->second).second)
        Director::shared().events().key(plain->second, true);
    if (plain->second == KeyCode::Backspace)
        Keyboard::erase();
    else if (plain->second == KeyCode::Enter || plain->second == KeyCode::PadEnter)
        Keyboard::type("\n");
}

void WindowHost::releaseKey(const SDL_Keysym& key)
{
    auto down = _keysDown.find(key.scancode);
    if (down == _keysDown.end())
        return;
    int code = down->second;
    _keysDown.erase(down);
    Director::shared().events().key(code, false);
}

// What a key types is known only after it went down.
void WindowHost::type(const std::string& text)
{
    int code = text.size() == 1 ? keyCodeOf(text[0]) : KeyCode::None;
    if (code != KeyCode::None && _keysDown.emplace(_lastKey, code).second)
        Director::shared().events().key(code, true);
    Keyboard::type(text);
}

} // namespace desktop
