/*
 * Builds a tappable picture of one child from tinted sprites, sized and placed by one of two
 * static `Look` tables. The name, the points and the leaf are children of the plate
 * `circleSprite`, so fading or hiding the plate takes them along; avatar, rings and outline belong
 * to the item itself. Touches pass through `isContainsPoint`, which also sets the pressed look,
 * and a completed tap ends in `select`. The touch listener exists from `onEnter` to `onExit`, and
 * `onExit` also removes the sprites.
 */
#include "services/accounts/KavoAccountItem.h"

#include "core/Shared.h"
#include "core/Textures.h"
#include "core/Utilities.h"
#include "platform/engine/actions/Actions.h"
#include "platform/engine/base/Director.h"
#include "platform/engine/input/EventDispatcher.h"
#include "platform/package/Log.h"
#include "services/accounts/AccountFiles.h"
#include "services/accounts/KavoAccountController.h"
#include "ui/widgets/CallFunc.h"
#include "ui/widgets/Incrementator.h"
#include "ui/widgets/Mirroring.h"

#include <cmath>

namespace zu {

using namespace pelio2d;

struct KavoAccountItem::Look {
    /// Behind the names of the pictures.
    const char* suffix;
    int avatarWidth;
    float avatarY, plateY, outlineY, nameSize, nameY, pointsSize, pointsY;
};

// A large item is told by the address of its table, so a copy of `largeLook` would pass for a
// small one. Large values are one and a half times the small ones with halves dropped: 86 becomes
// 129, 55 becomes 82.
const KavoAccountItem::Look KavoAccountItem::smallLook{".png", 86, 6, -60, -21, 20, 55, 28, 20};
const KavoAccountItem::Look KavoAccountItem::largeLook{"_big.png", 129, 9, -90, -31, 30, 82, 42, 30};

namespace {

constexpr int outlineZ = 994, avatarZ = 995, ringZ = 996, plateZ = 999, textZ = 1001;
constexpr float compactScale = 0.68f, switchSeconds = 0.2f, maxNameWidth = 100, touchReach = 50;

} // namespace

void countUpLastPoints(Incrementator& counter)
{
    logLine("lastIncrementPoints=%i", Shared::getLastIncrementedPoints());
    counter.incrementValue(Shared::getLastIncrementedPoints(), -1);
    Shared::resetLastIncrementedPoints();
}

Ref<KavoAccountItem> KavoAccountItem::create(const Kid& kid, SelectCallback callback)
{
    return Ref<KavoAccountItem>::adopt(new KavoAccountItem(kid, std::move(callback), smallLook));
}

Ref<KavoAccountItem> KavoAccountItem::createBig(const Kid& kid, SelectCallback callback)
{
    return Ref<KavoAccountItem>::adopt(new KavoAccountItem(kid, std::move(callback), largeLook));
}

KavoAccountItem::KavoAccountItem(const Kid& kid, SelectCallback callback, const Look& look)
    : kid(kid), selectCallback(std::move(callback)), look(look)
{
    const RgbColour main =
        &look == &largeLook ? Shared::getSelectedProfileColorAsColor3B() : uint32colorToPLC3(kid.color);
    const RgbColour dark = uint32colorToPLC3(darkerColor(kid.color, 0.2f));
    setAnchorPoint({0.5f, 0.5f});
    setName("child-" + kid.name);

    circleSprite = addPiece("red_solid", look.plateY, plateZ, main);
    circleSprite->setCascadesOpacity(true);
    pressedCircle = addPiece("red_solid", look.plateY, plateZ, dark);
    addName();
    addPoints();
    avatarSprite =
        place(*this, KavoAccountController::getSpriteFromUUID(kid.uuid, look.avatarWidth), {0, look.avatarY}, avatarZ);
    // A null request with `noAnswer` marks a call that no download caused, the only kind that may
    // start one. Without an address, the sprite placed above stays.
    if (!kid.avatarUrl.empty())
        reloadImage(nullptr, "", AccountRequest::noAnswer);
    outlineSprite = addPiece("outline_white", look.outlineY, outlineZ, colours::white);
    addPiece("red_circle", look.avatarY + 1, ringZ, main);
    pressedRing = addPiece("red_circle", look.avatarY, ringZ, dark);

    pressedCircle->setOpacity(128);
    pressedRing->setOpacity(128);
    showPressed(false);
}

KavoAccountItem::~KavoAccountItem() = default;

Sprite* KavoAccountItem::addPiece(const char* name, float y, int z, const RgbColour& colour)
{
    Sprite* piece = Sprite::create(std::string("accounts/") + name + look.suffix);
    // An empty sprite stands in for a missing picture, because later code uses the pieces without
    // a null check.
    if (!piece)
        piece = Sprite::create();
    piece->setColor(colour);
    return place(*this, piece, {0, y}, z);
}

void KavoAccountItem::addName()
{
    // More never fit, and each one that is taken away costs a layout.
    constexpr size_t maxCharacters = 64;
    std::wstring letters = decode(kid.name, Decoding::Lenient).substr(0, maxCharacters);
    Label* label = makeLabel(encode(letters), getFont(fonts::displayRegular), look.nameSize, colours::white);
    if (!place(*circleSprite, label, {middleOf(*circleSprite).x, look.nameY}, textZ))
        return;
    // Letters are cut from the decoded text, so no multi-byte sequence is split. "Alexandrina"
    // becomes "Alexandrin...", then "Alexandri...", until it fits. The check for empty ends the
    // loop even if the dots alone are too wide.
    while (label->getContentSize().width > maxNameWidth && !letters.empty()) {
        letters.pop_back();
        label->setString(encode(letters + L"..."));
    }
}

void KavoAccountItem::addPoints()
{
    const char* font = getFont(fonts::displayRegular);
    const float middle = middleOf(*circleSprite).x;
    leafSprite = placeAnchored(*circleSprite, Sprite::create("accounts/white_leaf.png"), {0, 0.5f}, {}, textZ);

    if (&look == &largeLook) {
        // Starts at the total before the last gain, so that `startPointsAnimation` ends on the
        // total: with 120 points, 20 of them new, it shows 100 and rolls up to 120.
        const int before = std::max(kid.points, 0) - Shared::getLastIncrementedPoints();
        pointsCounter = place(*circleSprite, Incrementator::create(before, colours::white, look.pointsSize, font),
                              {middle - 9, look.pointsY}, textZ);
        pointsCounter->setSizeCHangedCallback(whileAlive(this, [this] { repositionPointsLeaf(); }));
        if (leafSprite)
            leafSprite->setScale(1.5f);
        // The callback reports only later changes of size, so the leaf needs this first placing.
        return repositionPointsLeaf();
    }
    const Label* label =
        place(*circleSprite, makeLabel(std::to_string(kid.points), font, look.pointsSize, colours::white),
              {middle - 6, look.pointsY}, textZ);
    if (label && leafSprite)
        leafSprite->setPosition(middle - 6 + label->getContentSize().width / 2, look.pointsY);
}

void KavoAccountItem::repositionPointsLeaf()
{
    if (pointsCounter && leafSprite)
        leafSprite->setPosition(middleOf(*circleSprite).x + pointsCounter->getContentSize().width / 2, look.pointsY);
}

void KavoAccountItem::startPointsAnimation()
{
    if (pointsCounter)
        countUpLastPoints(*pointsCounter);
}

void KavoAccountItem::reloadImage(AccountRequest* request, const std::string&, long status)
{
    if (status != 200 && status != AccountRequest::noAnswer)
        return;
    const std::string path = accountFilePath(kid.uuid);
    const Ref<Texture> picture = KavoAccountController::getCachedAvatar(kid.uuid);
    if (picture) {
        avatarSprite->setTexture(picture);
        // The new picture may differ in size from the old one, so the visible part and the scale
        // are set again. In a small item, a picture 344 wide gets the scale 86 / 344 = 0.25.
        avatarSprite->setTextureRect(Rect({}, picture->contentSize()));
        avatarSprite->setScale(look.avatarWidth / picture->contentSize().width);
    }
    // The answer to a download never starts another, so an address that keeps failing causes no
    // endless requests. The address stored for the file tells whether the cached picture is still
    // the current one.
    if (!request && (!picture || AccountRequest::getFromFile(pictureSourcePath(path)) != kid.avatarUrl))
        AccountRequest::getpngRequest(whileAlive(this, [this](auto... reply) { reloadImage(reply...); }), kid.avatarUrl,
                                      path);
}

void KavoAccountItem::select()
{
    if (!compact) {
        selected = true;
        outlineSprite->setVisible(true);
    }
    Shared::setSelectedProfileColor(kid.color);
    if (selectCallback)
        selectCallback(kid.uuid);
}

void KavoAccountItem::switchView(bool toCompact, bool animated)
{
    compact = toCompact;
    // Going compact drops the selection, and coming back does not restore it.
    selected = selected && !compact;
    outlineSprite->setVisible(selected);

    const uint8_t opacity = compact ? 0 : 255;
    const float factor = compact ? compactScale : 1;
    // Ends a fade still under way, whose last step could otherwise hide a plate that has just been
    // shown again.
    circleSprite->stopActions();
    if (!animated) {
        circleSprite->setOpacity(opacity);
        circleSprite->setVisible(!compact);
        return setScale(factor);
    }
    if (!compact)
        circleSprite->setVisible(true);
    const auto settle = [plate = circleSprite.get(), toCompact] { plate->setVisible(!toCompact); };
    circleSprite->runAction(Sequence::create({FadeTo::create(switchSeconds, opacity), CallFunc::create(settle)}));
    runAction(ScaleTo::create(switchSeconds, factor));
}

Texture* KavoAccountItem::getColoredTexture(const std::string& path, uint32_t colour)
{
    return getSilhouetteTexture(path, uint32colorToPLC3(colour));
}

// Scales red, green and blue, drops fractions, and makes the result opaque whatever the input's
// top byte is. With the factor 0.2, 0xFF00FFFF gives 0xFF003333, since 255 becomes 51. The factor
// should lie between 0 and 1, as a larger product would wrap around in its byte.
uint32_t KavoAccountItem::darkerColor(uint32_t colour, float factor)
{
    uint32_t darker = 0xFF000000;
    for (const int shift : {0, 8, 16})
        darker |= uint8_t(int(uint8_t(colour >> shift) * factor)) << shift;
    return darker;
}

void KavoAccountItem::onEnter()
{
    // `onExit` gives the listener up, so each entry makes a new one. Its lambdas hold a bare
    // `this`, so it must not outlast the item.
    touchListener = TouchListener::create();
    touchListener->began = [this](Touch& touch, Event& event) { return onTouchBegan(touch, event); };
    touchListener->moved = [this](Touch& touch, Event& event) { onTouchMoved(touch, event); };
    touchListener->ended = [this](Touch& touch, Event& event) { onTouchEnded(touch, event); };
    touchListener->cancelled = [this](Touch& touch, Event& event) { onTouchCancelled(touch, event); };
    touchListener->setSwallows(true);
    pelio2d::Director::shared().events().add(touchListener, this);
    Node::onEnter();
}

void KavoAccountItem::onExit()
{
    removeAllChildrenWithCleanup(true);
    pelio2d::Director::shared().events().remove(std::exchange(touchListener, nullptr));
    Node::onExit();
}

void KavoAccountItem::showPressed(bool on)
{
    pressedCircle->setVisible(on);
    pressedRing->setVisible(on);
}

bool KavoAccountItem::isContainsPoint(const Vec2& viewLocation)
{
    // View coordinates run down from the top and world coordinates up from the bottom: in a window
    // 768 high, a touch at 100 lies at 668. The hit area is a square around the item's position,
    // and a distance of exactly 50 is already outside.
    const Vec2 point(viewLocation.x, pelio2d::Director::shared().windowSize().height - viewLocation.y);
    const Vec2 distance = point - (getParent() ? getParent()->toWorld(getPosition()) : getPosition());
    const bool isInside = std::abs(distance.x) < touchReach && std::abs(distance.y) < touchReach;
    if (isInside && compact)
        return false;
    showPressed(isInside);
    return isInside;
}

bool KavoAccountItem::onTouchBegan(Touch& touch, Event&)
{
    if (!takes(touch) || !isContainsPoint(touch.viewLocation()))
        return false;
    return pressed = true;
}

void KavoAccountItem::onTouchMoved(Touch& touch, Event&)
{
    if (takes(touch))
        isContainsPoint(touch.viewLocation());
}

void KavoAccountItem::onTouchEnded(Touch& touch, Event& event)
{
    // Sliding off the item and back still selects, because moving changes only the look and not
    // `pressed`. Letting go outside does not, nor does a touch during which the item became
    // compact.
    if (takes(touch) && isContainsPoint(touch.viewLocation()) && pressed) {
        playClick();
        select();
    }
    // Runs even if touches were switched off meanwhile, so no pressed look is left behind.
    onTouchCancelled(touch, event);
}

void KavoAccountItem::onTouchCancelled(Touch&, Event&)
{
    pressed = false;
    showPressed(false);
}

} // namespace zu
