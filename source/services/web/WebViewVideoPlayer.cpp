/*
 * Plays one video in a page that stays below the screen until `show` slides it up. Entering the
 * scene builds the page, the spinner and the close button, and the page then fetches its video id
 * and asks whether it may play. `busy` keeps the two slides from overlapping, and the enabled
 * state of `blocker` tells whether the panel is shown. The close button and the back key share one
 * path to the owner's callback, and a close command of the page takes another.
 */
#include "services/web/WebViewVideoPlayer.h"

#include "core/Shared.h"
#include "network/http/Addresses.h"
#include "platform/browser/WebView.h"
#include "platform/engine/actions/Actions.h"
#include "platform/engine/base/Director.h"
#include "platform/engine/widgets/LabelMenuItem.h"
#include "platform/engine/widgets/Menu.h"
#include "platform/package/Log.h"
#include "services/web/WebViewUtils.h"
#include "ui/widgets/KeyLayer.h"
#include "ui/widgets/Label.h"
#include "ui/widgets/Theme.h"

namespace zu {

using namespace pelio2d;
using std::string;

namespace {

const string sunGlyph = "\uF185", crossGlyph = "\uF00D";

Action* slideTo(float y)
{
    return Eased::create(MoveTo::create(0.5f, {0, y}), PowerIn(3));
}

// Overshoots full size a little before it settles. The nodes wait at scale 0 for it.
Action* popUp(float seconds)
{
    return Eased::create(ScaleTo::create(seconds, 1), BackOut);
}

} // namespace

WebViewVideoPlayer::WebViewVideoPlayer() : SlidingPanel(KeyLayer::Video) {}

WebViewVideoPlayer* WebViewVideoPlayer::create(const string& videoId, Done done)
{
    // Comes from the autorelease pool, so the caller must add it to a scene in the same frame.
    auto* panel = pooled(new WebViewVideoPlayer);
    panel->videoId = videoId;
    panel->done = std::move(done);
    return panel->init() ? panel : nullptr;
}

void WebViewVideoPlayer::onEnter()
{
    SlidingPanel::onEnter();
    setZ(200000);
    const Rect visible = pelio2d::Director::shared().visibleArea();
    // On a screen lower than the design area, the full height would cover the spinner and the close button.
    const Size pageSize(1280, std::min(720.f, visible.size.height - 48));
    // The page sits 30 below the centre. On a visible height of 600 it is 552 high and leaves a
    // strip of 54 at the top for the spinner and the button.
    build({0, 0, 0, 255}, {visible.centre() - Vec2(pageSize.width / 2, pageSize.height / 2 + 30), pageSize});
    addSpinner(visible);
    addCloseButton(visible);

    // The browser may ask when the panel is gone; the load is then refused. The strong reference
    // keeps the panel alive for the length of the answer.
    webView->onShouldLoad([panel = WeakRef(this)](WebView& view, const string& address) {
        const Ref<WebViewVideoPlayer> alive = panel.lock();
        return alive && alive->onShouldStartLoading(&view, address);
    });
    const string page = Addresses::all()["videoPage"].asText();
    webView->loadFile("zuHTML/webviewvideoplayer/" + (page.empty() ? "index.html" : page));
}

void WebViewVideoPlayer::onExit()
{
    SlidingPanel::onExit();
    spinner = closeButton = nullptr;
    // A slide that is cut off by the exit must not leave this set, or `show` and `hide` would do
    // nothing after the next entry.
    busy = false;
}

void WebViewVideoPlayer::addSpinner(const Rect& visible)
{
    Label* sun = makeLabel(sunGlyph, fonts::icons, 32, colours::white);
    // Without the glyph an empty node takes its place, so the other methods need no test for a
    // missing spinner.
    spinner = place(*background, sun ? sun : Node::create(), visible.topCentre() - Vec2(0, 18));
    spinner->setScale(0);
    spinner->runAction(RepeatForever::create(RotateBy::create(4, 360)));
}

void WebViewVideoPlayer::addCloseButton(const Rect& visible)
{
    Label* cross = makeLabel(crossGlyph, fonts::icons, 48, colours::white);
    if (cross)
        cross->setShadow({1, -1}, 0.8f, 0);
    const auto close = whileAlive(this, [this](Object* sender) { menuCallback(sender); });
    const Vec2 corner = Shared::isRtlActive() ? visible.topLeft() + Vec2(30, -20) : visible.topRight() + Vec2(-30, -20);
    Menu* menu = place(*background, Menu::create(), visible.centre());
    // The menu stands at the centre, so the corner is given relative to it: with 1280 by 720
    // visible from the origin, (1250, 700) becomes (610, 340).
    closeButton = place(*menu, LabelMenuItem::create(cross ? cross : Node::create(), close), corner - visible.centre());
    closeButton->setName("close video");
    closeButton->setTag(5);
    closeButton->setScale(0);
}

void WebViewVideoPlayer::show()
{
    // Before the panel has entered there is no background, and the order of the tests then leaves
    // `busy` unset.
    if (!background || std::exchange(busy, true))
        return;
    blockInput(true);
    background->setVisible(true);
    evaluate("autoplayVideo();");
    animate(background, Sequence::create({slideTo(0), Delay::create(0.1f), Call::create([this] { finishShowing(); })}));
}

void WebViewVideoPlayer::finishShowing()
{
    spinner->runAction(popUp(0.3f));
    // `busy` ends without waiting for the button, so the back key works before the button has
    // appeared.
    animate(closeButton, Sequence::create({Delay::create(1), popUp(0.5f)}));
    busy = false;
}

void WebViewVideoPlayer::hide()
{
    if (!background || std::exchange(busy, true))
        return;
    const float below = -pelio2d::Director::shared().visibleArea().size.height - 50;
    animate(background, Sequence::create({slideTo(below), Call::create([this] { finishHiding(); })}));
    spinner->setScale(0);
    // Stops a pop-up that is still waiting or running; otherwise it would enlarge the button again
    // after the next line.
    animate(closeButton, nullptr);
    closeButton->setScale(0);
}

void WebViewVideoPlayer::finishHiding()
{
    busy = false;
    // From here on `canClose` is false and a play request of the page is turned down.
    blockInput(false);
    background->setVisible(false);
    evaluate("resetVideo();");
}

void WebViewVideoPlayer::menuCallback(Object*)
{
    if (!canClose())
        return;
    // The slide starts first, because the owner's callback may remove the panel.
    hide();
    tellOwner(true);
}

bool WebViewVideoPlayer::backPressed()
{
    menuCallback(nullptr);
    // The key is used up even during a slide, when nothing closes.
    return true;
}

void WebViewVideoPlayer::tellOwner(bool byPerson)
{
    // The copy keeps the function alive while it runs, even if it removes the panel and `done`
    // with it.
    if (const Done callback = done)
        callback(byPerson);
}

void WebViewVideoPlayer::onJSCallback(WebView*, const string& address)
{
    // The whole address is compared, so a command with parameters would not match.
    if (address == "kavo://getData") {
        evaluate("zu.di = { videoId: " + WebViewUtils::quote(videoId, '\'') + "};");
    } else if (address == "kavo://playVideo") {
        answerPlayRequest();
    } else if (address == "kavo://close" && canClose()) {
        tellOwner(false);
        hide();
    }
}

void WebViewVideoPlayer::answerPlayRequest()
{
    // True from the start of `show` to the end of the slide-out. A hidden page is reset instead of
    // playing unseen.
    const bool canPlay = blocker->isEnabled();
    logLine("CAN PLAY %s", canPlay ? "TRUE" : "FALSE");
    evaluate(canPlay ? "playVideo();" : "resetVideo();");
    // The cast gives both branches one type, which the conditional operator needs.
    spinner->runAction(canPlay ? static_cast<Action*>(FadeOut::create(0.2f)) : FadeIn::create(0.1f));
}

bool WebViewVideoPlayer::onShouldStartLoading(WebView*, const string& address)
{
    logLine("[WEBVIEW] onShouldStartLoading %s", address.c_str());
    // Unlike `webviewWhiteList`, this refuses "mailto:".
    return WebViewUtils::isLocalOrVideo(address);
}

} // namespace zu
