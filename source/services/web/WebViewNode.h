#pragma once

#include "device/VXWebView.h"
#include "platform/engine/scene/Node.h"

namespace zu {

/// Shows the Java side's web view over the rectangle that the node has when it enters, and answers the page's named
/// callbacks: "playClick", "flurry", "getData", "openApp" and "closeScene".
///
/// The bridge lives until the node leaves its scene, so a node shows its page once.
class WebViewNode : public pelio2d::Node {
public:
    /// Not in the autorelease pool: the caller owns the one reference. The size is in pixels.
    [[nodiscard]] static WebViewNode* createWithFile(const pelio2d::Size& size, const std::string& file);
    [[nodiscard]] static WebViewNode* createWithUrl(const pelio2d::Size& size, const std::string& address);
    explicit WebViewNode(const pelio2d::Size& size);

    void addCallback(const std::string& name, VXWebView::Callback callback);
    void setScroll(bool scrolls);
    /// A script function of the page.
    void call(const std::string& function, const VXWebView::Parameters& parameters);
    void onKeyBack() {}

    /// The answer to "closeScene".
    static void goToMenu();

    void onEnter() override;
    void onExit() override;

private:
    void showPage();
    void sendGameData();

    pelio2d::Ref<VXWebView> bridge;
    std::string file, address;
};

} // namespace zu
