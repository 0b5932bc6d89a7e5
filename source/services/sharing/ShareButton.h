#pragma once

#include "platform/engine/base/WeakRef.h"
#include "platform/engine/sharing/Sharing.h"
#include "ui/widgets/MenuItemToggle.h"

namespace zu {

/// A round button that opens into a flower of five petals, each of which recommends the book on one site.
///
/// It has no parental gate of its own. The flower stands half a window to the right of and above the node's position,
/// as a menu's items do. After a petal's tap the petals are disabled until the SDK has answered and its alert is
/// closed. Texts, pictures and credentials are the "share" entry of `Addresses`. GL thread.
class ShareButton : public pelio2d::Node {
public:
    using Sharing = pelio2d::Sharing;
    using Dictionary = pelio2d::Dictionary;

    static ShareButton* create();

    /// What the centre does.
    void toggleState();
    /// What a petal does. The sender's tag names the site.
    void shareContent(pelio2d::Object* sender);
    static void shareResultHandler(Sharing::State state, Sharing::Platform platform, const Dictionary* shared,
                                   const Dictionary* errors);

    void enableCenter() { toggle->setEnabled(true); }
    void setPetalsEnabled(bool on) { petalMenu->setEnabled(on); }
    void setTouchEnabled(bool on);
    void setTouchMode(pelio2d::TouchMode mode);
    /// Touches follow the drawing order, so this has no effect.
    void setTouchPriority(int) {}
    /// The next post replaces it.
    void setContent(Dictionary* value) { content = value; }
    void setScreenshotNode(pelio2d::Node* node) { screenshotNode = node; }

    /// The button of the latest post, while it lives.
    inline static ShareButton* selfPointer = nullptr;

private:
    struct Site;

    ShareButton();
    ~ShareButton() override;
    void addPetals();
    void handToInstagram();
    void post(const Site& site);

    const pelio2d::Ref<MMenu> petalMenu, toggleMenu;
    pelio2d::Ref<MenuItemToggle> toggle;
    bool open = false;
    pelio2d::Ref<Dictionary> content;
    pelio2d::WeakRef<pelio2d::Node> screenshotNode;
};

/// For the SDK's authorisation results, which need no reaction.
inline void authorizeHandler(pelio2d::Sharing::State, pelio2d::Sharing::Platform, const pelio2d::Dictionary*) {}

} // namespace zu
