/*
 * A scene node that shows a web page drawn by a separate browser program. Loading starts the
 * program on demand and registers `poll`, which each time reports size and visibility, then
 * handles a limited number of messages: questions about navigation, new pictures, warnings and
 * failures. Pictures are copied into a texture that `draw` puts on a quad, and touches go back the
 * other way in the page's pixels. `close` drops the program and all that was remembered about it,
 * so a later load begins anew. Callbacks may close or release the view, so code that runs after
 * them has to allow for that.
 */
#include "platform/browser/WebView.h"

#include "platform/browser/BrowserProcess.h"
#include "platform/engine/base/Callback.h"
#include "platform/engine/base/Director.h"
#include "platform/engine/base/Scheduler.h"
#include "platform/engine/base/View.h"
#include "platform/engine/input/EventDispatcher.h"
#include "platform/engine/render/ProgramState.h"
#include "platform/engine/render/Renderer.h"
#include "platform/engine/render/Texture.h"
#include "platform/engine/text/TextLabel.h"
#include "platform/package/Files.h"
#include "platform/package/Package.h"

#include <climits>
#include <set>

namespace pelio2d {

using browser::BrowserProcess;
using browser::Kind;
using browser::Message;
using browser::TouchStep;

namespace {

/// So that a page that never stops calling cannot stall a frame.
constexpr int mostMessagesPerFrame = 16;

std::set<WebView*>& livingViews()
{
    static auto& views = *new std::set<WebView*>;
    return views;
}

/// Empty when the file is missing.
std::string pathOnDisk(const std::string& name)
{
    const std::string path = Files::fullPath(name);
    // The browser program needs an absolute path, so names relative to the package are completed
    // with its folder.
    return path.empty() || path[0] == '/' ? path : Package::folder() + Files::readerPath(name);
}

} // namespace

WebView* WebView::create()
{
    return pooled(new WebView);
}

WebView::WebView() : _services(&Director::shared().services()), _listener(TouchListener::create())
{
    setAnchorPoint({0.5f, 0.5f});
    listenToTouches();
    livingViews().insert(this);
}

WebView::~WebView()
{
    livingViews().erase(this);
    Director::shared().events().remove(_listener);
    close();
}

void WebView::closeAll()
{
    // The set holds plain pointers, which the destructor takes out. `close` leaves the set alone,
    // so the loop may walk it directly.
    for (WebView* view : livingViews())
        view->close();
    BrowserProcess::awaitKilled();
}

void WebView::close()
{
    _services->removeUpdate(this);
    _browser = nullptr;
    _picture = nullptr;
    // Forgetting what was sent makes the next program receive both values, even when they have not
    // changed.
    _sentSize = {};
    _sentVisibility.reset();
}

void WebView::loadFile(const std::string& name)
{
    const std::string path = pathOnDisk(name);
    if (!path.empty())
        return load({Kind::LoadFile, {}, path});
    logError("The web page %s is missing", name.c_str());
    showFailure();
}

void WebView::loadUrl(const std::string& address)
{
    load({Kind::LoadUrl, {}, address});
}

void WebView::stopLoading()
{
    send({Kind::StopLoading});
}

void WebView::evaluate(const std::string& script)
{
    send({Kind::Evaluate, {}, script});
}

void WebView::navigate(const std::string& address)
{
    // The callback inside `decide` may drop the last other reference. If it closes the view
    // instead, `send` does nothing.
    const Ref<WebView> self = this;
    if (decide(address))
        send({Kind::LoadUrl, {}, address});
}

void WebView::load(const Message& request)
{
    if (!_browser && !(_browser = BrowserProcess::start()))
        return showFailure();
    if (const Ref<Node> mark = std::exchange(_closeMark, nullptr))
        mark->removeFromParent();
    _services->addUpdate(this, [this](float) { poll(); });
    // The size goes first, so that the page is laid out for it from the start.
    sendAppearance();
    send(request);
}

void WebView::send(const Message& message)
{
    if (_browser)
        _browser->send(message);
}

void WebView::poll()
{
    sendAppearance();
    // No check is needed here: `close` removes this update whenever it drops the browser. The loop
    // does check, as handling a message can close the view.
    _browser->update();
    for (int count = 0; _browser && count < mostMessagesPerFrame; ++count) {
        const std::optional<Message> message = _browser->receive();
        if (!message)
            break;
        const Node* const parent = getParent();
        handle(*message);
        // The owner is gone, or has dropped the view. A removed node lives until the end of the frame.
        if (referenceCount() == 1 || getParent() != parent)
            break;
    }
}

void WebView::sendAppearance()
{
    const float scale = pixelScale();
    // Sides are rounded to whole units and kept between 1 and what fits the largest picture. At a
    // scale of 2 that is 4096 units, or 8192 pixels; the scale itself is sent as 2000.
    const auto side = [&](float units) { return int32_t(std::clamp(units + 0.5f, 1.f, browser::longestSide / scale)); };
    const std::array<int32_t, 4> size{side(getContentSize().width), side(getContentSize().height),
                                      int32_t(std::lround(scale * 1000))};
    // A forgotten size is all zeros, which never equals a real one because sides are at least 1.
    if (std::exchange(_sentSize, size) != size)
        send({Kind::Resize, size});
    if (const bool shown = isShown(); std::exchange(_sentVisibility, shown) != shown)
        send({Kind::SetVisible, {shown}});
}

void WebView::handle(const Message& message)
{
    switch (message.kind) {
    case Kind::Navigation:
        // The number is sent back so that the program can match the answer to its question.
        return send({Kind::Decision, {message.numbers[0], decide(message.text)}});
    case Kind::Picture:
        return takePicture(message.numbers[0], message.numbers[1]);
    case Kind::Warning:
        return logWarning("Web page: %s", message.text.c_str());
    case Kind::Failure:
        logError("The browser has failed: %s", message.text.c_str());
        return showFailure();
    default:
        return;
    }
}

bool WebView::decide(const std::string& address)
{
    // With the prefix "app:", the address "app:next" goes to `_scriptCall` and is never loaded,
    // even if no such callback is set. Other addresses load unless `_shouldLoad` refuses.
    const bool isCall = !_scriptPrefix.empty() && address.rfind(_scriptPrefix, 0) == 0;
    bool mayLoad = false;
    // Copies are called, because a callback may replace itself.
    guarded("A callback of a web view", [&] {
        if (!isCall)
            mayLoad = !_shouldLoad || ShouldLoad(_shouldLoad)(*this, address);
        else if (_scriptCall)
            ScriptCall{_scriptCall}(*this, address);
    });
    return mayLoad;
}

void WebView::takePicture(int width, int height)
{
    const std::vector<unsigned char>& pixels = _browser->readPicture(width, height);
    // The pixels have been copied by now, so the file may be overwritten. This is sent for an
    // unusable picture too, or the program would not learn that it may write the next.
    send({Kind::PictureTaken});
    if (pixels.empty() || !Director::shared().view())
        return;
    // The texture is reused from picture to picture. If filling it fails it is dropped, and
    // nothing is drawn until a later one succeeds.
    if (!_picture)
        _picture = Ref<Texture>::adopt(new Texture);
    if (!_picture->initWithData(pixels.data(), PixelFormat::Rgba8888, width, height, Size(width, height)))
        _picture = nullptr;
}

void WebView::showFailure()
{
    close();
    // The mark stays until the next load with a running browser, so repeated failures do not stack
    // crosses.
    if (_closeMark)
        return;
    TextLabel* cross = TextLabel::create("×", "", 200);
    // An empty node takes the place of a label that could not be made, so the failure is still
    // recorded.
    _closeMark = cross ? cross : Node::create();
    _closeMark->setColor({128, 128, 128});
    _closeMark->setGlobalZ(nativeViewZ);
    _closeMark->setPosition(Rect({}, getContentSize()).centre());
    addChild(_closeMark);
}

bool WebView::isShown() const
{
    // One hidden ancestor is enough to hide the page.
    for (const Node* node = this; node; node = node->getParent())
        if (!node->isVisible())
            return false;
    return isRunning();
}

float WebView::pixelScale() const
{
    const View* view = Director::shared().view();
    // The range that WPE accepts.
    return view ? std::clamp(view->scaleX(), 0.05f, 5.f) : 1;
}

void WebView::draw(Renderer& renderer, const Mat4& transform, uint32_t flags)
{
    if (!_picture)
        return;
    constexpr ByteColour white{255, 255, 255, 255};
    const auto [width, height] = getContentSize();
    // The first row of the picture is its top, so v is 0 at the upper edge, where y equals the
    // height.
    const Quad quad = {{{0, height, 0}, white, {0, 0}},
                       {{0, 0, 0}, white, {0, 1}},
                       {{width, height, 0}, white, {1, 0}},
                       {{width, 0, 0}, white, {1, 1}}};
    _command.init(nativeViewZ, _picture->glName(), ProgramState::standard(ShaderProgram::Standard::Quad),
                  BlendFactors::premultiplied, &quad, 1, transform, flags);
    // The renderer is given the address of the command, which is why it is a member and not a
    // local.
    renderer.add(&_command);
}

void WebView::listenToTouches()
{
    _listener->setSwallows(true);
    _listener->began = [this](Touch& touch, Event&) { return beginTouch(touch); };
    _listener->moved = [this](Touch& touch, Event&) { sendTouch(TouchStep::Move, touch); };
    // Lifting the finger can run the close request, which may release the view, hence the guard on
    // this handler.
    _listener->ended = whileAlive(this, [this](Touch& touch, Event&) { endTouch(touch); });
    // The page is not told: it would take a lifted finger for a click.
    _listener->cancelled = [this](Touch& touch, Event&) {
        if (_finger == touch.id())
            _finger.reset();
    };
    _listener->wheel = [this](const Touch& place, int lines) { return scroll(place, lines); };
    Director::shared().events().add(_listener, INT_MIN);
}

bool WebView::isUnder(const Touch& touch) const
{
    return isShown() && Rect({}, getContentSize()).containsPoint(toNode(touch.location()));
}

bool WebView::beginTouch(const Touch& touch)
{
    if (!isUnder(touch))
        return false;
    // The first finger keeps the page until it is lifted. Further ones are claimed as well, so
    // they do not reach what lies beneath, but `sendTouch` drops them.
    _finger = _finger.value_or(touch.id());
    sendTouch(TouchStep::Down, touch);
    return true;
}

void WebView::endTouch(const Touch& touch)
{
    if (_finger != touch.id())
        return;
    // The finger is cleared only after this, since `sendTouch` compares against it.
    sendTouch(TouchStep::Up, touch);
    _finger.reset();
    // After a failure, a tap anywhere on the view asks to close it. The request is copied because
    // the call may replace or destroy the member.
    if (const auto request = _closeRequest; request && hasFailed())
        request();
}

void WebView::sendTouch(TouchStep step, const Touch& touch)
{
    // The view may have been hidden since the finger came down.
    if (_finger != touch.id() || !isShown())
        return;
    const auto [x, y] = pixelUnder(touch);
    send({Kind::Touch, {int32_t(step), x, y}});
}

bool WebView::scroll(const Touch& place, int lines)
{
    constexpr int lineHeight = 32;
    if (!isUnder(place))
        return false;
    const auto [x, y] = pixelUnder(place);
    // Three lines of the wheel become 96 CSS pixels.
    send({Kind::Scroll, {x, y, lines * lineHeight}});
    return true;
}

std::array<int32_t, 2> WebView::pixelUnder(const Touch& touch) const
{
    const Vec2 point = toNode(touch.location());
    const auto pixels = [&](float units) { return int32_t(std::lround(units * pixelScale())); };
    // Nodes measure upwards from the bottom and the page downwards from the top. In a view 300
    // units high at a scale of 2, a point at y 100 becomes pixel 400.
    return {pixels(point.x), pixels(getContentSize().height - point.y)};
}

} // namespace pelio2d
