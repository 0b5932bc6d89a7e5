/*
 * Gathers the parts of a post in members and sends them to ShareBridge after two questions. The
 * site is copied first, then the parental gate is asked, then ShareUIHandler's consent dialog, and
 * a yes to both leads to the bridge call for that site. The members are read only at that last
 * step, so what was set while a dialog was open goes into the post.
 */
#include "services/sharing/KavoShare.h"

#include "platform/package/Log.h"
#include "services/sharing/ShareBridge.h"
#include "services/sharing/ShareUIHandler.h"
#include "ui/dialogs/ParentalLock.h"

namespace zu {

using namespace pelio2d;
using namespace KavoSocial;

KavoShare* KavoShare::create()
{
    KavoShare* share = pooled(new KavoShare);
    share->retain();
    return share;
}

void KavoShare::addImage(const std::string& path, bool flag)
{
    imagePath = path;
    imageFlag = flag;
}

void KavoShare::addVideo(const std::string& path, bool flag)
{
    videoPath = path;
    videoFlag = flag;
}

void KavoShare::chooseSite(const SiteConfig* site)
{
    // A null site leaves -1 and an empty apiID, since dynamic_cast of null is null. A site other
    // than Facebook also clears the id left by an earlier choice.
    siteType = site ? site->getSiteType() : -1;
    const auto* facebook = dynamic_cast<const Facebook*>(site);
    apiID = facebook ? facebook->getApiID() : "";
}

void KavoShare::sharePost(const SiteConfig* site)
{
    // This comes before the gate because the answer arrives later, when the site may be gone.
    chooseSite(site);
    ParentalLock::ask(ParentalLock::Section::Share,
                      [self = Ref(this)](bool passed) { self->shareParentalLock(passed); });
}

void KavoShare::sharePostWithouthParentalLock(const SiteConfig* site)
{
    chooseSite(site);
    shareParentalLock(true);
}

void KavoShare::shareParentalLock(bool passed)
{
    if (passed)
        ShareUIHandler::getInstance()->showWillShareDialog(
            [self = Ref(this)](bool agreed) { self->sharePostCallback(agreed); });
}

void KavoShare::sharePostCallback(bool agreed)
{
    if (!agreed)
        return;
    // The video wins if both paths are set. A later addImage does not change that; only an empty
    // path given to addVideo does.
    const bool isVideo = !videoPath.empty();
    switch (siteType) {
    case facebookSite:
        return isVideo ? ShareBridge::sendVideoFacebookPost(apiID, title, text, videoPath, videoFlag)
                       : ShareBridge::sendRegularFacebookPost(apiID, title, text, imagePath, imageFlag);
    case mailSite:
        // Mail takes both paths but has one flag, so with a video the image's flag is dropped.
        return ShareBridge::sendMail(title, text, imagePath, videoPath, isVideo ? videoFlag : imageFlag);
    case twitterSite:
        return isVideo ? ShareBridge::sendVideoTwitterPost(title, text, videoPath, videoFlag)
                       : ShareBridge::sendRegularTwitterPost(title, text, imagePath, imageFlag);
    case wechatSite:
        return isVideo ? ShareBridge::sendVideoWechatPost(title, videoPath, videoFlag)
                       : ShareBridge::sendImageWechatPost(title, imagePath, imageFlag);
    default:
        logWarning("WARNING: KAVO SHARE - INVALID SITE TYPE");
    }
}

} // namespace zu
