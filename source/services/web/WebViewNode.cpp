/*
 * Ties a web view on the Java side to a node and answers the requests of its page. The constructor
 * creates the bridge, onEnter shows the file or address and registers the callbacks, and onExit
 * gives the bridge up. When the page asks for data, it gets the device's details, the installed
 * and released books and the translations in four separate calls. Its requests to open an
 * application are settled by the catalogue and the device's store.
 */
#include "services/web/WebViewNode.h"

#include "core/Report.h"
#include "core/Services.h"
#include "core/Shared.h"
#include "core/Translator.h"
#include "device/NativeManager.h"
#include "network/http/Addresses.h"
#include "platform/engine/base/WeakRef.h"
#include "services/web/Catalogue.h"

namespace zu {

using namespace pelio2d;
using std::string;
using Parameters = VXWebView::Parameters;

namespace {

constexpr auto catalogueFile = "zulists/DiplomaData.plist";

/// What the device's store is called in the page, in the catalogue and in the addresses.
struct Store {
    const char *code, *platform, *linkKey, *gatewayKey;
};

Store storeOfDevice()
{
    return NativeManager::shared()->isAmazon() ? Store{"4", "amazon", "amz_store", "otherStore"}
                                               : Store{"2", "android", "and_store", "store"};
}

void openApp(const string& scheme)
{
    // An installed application is opened directly. Otherwise the gateway's store address comes
    // from the address list, and that of a book from the catalogue.
    if (Catalogue::canOpen(scheme))
        return openOutside(scheme);
    if (scheme == Catalogue::gatewayScheme)
        return openOutside(Addresses::all()["gateway"][storeOfDevice().gatewayKey].asText());
    const Catalogue books(catalogueFile);
    for (const string& key : books.keys())
        if (!scheme.empty() && books.schemeOf(key) == scheme)
            openOutside(books[key][storeOfDevice().linkKey].asText());
}

} // namespace

WebViewNode* WebViewNode::createWithFile(const Size& size, const string& file)
{
    // Not put into the autorelease pool: the caller takes over the reference, as WebPageLayer does
    // with adopt.
    auto* node = new WebViewNode(size);
    node->file = file;
    node->init();
    return node;
}

WebViewNode* WebViewNode::createWithUrl(const Size& size, const string& address)
{
    auto* node = new WebViewNode(size);
    node->address = address;
    node->init();
    return node;
}

WebViewNode::WebViewNode(const Size& size) : bridge(Ref<VXWebView>::adopt(new VXWebView))
{
    bridge->init();
    setContentSize(size);
}

void WebViewNode::addCallback(const string& name, VXWebView::Callback callback)
{
    // The bridge is null once the node has left its scene; this and the calls below then do
    // nothing.
    if (bridge)
        bridge->addCallback(name, std::move(callback));
}

void WebViewNode::setScroll(bool scrolls)
{
    if (bridge)
        bridge->setScroll(scrolls);
}

void WebViewNode::call(const string& function, const Parameters& parameters)
{
    logLine("WEBVIEW - call %s", function.c_str());
    if (bridge)
        bridge->call(function, parameters);
}

void WebViewNode::goToMenu()
{
    // The function may be empty, and then nothing happens.
    if (const Callback go = AccountServices::current().goToMenu())
        go();
}

void WebViewNode::onEnter()
{
    Node::onEnter();
    if (!bridge)
        return;
    showPage();
    // Pages send the first two on every kind of device; here they have no effect.
    addCallback("playClick", [](VXWebView*, Parameters) {});
    addCallback("flurry", [](VXWebView*, Parameters) {});
    addCallback("getData", whileAlive(this, [this](VXWebView*, Parameters) { sendGameData(); }));
    addCallback("openApp", [](VXWebView*, Parameters parameters) { openApp(parameters["id"]); });
    addCallback("closeScene", [](VXWebView*, Parameters) { goToMenu(); });
    logLine("WEBVIEW - onEnter done");
}

void WebViewNode::onExit()
{
    Node::onExit();
    // Only the constructor makes a bridge, so a node that is entered again after this shows no
    // page.
    if (const Ref<VXWebView> leaving = std::exchange(bridge, nullptr))
        leaving->removeWebView();
}

void WebViewNode::showPage()
{
    // Read once on entering; a later move or resize of the node is not passed on here.
    const auto [x, y] = getPosition();
    const auto [width, height] = getContentSize();
    // A file takes precedence over an address.
    if (!file.empty())
        bridge->showWebViewWithFile(file.c_str(), x, y, width, height);
    else if (!address.empty())
        bridge->showWebViewWithURL(address.c_str(), x, y, width, height);
    else
        ZU_REPORT("Failed to set URL or file to show in webview.");
}

void WebViewNode::sendGameData()
{
    const Store store = storeOfDevice();
    call("di", {{"gameId", Shared::getGameId()},
                {"gameName", Shared::getGameName()},
                {"isTablet", NativeManager::shared()->isPhone() ? "false" : "true"},
                {"isTouchDevice", "true"},
                {"platform", store.code}});

    const Catalogue books(catalogueFile);
    Parameters installed, released;
    for (const string& key : books.keys()) {
        if (books.isInstalled(key))
            installed[books.schemeOf(key)];
        if (books.isReleased(key, store.platform))
            released[key];
    }
    // The companion application is tested separately and joins the same list under its own scheme.
    if (Catalogue::canOpen(Catalogue::gatewayScheme))
        installed[Catalogue::gatewayScheme];
    call("installedApps", installed);
    call("releasedGames", released);
    call("translations", tr.getData());
}

} // namespace zu
