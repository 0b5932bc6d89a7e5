#pragma once

#include "services/sharing/SiteConfig.h"

#include <functional>
#include <string>

namespace KavoSocial {

/// Where posts leave for the platform's own share implementation.
///
/// The host installs a function that posts, and reports progress and outcome through `ShareUIHandler`: the desktop's is
/// in desktop/SharePoster.h. Without one, posts are dropped. GL thread.
class ShareBridge {
public:
    using Text = const std::string&;

    /// What a site does not take is empty.
    struct Post {
        SiteType site;
        std::string applicationId, title, text, imagePath, videoPath;
        bool flag;
    };
    static void install(std::function<void(const Post&)> poster);

    static void sendMail(Text title, Text text, Text imagePath, Text videoPath, bool flag);
    static void sendRegularFacebookPost(Text applicationId, Text title, Text text, Text imagePath, bool flag);
    static void sendVideoFacebookPost(Text applicationId, Text title, Text text, Text videoPath, bool flag);
    static void sendRegularTwitterPost(Text title, Text text, Text imagePath, bool flag);
    static void sendVideoTwitterPost(Text title, Text text, Text videoPath, bool flag);
    static void sendImageWechatPost(Text title, Text imagePath, bool flag);
    static void sendVideoWechatPost(Text title, Text videoPath, bool flag);
    /// For other kinds of device: the answer never comes.
    static void isFBGranted(Text, std::function<void(bool)>) {}
};

} // namespace KavoSocial
