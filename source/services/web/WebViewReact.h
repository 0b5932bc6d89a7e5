#pragma once

#include "services/web/Catalogue.h"
#include "services/web/SlidingPanel.h"
#include "services/web/WebViewUtils.h"
#include "sound/SoundPause.h"

#include <functional>
#include <optional>

namespace zu {

/// The one full-screen web view, with the parents', more-books and contact pages. It slides in over a scene.
///
///     WebViewReact* view = WebViewReact::getInstance();
///     view->setParent(scene);
///     view->setView("more-games");
///     view->setOnHideCallback(...);
///     view->show();
///
/// The scene owns it. Data that is sent before the page listens is lost, so the page asks for it with "kavo://isReady"
/// and "kavo://getViewId"; `onJSCallback` has all commands. GL thread.
class WebViewReact : public SlidingPanel {
public:
    /// A new one is in the autorelease pool: attach it in the same frame.
    static WebViewReact* getInstance();
    static bool isInitiated() { return instance; }
    /// Takes the view out of its scene and ends its browser. The next `getInstance` makes a new one.
    void removeWebView();

    /// Only the first call attaches the view.
    void setParent(pelio2d::Node* node);
    /// "for-parents", "more-games", "contact" or "selected-game".
    void setView(const std::string& name);
    /// Reaches the page with the next `setView`.
    void setSelectedGame(const std::string& game) { selectedGame = game; }
    /// Runs after every slide-out.
    void setOnHideCallback(std::function<void()> callback) { hideCallback = std::move(callback); }
    /// Entering a scene switches links off.
    void setLinksDisabled(bool disabled) { linksDisabled = disabled; }

    void show();
    /// After the button's click. The page takes all input from now on, so that nothing opens beneath it.
    void showSoon();
    /// Once for each `show`.
    void hide();
    void sendData(const std::string& json);
    void openThisGameInStore();
    std::string getStoreLink(const std::string& game) const;

    void onEnter() override;
    void onExit() override;
    bool backPressed() override;

private:
    using Parameters = WebViewUtils::Parameters;

    WebViewReact();
    ~WebViewReact() override;

    void loadPage();
    void finishHiding();
    void onJSCallback(pelio2d::WebView* view, const std::string& address) override;
    void pauseSound();
    void sendPageData();
    void sendGames();
    void requestLink(const Parameters& parameters);
    void openUrl(const Parameters& parameters);
    void openGate(const std::string& linkType);
    void onParentalLock(bool passed);

    inline static WebViewReact* instance = nullptr;

    bool isAttached = false, isShown = false;
    bool isPageReady = false, wasLoadStopped = false;
    /// What the page has silenced sounds again when it slides out or leaves the scene.
    std::optional<SoundPause> soundPause;
    std::string view, selectedGame, platform;
    bool linksDisabled = false, badgesDisabled = false, starsLikeMail = false;
    std::function<void()> hideCallback;
    /// Set for a second after each link, against double taps.
    bool linkGuard = false;
    /// Waits for the parental gate.
    std::string pendingLink;
    Catalogue games;
    /// Store addresses that replace those of `games` in this book.
    pelio2d::Value storeLinks;
};

} // namespace zu
