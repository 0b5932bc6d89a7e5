#pragma once

#include "services/web/SlidingPanel.h"

#include <functional>

namespace zu {

/// One video in a black panel that slides up over a scene, with a spinner and a close button.
///
/// The owner adds the panel to a scene and calls `show`; the panel never removes itself. The package's player page
/// defines `autoplayVideo`, `playVideo` and `resetVideo`, reads `zu.di.videoId`, and sends "kavo://getData",
/// "kavo://playVideo" and "kavo://close". While the panel slides, nothing opens or closes it.
class WebViewVideoPlayer : public SlidingPanel {
public:
    /// True when a person closed the panel, false when the page did. It may remove the panel.
    using Done = std::function<void(bool byPerson)>;

    static WebViewVideoPlayer* create(const std::string& videoId, Done done);
    bool init() override { return true; }

    void show();
    void hide();
    void menuCallback(pelio2d::Object* sender);
    bool backPressed() override;
    bool onShouldStartLoading(pelio2d::WebView* view, const std::string& address);

    void onEnter() override;
    void onExit() override;

private:
    WebViewVideoPlayer();
    void addSpinner(const pelio2d::Rect& visible);
    void addCloseButton(const pelio2d::Rect& visible);
    void finishShowing();
    void finishHiding();
    void onJSCallback(pelio2d::WebView* view, const std::string& address) override;
    void answerPlayRequest();
    /// Shown, and at rest.
    bool canClose() const { return blocker && blocker->isEnabled() && !busy; }
    void tellOwner(bool byPerson);

    std::string videoId;
    Done done;
    pelio2d::Ref<pelio2d::Node> spinner, closeButton;
    bool busy = false;
};

} // namespace zu
