#pragma once

#include "services/sharing/KavoShare.h"
#include "ui/widgets/MMenu.h"

namespace zu {

/// A row of three buttons (Facebook, Twitter, e-mail) that share the post which the scene has set, behind the parental
/// gate and the consent dialog. The first button's centre is the node's position.
class ShareMenu : public pelio2d::Node {
public:
    static ShareMenu* create(const std::string& name);

    MMenu* getMenu() const { return menu; }
    static pelio2d::Vec2 scaled(const pelio2d::Vec2& position) { return position; }
    void setTouchEnabled(bool on) { menu->setTouchEnabled(on); }
    void setMenuEnabled(bool on) { menu->setEnabled(on); }
    /// Touches follow the drawing order, so this has no effect.
    void setTouchPriority(int) {}

    void setImagePath(const std::string& path, bool flag) { share->addImage(path, flag); }
    void setTitle(const std::string& title) { share->setTitle(title); }
    void setText(const std::string& text) { share->setText(text); }

    /// What a button does. The sender's tag names the site.
    void shareContent(pelio2d::Object* sender);
    /// The same behind a gate of its own, so the adult passes two.
    void shareClicked(pelio2d::Object* sender);
    void shareParentalLock(bool passed, pelio2d::Object* sender);

private:
    ShareMenu();
    /// Returns the x of a button that follows without a gap.
    float addButton(const std::string& site, int tag, float x);

    const pelio2d::Ref<MMenu> menu;
    const pelio2d::Ref<KavoShare> share;
    const KavoSocial::Facebook facebook;
    const KavoSocial::Twitter twitter{};
    const KavoSocial::Mail mail{};
};

} // namespace zu
