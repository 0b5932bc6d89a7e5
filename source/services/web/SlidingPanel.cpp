/*
 * Holds the background, the web view and the touch blocker of a panel, and steps the panel's
 * animations itself. Subclasses call build once the panel is to be used, then animate and
 * blockInput; script calls from the page arrive in their onJSCallback. The animations are driven
 * by an update in the director's services, which onExit removes together with everything that
 * build made.
 */
#include "services/web/SlidingPanel.h"

#include "platform/browser/WebView.h"
#include "platform/engine/actions/Action.h"
#include "platform/engine/base/Director.h"
#include "platform/engine/base/Scheduler.h"
#include "platform/engine/input/EventDispatcher.h"
#include "services/web/WebViewUtils.h"
#include "ui/widgets/KeyLayer.h"
#include "ui/widgets/Theme.h"

namespace zu {

using namespace pelio2d;

SlidingPanel::SlidingPanel(int keyLayer) : keyLayer(keyLayer) {}

SlidingPanel::~SlidingPanel() = default;

WebView* SlidingPanel::getWebView() const
{
    return webView;
}

void SlidingPanel::build(const ByteColour& colour, const Rect& pageArea)
{
    Director& director = Director::shared();
    const Rect visible = director.visibleArea();
    // It ends at the top of the visible area; on a wide screen more would show above the bottom edge.
    const Size size(director.windowSize().width, visible.getMaxY());
    // The top edge meets the lower edge of the visible area. If that area reaches from y 40 to
    // 728, the layer is 728 high and sits at -688, so it ends at 40.
    background = place(*this, ColourLayer::create(colour, size), {0, -visible.size.height});
    background->setVisible(false);

    blocker = TouchListener::create();
    blocker->began = [this](Touch& touch, Event& event) { return touchBegan(touch, event); };
    blocker->wheel = [](auto&, int) { return true; };
    blocker->setSwallows(true);
    blocker->setEnabled(false);
    director.events().add(blocker, this);

    webView = WebView::create();
    webView->setContentSize(pageArea.size);
    place(*background, webView.get(), pageArea.centre());
    webView->setScriptScheme(WebViewUtils::scheme);
    webView->onScriptCall(
        whileAlive(this, [this](WebView& view, const std::string& address) { onJSCallback(&view, address); }));
    webView->onCloseRequest(whileAlive(this, [this] { backPressed(); }));
    director.services().addUpdate(this, [this](float seconds) { stepAnimations(seconds); });
}

void SlidingPanel::animate(Node* node, Action* action)
{
    // The map's reference keeps the action alive while it runs. Storing null drops the earlier
    // action, which is then no longer stepped.
    animations[node] = action;
    if (action)
        action->startWithTarget(node);
}

void SlidingPanel::stepAnimations(float seconds)
{
    // An action may start another, or take the panel out of its scene.
    const Ref<Node> alive = background;
    // Goes through a copy because a step may change the map. An action that was replaced meanwhile
    // no longer matches its entry and is skipped, and a null background means that onExit has run.
    for (const auto& [node, action] : std::map(animations))
        if (background && action && action == animations[node] && !action->isDone())
            action->step(seconds);
}

void SlidingPanel::blockInput(bool on)
{
    blocker->setEnabled(on);
    // Released in both cases, so turning the block on twice does not take the keys twice.
    releaseKeys(this);
    if (on)
        takeKeys(this, keyLayer);
}

void SlidingPanel::onExit()
{
    Layer::onExit();
    stopActions();
    // Without a background there is nothing from build to undo, and the blocker used below would
    // be null.
    if (!background)
        return;
    blockInput(false);
    Director::shared().services().removeUpdate(this);
    animations.clear();
    Director::shared().events().remove(blocker);
    // Cleared before the view closes, so that no late script call reaches the leaving panel.
    webView->onScriptCall({});
    webView->close();
    removeAllChildren();
    webView = nullptr;
    background = nullptr;
    blocker = nullptr;
}

void SlidingPanel::evaluate(const std::string& script)
{
    if (webView)
        webView->evaluate(script);
}

} // namespace zu
