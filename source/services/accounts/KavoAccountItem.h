#pragma once

#include "platform/engine/input/Listener.h"
#include "platform/engine/scene/Sprite.h"
#include "services/accounts/Kid.h"

namespace zu {

class AccountRequest;
class Incrementator;

/// Counts up by the points of the last achievement within a second, and forgets them.
void countUpLastPoints(Incrementator& counter);

/// One child: the round avatar over a plate in the child's colour, with name and points.
///
/// The small item is the chooser's; the large one has a rolling counter. A picture that the service has is downloaded
/// once and cached. When its address changes, it is shown until the new one has come. An item that has left the scene
/// is empty, and is not shown again.
class KavoAccountItem : public pelio2d::Node {
public:
    using SelectCallback = std::function<void(const std::string& uuid)>;

    static pelio2d::Ref<KavoAccountItem> create(const Kid& kid, SelectCallback callback);
    static pelio2d::Ref<KavoAccountItem> createBig(const Kid& kid, SelectCallback callback);

    /// Stores the child's colour as the profile's, and calls back. A compact item shows no outline for it.
    void select();
    /// The outline stays until the next `switchView`.
    void unselect() { selected = false; }
    /// The compact look is smaller, has no plate and takes no touch.
    void switchView(bool compact, bool animated = true);
    void setTouchEnabled(bool on) { touchEnabled = on; }
    /// Large items only.
    void startPointsAnimation();
    void repositionPointsLeaf();
    /// Shows the cached picture. Without the one of the child's address, and unless a download has just answered, it
    /// starts one.
    void reloadImage(AccountRequest* request, const std::string& body, long status);

    /// The child's, not the node's tint that the const form gives. Red is the lowest byte.
    uint32_t getColor() { return kid.color; }
    using Node::getColor;
    const std::string& getUuid() const { return kid.uuid; }

    /// The picture's shape in one colour. The caller owns the one reference.
    static pelio2d::Texture* getColoredTexture(const std::string& path, uint32_t colour);
    static uint32_t darkerColor(uint32_t colour, float factor);

    void onEnter() override;
    void onExit() override;
    bool onTouchBegan(pelio2d::Touch& touch, pelio2d::Event& event);
    void onTouchMoved(pelio2d::Touch& touch, pelio2d::Event& event);
    void onTouchEnded(pelio2d::Touch& touch, pelio2d::Event& event);
    void onTouchCancelled(pelio2d::Touch& touch, pelio2d::Event& event);
    /// Also shows or hides the pressed look.
    bool isContainsPoint(const pelio2d::Vec2& viewLocation);

private:
    struct Look;
    static const Look smallLook, largeLook;

    KavoAccountItem(const Kid& kid, SelectCallback callback, const Look& look);
    ~KavoAccountItem() override;

    pelio2d::Sprite* addPiece(const char* name, float y, int z, const pelio2d::RgbColour& colour);
    void addName();
    void addPoints();
    void showPressed(bool on);
    bool takes(const pelio2d::Touch& touch) const { return touchEnabled && touch.id() == 0; }

    const Kid kid;
    const SelectCallback selectCallback;
    const Look& look;
    pelio2d::Ref<pelio2d::TouchListener> touchListener;
    pelio2d::Ref<pelio2d::Sprite> circleSprite, pressedCircle, pressedRing, outlineSprite, avatarSprite, leafSprite;
    pelio2d::Ref<Incrementator> pointsCounter;
    bool selected = true, compact = false, pressed = false, touchEnabled = true;
};

} // namespace zu
