/*
 * Carries a post from the share bridge to the sharing module and shows dialogs around it. The
 * installed function fills a dictionary, shows the started dialog, then opens, configures and
 * shares; the callback turns the final state into a dialog.
 */
#include "desktop/SharePoster.h"

#include "platform/engine/sharing/Sharing.h"
#include "services/sharing/ShareBridge.h"
#include "services/sharing/ShareUIHandler.h"

namespace desktop {

namespace {

using KavoSocial::ShareBridge;
using KavoSocial::ShareUIHandler;
using pelio2d::Sharing;

/// In the order of `KavoSocial::SiteType`.
constexpr Sharing::Platform platforms[] = {Sharing::Platform::Facebook, Sharing::Platform::Mail,
                                           Sharing::Platform::Twitter, Sharing::Platform::Wechat};

// Cancelling just closes the dialog; otherwise the finished dialog gets true for Success and false
// for any other state.
void showOutcome(Sharing::State state)
{
    if (state == Sharing::State::Cancelled)
        ShareUIHandler::getInstance()->closeDialog();
    else
        ShareUIHandler::getInstance()->showSharingFinishedDialog(state == Sharing::State::Success);
}

void send(const ShareBridge::Post& post)
{
    pelio2d::Dictionary* content = pelio2d::Dictionary::create();
    content->set("title", post.title);
    content->set("content", post.text);
    content->set("image", post.imagePath);
    content->set("video", post.videoPath);

    // Comes before the sharing, so that an outcome reported at once isn't covered by this dialog.
    ShareUIHandler::getInstance()->showStartedSharingDialog(false);
    Sharing::open("desktop", false);
    // The site's value is the index: 1 gives Mail.
    Sharing::configure(platforms[post.site], nullptr);
    Sharing::share(platforms[post.site], content, [](Sharing::State state, auto...) { showOutcome(state); });
}

} // namespace

void installSharePoster()
{
    ShareBridge::install(send);
}

} // namespace desktop
