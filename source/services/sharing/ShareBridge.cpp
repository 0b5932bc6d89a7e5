/*
 * Turns each kind of post into one Post record and passes it to the single function the host
 * installed. The senders differ only in which fields they leave empty, so the installed function
 * can tell an image post from a video post by the paths.
 */
#include "services/sharing/ShareBridge.h"

namespace KavoSocial {

namespace {

std::function<void(const ShareBridge::Post&)> installedPoster;

void send(const ShareBridge::Post& post)
{
    // Calling an empty std::function would throw, so this test is what lets a post go nowhere
    // quietly.
    if (installedPoster)
        installedPoster(post);
}

} // namespace

void ShareBridge::install(std::function<void(const Post&)> poster)
{
    // Replaces the earlier function; an empty one makes send drop posts again.
    installedPoster = std::move(poster);
}

void ShareBridge::sendMail(Text title, Text text, Text imagePath, Text videoPath, bool flag)
{
    // The values follow the field order of Post: site, application id, title, text, image, video,
    // flag. Five of them are strings, so the compiler would not notice two being swapped.
    send({mailSite, "", title, text, imagePath, videoPath, flag});
}

void ShareBridge::sendRegularFacebookPost(Text applicationId, Text title, Text text, Text imagePath, bool flag)
{
    send({facebookSite, applicationId, title, text, imagePath, "", flag});
}

void ShareBridge::sendVideoFacebookPost(Text applicationId, Text title, Text text, Text videoPath, bool flag)
{
    send({facebookSite, applicationId, title, text, "", videoPath, flag});
}

void ShareBridge::sendRegularTwitterPost(Text title, Text text, Text imagePath, bool flag)
{
    send({twitterSite, "", title, text, imagePath, "", flag});
}

void ShareBridge::sendVideoTwitterPost(Text title, Text text, Text videoPath, bool flag)
{
    send({twitterSite, "", title, text, "", videoPath, flag});
}

void ShareBridge::sendImageWechatPost(Text title, Text imagePath, bool flag)
{
    // WeChat posts carry no text, so the fourth field stays empty here and in the video form.
    send({wechatSite, "", title, "", imagePath, "", flag});
}

void ShareBridge::sendVideoWechatPost(Text title, Text videoPath, bool flag)
{
    send({wechatSite, "", title, "", "", videoPath, flag});
}

} // namespace KavoSocial
