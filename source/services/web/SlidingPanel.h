#pragma once

#include "core/KeyDelegate.h"
#include "platform/engine/input/Listener.h"
#include "platform/engine/scene/ColourLayer.h"
#include "ui/widgets/BackKeyController.h"

#include <map>

namespace pelio2d {
class WebView;
}

namespace zu {

/// What the full-screen web view and the video panel share: a coloured background that waits hidden below the screen,
/// a web view on it that speaks the bridge's scheme, and a listener that can swallow every touch.
///
/// All three exist from `build` until the panel leaves the scene, when it also stops taking keys.
class SlidingPanel : public pelio2d::Layer, public BackKeyDelegate, public KeyDelegate {
public:
    void onExit() override;
    bool touchBegan(pelio2d::Touch&, pelio2d::Event&) { return true; }
    bool keyPressed(int) override { return true; }
    /// Null while the panel is in no scene.
    pelio2d::WebView* getWebView() const;

protected:
    /// One of `KeyLayer`.
    explicit SlidingPanel(int keyLayer);
    ~SlidingPanel() override;

    /// The listener starts disabled, and the web view without a page.
    void build(const pelio2d::ByteColour& colour, const pelio2d::Rect& pageArea);
    /// While on, no touch and no key reaches what lies beneath, and the back key comes here.
    void blockInput(bool on);
    /// Replaces the action of one of the panel's nodes; null only stops it. It runs also while the main scheduler is
    /// paused: the panel covers the dialog that has paused it, and could otherwise never be left.
    void animate(pelio2d::Node* node, pelio2d::Action* action);
    /// Does nothing without a web view.
    void evaluate(const std::string& script);
    virtual void onJSCallback(pelio2d::WebView* view, const std::string& address) = 0;

    pelio2d::Ref<pelio2d::ColourLayer> background;
    pelio2d::Ref<pelio2d::WebView> webView;
    pelio2d::Ref<pelio2d::TouchListener> blocker;

private:
    void stepAnimations(float seconds);

    const int keyLayer;
    std::map<pelio2d::Node*, pelio2d::Ref<pelio2d::Action>> animations;
};

} // namespace zu
