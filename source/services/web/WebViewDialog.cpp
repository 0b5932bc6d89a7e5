/*
 * Keeps a bridge to the Java side's web view for as long as the dialog is in a scene. Entering
 * creates the bridge and registers the page's callback, and leaving removes the view.
 */
#include "services/web/WebViewDialog.h"

#include "platform/engine/base/Director.h"
#include "platform/package/Log.h"
#include "ui/widgets/Theme.h"

namespace zu {

using namespace pelio2d;

WebViewDialog* WebViewDialog::create()
{
    auto* dialog = new WebViewDialog;
    dialog->init();
    return dialog;
}

void WebViewDialog::onEnter()
{
    Abstract_Dialog::onEnter();
    const auto [width, height] = Director::shared().visibleArea().size;
    logLine("visible size %f:%f", width, height);
    logLine("frame size %f:%f", width, height);

    bridge = Ref<VXWebView>::adopt(new VXWebView);
    bridge->init();
    logLine("onEnter addr:%ld", reinterpret_cast<long>(bridge.get()));
    logLine("%s", isPhone() ? "phone" : "not phone");
    // Half of 800 x 600 is taken off the centre: a visible area of 1024 x 768 puts the view at
    // (112, 84).
    if (!isPhone())
        bridge->showWebView(width / 2 - 400, height / 2 - 300, 800, 600);
    bridge->addCallback("playSound", whileAlive(this, [this](VXWebView* sender, const VXWebView::Parameters& values) {
                            viewCallback(sender, values);
                        }));
    logLine("update url");
}

void WebViewDialog::onExit()
{
    // The member is emptied first, so the view is removed once even if this runs again.
    if (const Ref<VXWebView> leaving = std::exchange(bridge, nullptr))
        leaving->removeWebView();
    Abstract_Dialog::onExit();
}

void WebViewDialog::viewCallback(VXWebView*, const VXWebView::Parameters&)
{
    playClick();
    logLine("click");
}

} // namespace zu
