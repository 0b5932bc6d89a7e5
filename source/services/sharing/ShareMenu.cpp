/*
 * Shows a row of Facebook, Twitter and mail buttons that share through one KavoShare. A tap
 * reaches shareContent, which turns the button's tag into a site configuration and calls
 * sharePost, where the parental gate and the consent follow. The configurations are members of the
 * row, and the KavoShare is reused for each tap.
 */
#include "services/sharing/ShareMenu.h"

#include "network/http/Addresses.h"
#include "platform/engine/base/WeakRef.h"
#include "platform/engine/scene/Sprite.h"
#include "services/sharing/ShareTag.h"
#include "ui/dialogs/ParentalLock.h"
#include "ui/widgets/MenuItemSprite.h"

namespace zu {

using namespace pelio2d;

ShareMenu* ShareMenu::create(const std::string& name)
{
    ShareMenu* row = pooled(new ShareMenu);
    row->setName(name);
    return row;
}

ShareMenu::ShareMenu()
    : menu(MMenu::create()), share(Ref<KavoShare>::adopt(KavoShare::create())),
      facebook(Addresses::all()["share"]["menuFacebookId"].asText())
{
    addButton("facebook", shareTag::facebook, 0);
    const float afterTwitter = addButton("twitter", shareTag::twitter, 54);
    addButton("mail", shareTag::mail, afterTwitter);
    place(*this, menu.get(), {0, 0});
}

float ShareMenu::addButton(const std::string& site, int tag, float x)
{
    const std::string picture = "images/share/menu/" + site;
    auto* button = MenuItemSprite::create(Sprite::create(picture + ".png"), Sprite::create(picture + "_hover.png"),
                                          whileAlive(this, [this](Object* sender) { shareContent(sender); }));
    // If the button cannot be placed, its own x is returned, so the next button moves into the
    // gap.
    if (!place(*menu, button, scaled({x, 0})))
        return x;
    button->setTag(tag);
    button->setName(site + " button");
    return button->getPositionX() + button->getContentSize().width;
}

void ShareMenu::shareContent(Object* sender)
{
    playClick();
    // The pointers lead to members of this row, and they need to last only for the call, because
    // sharePost copies what it uses.
    const std::map<int, const KavoSocial::SiteConfig*> sites{
        {shareTag::facebook, &facebook}, {shareTag::twitter, &twitter}, {shareTag::mail, &mail}};
    const auto* button = dynamic_cast<Node*>(sender);
    // A sender that is no node is looked up under tag 0. A tag without an entry shares nothing,
    // though the click was played.
    if (const auto site = sites.find(button ? button->getTag() : 0); site != sites.end())
        share->sharePost(site->second);
}

void ShareMenu::shareClicked(Object* sender)
{
    // Both references are held by the callback, so the row and the button outlast the time the
    // gate is open.
    ParentalLock::ask(ParentalLock::Section::Share, [self = Ref(this), button = Ref(sender)](bool passed) {
        self->shareParentalLock(passed, button);
    });
}

void ShareMenu::shareParentalLock(bool passed, Object* sender)
{
    if (passed)
        shareContent(sender);
}

} // namespace zu
