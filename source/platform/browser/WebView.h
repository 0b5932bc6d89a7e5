#pragma once

#include "platform/engine/input/Listener.h"
#include "platform/engine/render/RenderCommand.h"
#include "platform/engine/scene/Node.h"

#include <array>
#include <functional>
#include <memory>
#include <optional>
#include <string>

namespace pelio2d {

class Texture;

namespace browser {
class BrowserProcess;
struct Message;
enum class TouchStep : int32_t;
} // namespace browser

/// A web page in a rectangle. One design unit is one CSS pixel.
///
/// Like a phone's native view it lies above everything else that is drawn, and gets touches first. It shows only while
/// it is entered and neither it nor an ancestor is hidden; a hidden page goes on running. The page lives in a browser
/// process that starts with the first load and ends with the view, and no frame waits for it.
///
/// When the browser cannot start, hangs or dies, the view logs an error and shows a close mark in place of the page.
/// The next load starts a new browser.
///
/// Callbacks come on the GL thread and may destroy the view.
class WebView : public Node {
public:
    using ScriptCall = std::function<void(WebView&, const std::string& address)>;
    using ShouldLoad = std::function<bool(WebView&, const std::string& address)>;

    static WebView* create();
    /// Ends every browser and waits for that: for the shutdown.
    static void closeAll();

    /// Through the search paths.
    void loadFile(const std::string& name);
    void loadUrl(const std::string& address);
    void stopLoading();
    /// No result. Before the page is ready the script is lost.
    void evaluate(const std::string& script);
    /// Ends the browser now. No further callback comes from its page.
    void close();
    bool hasPicture() const { return _picture; }
    bool hasFailed() const { return _closeMark; }

    /// A navigation to this scheme is not loaded, but handed whole to the script callback.
    void setScriptScheme(const std::string& scheme) { _scriptPrefix = scheme + ":"; }
    void onScriptCall(ScriptCall function) { _scriptCall = std::move(function); }
    /// Asked for every other address, of the page and of its frames. Without a function all are loaded.
    void onShouldLoad(ShouldLoad function) { _shouldLoad = std::move(function); }
    /// A failed view was tapped. The page's own close button is gone, so the owner should take the view away.
    void onCloseRequest(std::function<void()> function) { _closeRequest = std::move(function); }
    /// As if the page had done it: for tests.
    void navigate(const std::string& address);

    void draw(Renderer& renderer, const Mat4& transform, uint32_t flags) override;

private:
    WebView();
    ~WebView() override;

    void listenToTouches();
    bool isUnder(const Touch& touch) const;
    bool beginTouch(const Touch& touch);
    void endTouch(const Touch& touch);
    void sendTouch(browser::TouchStep step, const Touch& touch);
    bool scroll(const Touch& place, int lines);
    /// Device pixels from the page's top left.
    std::array<int32_t, 2> pixelUnder(const Touch& touch) const;

    void load(const browser::Message& request);
    void send(const browser::Message& message);
    void poll();
    void sendAppearance();
    void handle(const browser::Message& message);
    bool decide(const std::string& address);
    void takePicture(int width, int height);
    void showFailure();
    bool isShown() const;
    float pixelScale() const;

    std::unique_ptr<browser::BrowserProcess> _browser;
    /// What the browser was told last.
    std::array<int32_t, 4> _sentSize{};
    std::optional<bool> _sentVisibility;

    std::string _scriptPrefix;
    ScriptCall _scriptCall;
    ShouldLoad _shouldLoad;
    std::function<void()> _closeRequest;

    const Ref<Scheduler> _services;
    const Ref<TouchListener> _listener;
    /// The page follows one finger at a time.
    std::optional<int> _finger;
    Ref<Texture> _picture;
    Ref<Node> _closeMark;
    QuadCommand _command;
};

/// The global z of what lies above the whole scene.
constexpr float nativeViewZ = 1e9f;

} // namespace pelio2d
