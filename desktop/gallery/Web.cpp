/*
 * Shows the web pages, the video panel and the sharing widgets. `sceneOf` turns a list of texts
 * and actions into a menu, and `webPages` and `sharing` are built on it. The actions look up the
 * running scene at the press, and attach what they open to that scene. The remaining two entries
 * use the static `scene` functions of the web views as their makers.
 */
#include "desktop/gallery/Gallery.h"

#include "platform/engine/base/Director.h"
#include "platform/engine/sharing/Sharing.h"
#include "platform/package/Log.h"
#include "platform/package/UserDefaults.h"
#include "services/sharing/ShareButton.h"
#include "services/sharing/ShareMenu.h"
#include "services/sharing/ShareUIHandler.h"
#include "services/web/ForParents.h"
#include "services/web/WebPageScenes.h"
#include "services/web/WebViewDialog.h"
#include "services/web/WebViewReact.h"
#include "services/web/WebViewVideoPlayer.h"
#include "ui/dialogs/ParentalLock.h"

namespace {

using namespace pelio2d;
using namespace zu;
using KavoSocial::ShareUIHandler;

using Choices = std::vector<std::pair<std::string, std::function<void()>>>;

/// A column of words, `x` from the middle of the screen.
Scene* sceneOf(const Choices& choices, float x = 0)
{
    Scene* scene = gallery::sceneWith();
    Menu* menu = Menu::create();
    scene->addChild(menu);
    // Rows sit at 250, 170, 90 and so on, 80 apart.
    float y = 330;
    for (const auto& [text, action] : choices) {
        // The action is copied into the callback, because `choices` is gone by the time of a
        // press.
        const auto run = [action = action](Object*) { action(); };
        place(*menu, MenuItemText::create(text, run, 36, colours::white, fonts::display), {x, y -= 80});
    }
    return scene;
}

Scene& runningScene()
{
    return *pelio2d::Director::shared().runningScene();
}

void reportClosed()
{
    logLine("The page has closed");
}

void showView(const std::string& name)
{
    // The view is one shared object, so parent, game, page and callback are set anew before each
    // `show()`. Otherwise it could keep those of the page before, with a parent that has since
    // been replaced.
    WebViewReact* view = WebViewReact::getInstance();
    view->setParent(&runningScene());
    view->setSelectedGame("kites");
    view->setView(name);
    view->setOnHideCallback(reportClosed);
    view->show();
}

void showVideo()
{
    constexpr auto name = "video panel";
    // The panel is made at the first press and found again by its name, so later presses in the
    // same scene show the same one. The cast below relies on no other child bearing that name.
    if (!runningScene().getChildByName(name)) {
        const auto done = [](bool byPerson) { logLine("The video was closed by %s", byPerson ? "hand" : "its page"); };
        runningScene().addChild(WebViewVideoPlayer::create("lanterns-rising", done), 0, name);
    }
    static_cast<WebViewVideoPlayer*>(runningScene().getChildByName(name))->show();
}

Scene* webPages()
{
    return sceneOf({
        {"Parents' page", [] { ForParents::create(reportClosed)->show(); }},
        {"More books", [] { showView("more-games"); }},
        {"Contact", [] { showView("contact"); }},
        {"Video", showVideo},
        {"Empty dialog", [] { pooled(WebViewDialog::create())->show(); }},
    });
}

/// The flower has no gate of its own, so a scene brings it out only after gate and consent.
void offerFlower()
{
    const auto agreed = [](bool) {
        ShareUIHandler::getInstance()->closeDialog();
        // Keeps a second round through the gate from adding another flower.
        if (!runningScene().getChildByName("flower"))
            place(runningScene(), ShareButton::create(), {200, -20})->setName("flower");
    };
    // The gate comes first and the dialog second; if the gate isn't passed, nothing follows.
    ParentalLock::ask(ParentalLock::Section::Share, [agreed](bool passed) {
        if (passed)
            ShareUIHandler::getInstance()->showWillShareDialog(agreed);
    });
}

Scene* sharing()
{
    // Makes an action that stores the outcome for later posts. The choice stays in the user
    // defaults until another replaces it.
    const auto answerWith = [](Sharing::State state) {
        return [state] { UserDefaults::setInt(Sharing::answerKey, int(state)); };
    };
    Scene* scene = sceneOf({{"Posts succeed", answerWith(Sharing::State::Success)},
                            {"Posts fail", answerWith(Sharing::State::Failure)},
                            {"Posts are cancelled", answerWith(Sharing::State::Cancelled)},
                            {"Bring the flower", offerFlower}},
                           -220);
    ShareMenu* menu = place(*scene, ShareMenu::create("share menu"), {829, 600});
    menu->setImagePath("things/lantern.png", false);
    menu->setTitle("Lanterns");
    menu->setText("We have lit all 29 lanterns.");
    return scene;
}

const gallery::Entry entries[] = {
    {"web", "The full-screen web view with its three pages, the video panel and the web-view dialog", webPages},
    {"parents-scene", "The parents' page as a scene, in the Java side's web view", ForParentsWebView::scene},
    {"books-scene", "The more-books page as a scene, in the Java side's web view", MoreGamesWebView::scene},
    {"sharing", "The share menu and the share flower; posts land in device/sharing.log", sharing},
};

} // namespace
