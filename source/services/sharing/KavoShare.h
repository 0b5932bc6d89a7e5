#pragma once

#include "platform/engine/base/Dictionary.h"
#include "services/sharing/SiteConfig.h"

namespace zu {

/// Collects one post, and hands it to `KavoSocial::ShareBridge` once an adult has passed the parental gate and agreed.
///
/// The open dialogs keep it alive, and it copies what it needs of the site, so its owner may go at any time. The post
/// keeps its content until that is set again. GL thread.
class KavoShare : public pelio2d::Object {
public:
    /// The caller owns one reference.
    [[nodiscard]] static KavoShare* create();

    /// The flags are passed on to the bridge. A video makes the post a video post.
    void addImage(const std::string& path, bool flag);
    void addVideo(const std::string& path, bool flag);
    void setTitle(const std::string& value) { title = value; }
    void setText(const std::string& value) { text = value; }
    /// For other kinds of device.
    void addContent(const pelio2d::Dictionary*) {}

    void sharePost(const KavoSocial::SiteConfig* site);
    void sharePostWithouthParentalLock(const KavoSocial::SiteConfig* site);
    void shareParentalLock(bool passed);
    void sharePostCallback(bool agreed);

private:
    void chooseSite(const KavoSocial::SiteConfig* site);

    std::string imagePath, videoPath, title, text;
    bool videoFlag = false, imageFlag = false;
    int siteType = -1;
    std::string apiID;
};

} // namespace zu
