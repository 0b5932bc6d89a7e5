#pragma once

#include <string>

/// The sites that a post can go to.
namespace KavoSocial {

enum SiteType : int { facebookSite, mailSite, twitterSite, wechatSite };

class SiteConfig {
public:
    virtual ~SiteConfig() = default;
    /// A `SiteType`.
    virtual int getSiteType() const = 0;
};

class Facebook : public SiteConfig {
public:
    explicit Facebook(std::string apiID) : apiID(std::move(apiID)) {}
    int getSiteType() const override { return facebookSite; }
    std::string getApiID() const { return apiID; }

private:
    std::string apiID;
};

class Mail : public SiteConfig {
public:
    int getSiteType() const override { return mailSite; }
};

class Twitter : public SiteConfig {
public:
    int getSiteType() const override { return twitterSite; }
};

/// Offered to other books; the sample book doesn't use it.
class Wechat : public SiteConfig {
public:
    int getSiteType() const override { return wechatSite; }
};

} // namespace KavoSocial
