/*
 * Runs one sliding browser panel that trades commands with its local page. The page is loaded
 * unseen when the panel enters a scene, and `show` and `hide` then move the background in and out.
 * What the page asks for arrives in `onJSCallback`, which picks a handler by command, and answers
 * go back as JSON through `sendData`. `isShown` ties the parts together: sound pauses, links and
 * the return from the parental gate depend on it. A link of "more-games" goes through
 * `requestLink`, `openUrl`, `openGate` and `onParentalLock`, with its address kept in
 * `pendingLink`.
 */
#include "services/web/WebViewReact.h"

#include "core/Debugger.h"
#include "core/Shared.h"
#include "core/TimestampTimer.h"
#include "core/Translator.h"
#include "device/KLocalytics.h"
#include "platform/browser/WebView.h"
#include "platform/engine/actions/Actions.h"
#include "platform/engine/base/Director.h"
#include "platform/package/Files.h"
#include "platform/package/Log.h"
#include "ui/dialogs/ParentalLock.h"
#include "ui/widgets/KeyLayer.h"

#include <map>

namespace zu {

using namespace pelio2d;
using std::string;

namespace {

constexpr auto timerName = "WebViewTimer";
constexpr auto forParents = "for-parents", moreGames = "more-games";

// An absent key and an empty value look the same to the caller.
string valueOf(const WebViewUtils::Parameters& parameters, const string& key)
{
    const auto found = parameters.find(key);
    return found == parameters.end() ? "" : found->second;
}

// Takes a copy because `extract` removes the section from it: "section=contact&from=menu" becomes
// the event "Contact" with only "from" as its attribute. Without a section nothing is sent.
void sendAnalytics(WebViewUtils::Parameters parameters)
{
    if (const auto section = parameters.extract("section"))
        KLocalytics::tagEvent(WebViewUtils::getPrettySectionName(section.mapped()), parameters);
}

} // namespace

// `instance` holds no reference. If nobody attaches the new panel, the pool releases it and the
// destructor clears the pointer.
WebViewReact* WebViewReact::getInstance()
{
    return instance ? instance : instance = pooled(new WebViewReact);
}

WebViewReact::WebViewReact() : SlidingPanel(KeyLayer::WebPage) {}

WebViewReact::~WebViewReact()
{
    // After `removeWebView` a newer panel may be registered while this one is still referenced,
    // and its pointer must survive.
    if (instance == this)
        instance = nullptr;
}

void WebViewReact::removeWebView()
{
    if (instance == this)
        instance = nullptr;
    // Comes last, since giving up the parent's reference can destroy this object.
    removeFromParent();
}

void WebViewReact::setParent(Node* node)
{
    // A null node is tested first and does not use up the one attachment.
    if (node && !std::exchange(isAttached, true))
        node->addChild(this);
}

void WebViewReact::onEnter()
{
    SlidingPanel::onEnter();
    // Creates `webView` and `background`, which the lines below and the other methods use.
    build({255, 255, 255, 255}, pelio2d::Director::shared().visibleArea());
    webView->onShouldLoad(
        [](WebView& asking, const string& address) { return WebViewUtils::webviewWhiteList(&asking, address); });
    webView->setVisible(false);
    loadPage();

    games = Catalogue("zulists/Games.plist");
    storeLinks = Files::properties("zulists/StoreLinks.plist")[Shared::getGameId()];
    platform = "android";
    // Set anew at each entry, so `setLinksDisabled(false)` has an effect only after the panel has
    // entered.
    linksDisabled = badgesDisabled = true;
}

void WebViewReact::onExit()
{
    SlidingPanel::onExit();
    soundPause.reset();
    // Leaving the scene while shown ends the timing without an analytics event. With `isShown`
    // cleared, a late gate answer does not bring the page back.
    if (std::exchange(isShown, false))
        TimestampTimer::getTimer(timerName, true);
}

void WebViewReact::loadPage()
{
    isPageReady = wasLoadStopped = false;
    webView->loadFile("zuHTML/react/index.html");
}

void WebViewReact::setView(const string& name)
{
    view = name;
    sendData(WebViewUtils::createJSON("app.currentView", view, true));
    if (!selectedGame.empty())
        sendData(WebViewUtils::createJSON("app.moreGames.selectedGame", selectedGame, true));
}

void WebViewReact::showSoon()
{
    constexpr float clickSeconds = 0.2f;
    if (!webView)
        return;
    blockInput(true);
    animate(this, Sequence::create({Delay::create(clickSeconds), Call::create([this] { show(); })}));
}

void WebViewReact::show()
{
    if (!webView)
        return;
    // Else the page would stay half loaded, or dead, for as long as the scene lives.
    if (wasLoadStopped || webView->hasFailed())
        loadPage();
    isShown = true;
    // A guard left from the last showing would swallow the first link of this one.
    linkGuard = false;
    webView->setVisible(true);
    background->setVisible(true);
    blockInput(true);
    TimestampTimer::setTimer(timerName);
    animate(background, Eased::create(MoveTo::create(0.8f, {0, 0}), SineOut));
}

void WebViewReact::hide()
{
    // The page, the back key and the owner can each ask for this. Only the first request after a
    // `show` gets through, so there is one event and one slide-out.
    if (!std::exchange(isShown, false))
        return;
    KLocalytics::tagEvent("Web Component",
                          Parameters{{"Duration", std::to_string(TimestampTimer::getTimer(timerName, true))},
                                     {"How", view == moreGames ? "More Games" : "For Parents"},
                                     {"Open", selectedGame.empty() ? "For Parents" : selectedGame}});
    soundPause.reset();
    webView->stopLoading();
    wasLoadStopped = !isPageReady;
    // A gate that is about to open must not outlast the slide-out.
    webView->stopActions();
    // A gate that is already open can still answer. It then finds an empty link here and leaves
    // the page hidden.
    pendingLink.clear();
    const Vec2 below(0, -pelio2d::Director::shared().visibleArea().size.height);
    animate(background, Sequence::create({Eased::create(MoveTo::create(0.5f, below), SineOut),
                                          Call::create(whileAlive(this, [this] { finishHiding(); }))}));
}

void WebViewReact::finishHiding()
{
    webView->setVisible(false);
    background->setVisible(false);
    blockInput(false);
    // Called through a copy, because the callback may replace `hideCallback` or remove the panel.
    // Nothing may use the panel after it.
    if (const auto callback = hideCallback)
        callback();
}

bool WebViewReact::backPressed()
{
    // The key counts as handled even when `hide` has nothing to do.
    hide();
    return true;
}

void WebViewReact::sendData(const string& json)
{
    logLine("======== SEND DATA ======== \n %s \n", json.c_str());
    // The text becomes part of the script as it stands, so it must be a complete JSON value, such
    // as `createJSON` returns.
    evaluate("window.device.sendData(" + json + ")");
}

void WebViewReact::onJSCallback(WebView*, const string& address)
{
    logLine("[WEBVIEW] JS CALLBACK %s", address.c_str());
    string command;
    Parameters parameters;
    WebViewUtils::getUrlAndParams(address, command, parameters);
    logLine("===== %s", command.c_str());
    for (const auto& [key, value] : parameters)
        logLine("%s => %s", key.c_str(), value.c_str());

    const std::map<string, std::function<void()>> commands{
        {"kavo://close", [&] { hide(); }},
        {"kavo://isReady", [&] { sendPageData(); }},
        {"kavo://getViewId", [&] { setView(view); }},
        {"kavo://resumeMusic", [&] { soundPause.reset(); }},
        {"kavo://pauseMusic", [&] { pauseSound(); }},
        {"kavo://openUrl", [&] { requestLink(parameters); }},
        {"kavo://sendAnalytics", [&] { sendAnalytics(parameters); }},
    };
    if (const auto found = commands.find(command); found != commands.end())
        found->second();
}

void WebViewReact::pauseSound()
{
    // A hidden page goes on running, and nobody would end its pause.
    if (isShown && !soundPause)
        soundPause.emplace();
}

void WebViewReact::sendPageData()
{
    isPageReady = true;
    // Unquoted values are JSON already: the texts and the boolean of "debug.enabled". The "app"
    // switches are sent as the string "true", and a switch that is off is not sent at all.
    const struct {
        const char* key;
        string value;
        bool quoted, isSent;
    } rows[] = {
        {"app.currentGame", Shared::getGameId(), true, true},
        {"app.texts", tr.getAsJson(), false, true},
        {"app.platform", platform, true, true},
        {"app.language", Shared::getLang(), true, true},
        {"app.disableLinks", "true", true, linksDisabled},
        {"app.disableBadges", "true", true, badgesDisabled},
        {"app.starsLikeMail", "true", true, starsLikeMail},
        {"app.buildfor", "china", true, true},
        {"debug.enabled", "true", false, Debugger::debugsWebPages()},
    };
    for (const auto& row : rows)
        if (row.isSent)
            sendData(WebViewUtils::createJSON(row.key, row.value, row.quoted));
    sendGames();
}

void WebViewReact::sendGames()
{
    Parameters links;
    std::vector<string> installed;
    // The two lists are independent: a game can be installed, released on this platform, both or
    // neither. Only released ones get a link, which may be empty.
    for (const string& game : games.keys()) {
        if (games.isInstalled(game))
            installed.push_back(game);
        if (games.isReleased(game, platform))
            links[game] = getStoreLink(game);
    }
    if (Catalogue::canOpen(Catalogue::gatewayScheme))
        installed.push_back(Catalogue::gatewayScheme);
    sendData(WebViewUtils::createJSON("app.storeLinks", links));
    sendData(WebViewUtils::createJSON("app.installedGames", installed));
}

string WebViewReact::getStoreLink(const string& game) const
{
    const string own = storeLinks[game][platform].asText();
    return own.empty() ? games[game]["store_link"][platform].asText() : own;
}

void WebViewReact::openThisGameInStore()
{
    if (badgesDisabled)
        return;
    logLine("GAME ID %s", Shared::getGameId().c_str());
    openOutside(games[Shared::getGameId()]["store_link"][platform].asText());
}

void WebViewReact::requestLink(const Parameters& parameters)
{
    // Tests and sets the guard in one step. Of taps at 0, 0.4 and 1.2 seconds, the second is
    // dropped. A link that `openUrl` refuses also starts the guard.
    if (std::exchange(linkGuard, true))
        return;
    openUrl(parameters);
    runAction(Sequence::create({Delay::create(1), Call::create([this] { linkGuard = false; })}));
}

void WebViewReact::openUrl(const Parameters& parameters)
{
    // A hidden page goes on running, but nobody can have touched a link of it.
    if (linksDisabled || !isShown)
        return;
    // The parents' page opens links without a gate, "more-games" asks first, and the other views
    // open none.
    if (view == forParents)
        return openOutside(valueOf(parameters, "url"));
    // The web view is hidden while a gate is open: the link that the adult answers for must not change meanwhile.
    if (view != moreGames || !webView->isVisible())
        return;
    pendingLink = valueOf(parameters, "url");
    webView->setVisible(false);
    const auto open = whileAlive(this, [this, type = valueOf(parameters, "type")] { openGate(type); });
    // Runs on the web view, so that the `stopActions` in `hide` can still cancel the gate during
    // the delay.
    webView->runAction(Sequence::create({Delay::create(0.1f), Call::create(open)}));
}

void WebViewReact::openGate(const string& linkType)
{
    using Section = ParentalLock::Section;
    static const std::map<string, Section> sections{
        {"website", Section::WebsiteLink}, {"store", Section::Store}, {"game", Section::GameLink}};
    // The panel steps aside and releases input, so that the gate can be answered. `onParentalLock`
    // undoes this.
    background->setVisible(false);
    blockInput(false);
    const auto section = sections.find(linkType);
    ParentalLock::ask(section == sections.end() ? Section::Generic : section->second,
                      whileAlive(this, [this](bool passed) { onParentalLock(passed); }));
}

void WebViewReact::onParentalLock(bool passed)
{
    // Taken and cleared at once, so one answer cannot open a link that belongs to the next gate.
    const string link = std::exchange(pendingLink, {});
    if (passed)
        openOutside(link);
    // The page returns after either answer, unless the panel was hidden or left its scene while
    // the gate was open.
    if (!isShown)
        return;
    webView->setVisible(true);
    background->setVisible(true);
    blockInput(true);
}

} // namespace zu
