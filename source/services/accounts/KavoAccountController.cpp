/*
 * Runs the chooser node: adds its items and buttons, lays them out, and turns taps into a profile
 * choice or a way to the login or the companion app. A pick goes from selectCallback to
 * reposition, which clears idle, moves the items and leaves it to enableMoving to end the pause;
 * doCallback tells the owner. The flags idle and collapsed decide what a tap does, and instance
 * marks the chooser in use, so that one that has left the scene is not rebuilt. Static helpers at
 * the end make large profile pictures with points.
 */
#include "services/accounts/KavoAccountController.h"

#include "core/Shared.h"
#include "core/Utilities.h"
#include "device/NativeManager.h"
#include "device/PLFlurry.h"
#include "network/http/Addresses.h"
#include "platform/engine/actions/Actions.h"
#include "platform/engine/base/Director.h"
#include "platform/engine/base/View.h"
#include "platform/engine/scene/Sprite.h"
#include "platform/package/Log.h"
#include "services/accounts/DialogLogin.h"
#include "services/accounts/KavoAccountItem.h"
#include "services/accounts/ScreenFader.h"
#include "ui/dialogs/ParentalLock.h"
#include "ui/widgets/CallFunc.h"
#include "ui/widgets/Incrementator.h"
#include "ui/widgets/MMenu.h"
#include "ui/widgets/MenuItemImage.h"
#include "ui/widgets/Mirroring.h"

#include <cmath>

namespace zu {

using namespace pelio2d;

namespace {

constexpr auto companionScheme = "brightmoss://", addChildPath = "create-child";
constexpr int chooserTag = 35, familyTag = 10001, ghostTag = 10002, noTag = -1;
// The fader at 50 lies behind the items, which have 100 or more, so the spread-out children stay
// in front of it. pointsZ orders labels inside a picture, not in the chooser.
constexpr int chooserZ = 999, faderZ = 50, itemZ = 100, selectedZ = 206, pointsZ = 1001;
constexpr float busySeconds = 0.4f, slideDistance = 190;

// The chooser stands in the centre of the screen, and the following are in its space.

Size visibleSize()
{
    return pelio2d::Director::shared().visibleArea().size;
}

// The point lies 70 beyond the side edge of the visible area: with a width of 1000 it is 500 + 70
// = 570 from the centre. New items start here, and removed ones slide back to it.
Vec2 offScreenCorner()
{
    const Size size = visibleSize();
    return Vec2(0, size.height / 2) + Vec2(size.width / 2 + 70, 70) * ltrOrRtl(-1.f, 1.f);
}

/// The height is for a frame of 16:9. A wider one cuts the top off the design area, and the place moves down with it.
Vec2 cornerPlace(float fromFirstPlace, float y)
{
    constexpr float firstPlace = 73;
    const Size design = View::standardDesign, frame = pelio2d::Director::shared().view()->frameSize();
    const bool isWide = frame.width / frame.height > 1.7777778f;
    // A design area of, say, 1000 by 700 in a 2:1 frame keeps a height of 500, so the cut is 200
    // and the place moves down by 100.
    const float cut = isWide ? std::trunc(design.height - frame.height * design.width / frame.width) : 0;
    return mirrored({-visibleSize().width / 2 + firstPlace + fromFirstPlace, y - cut / 2});
}

Action* elasticMove(const Vec2& target)
{
    return Eased::create(MoveTo::create(0.8f, target), ElasticOut(0.6f));
}

/// Returns the label's width.
float addPointsLabel(Node& picture, float fontSize, float y)
{
    Label* label = makeLabel(std::to_string(Shared::getPoints()), getFont(fonts::bodyBold), fontSize, colours::white);
    place(picture, label, {middleOf(picture).x - 6, y}, pointsZ);
    return label ? label->getContentSize().width : 0;
}

void addLeaf(Node& picture, float offset, float y)
{
    placeAnchored(picture, Sprite::create("accounts/white_leaf.png"), {0, 0.5f}, {middleOf(picture).x - 6 + offset, y},
                  pointsZ);
}

} // namespace

WeakRef<Incrementator> KavoAccountController::ghostIncrement;

KavoAccountController::KavoAccountController() = default;

KavoAccountController::~KavoAccountController()
{
    if (instance == this)
        instance = nullptr;
}

KavoAccountController* KavoAccountController::create(Node* host, SenderCallback onSelect, SenderCallback second,
                                                     SenderCallback onLeave)
{
    if (!host)
        return nullptr;
    auto* chooser = pooled(new KavoAccountController);
    chooser->parentNode = host;
    chooser->secondCallback = std::move(second);
    chooser->onLeave = std::move(onLeave);
    chooser->setTag(chooserTag);
    return chooser->initDialogs(std::move(onSelect)) ? chooser : nullptr;
}

bool KavoAccountController::initDialogs(SenderCallback callback)
{
    if (!Layer::init())
        return false;
    instance = this;
    onSelect = std::move(callback);
    setPosition(pelio2d::Director::shared().visibleArea().centre());
    generateChildrens(true);
    regenerateFromServer();
    return true;
}

void KavoAccountController::show()
{
    if (const Ref<Node> host = parentNode.lock())
        host->addChild(this, chooserZ, chooserTag);
}

void KavoAccountController::dismiss()
{
    removeFromParentAndCleanup(true);
}

void KavoAccountController::onExit()
{
    if (const auto request = std::exchange(refreshRequest, nullptr))
        request->stop();
    // The chooser of the next scene is made before this one leaves.
    if (instance == this)
        instance = nullptr;
    itemsByUuid.clear();
    fader = nullptr;
    removeAllChildrenWithCleanup(true);
    Layer::onExit();
}

KavoAccountItem* KavoAccountController::findByUuid(const std::string& uuid) const
{
    const auto found = itemsByUuid.find(uuid);
    return found == itemsByUuid.end() ? nullptr : found->second.get();
}

void KavoAccountController::after(float seconds, std::function<void()> function)
{
    runAction(Sequence::create({Delay::create(seconds), CallFunc::create(std::move(function))}));
}

void KavoAccountController::addChildren(const Kid& kid)
{
    if (findByUuid(kid.uuid))
        return;
    const auto item =
        KavoAccountItem::create(kid, whileAlive(this, [this](const std::string& uuid) { selectCallback(uuid); }));
    itemsByUuid[kid.uuid] = place(*this, item.get(), offScreenCorner(), itemZ);
}

void KavoAccountController::removeChildrens(bool animated)
{
    // Emptying the map first means that a layout or a lookup no longer meets the leaving items,
    // and a child with the same UUID can get a new item while the old one still slides out.
    for (const auto& [uuid, item] : std::exchange(itemsByUuid, {})) {
        item->setTouchEnabled(false);
        removeNicelyNode(item, animated);
    }
    for (const int tag : {familyTag, ghostTag})
        if (Node* button = getChildByTag(tag)) {
            // While it fades out, a new button may already have its tag.
            button->setTag(noTag);
            removeNicelyNode(button, animated);
        }
    shown = false;
}

void KavoAccountController::removeNicelyNode(Node* node, bool animated)
{
    if (!animated)
        return removeChild(node);
    // A layout move still under way would pull the node to its old place at the same time.
    node->stopActions();
    node->runAction(
        Sequence::create({elasticMove(offScreenCorner()), CallFunc::create([node] { node->removeFromParent(); })}));
}

// A call during the pause after a layout is dropped, not queued, so selectCallback and close test
// idle before they flip collapsed.
void KavoAccountController::reposition(bool animated)
{
    if (!idle)
        return;
    laidOut = true;
    if (!AccountRequest::isLoggedIn())
        return Shared::setSelectedProfileId("");

    // This has to precede arrangeItems, whose select call reports to selectCallback. With idle
    // still true, that would pass for a tap and flip the list again.
    idle = false;
    unselectAll();
    arrangeItems(animated);
    after(busySeconds, [this] { enableMoving(); });
}

// With three children, collapsed, the selected one stands at offset 0 with z 206 and the others at
// 29 and 43 with z 205 and 204, so each lies behind the one before. Spread out, the others stand
// at 110 and 220. Their order is that of the UUIDs, since the map is sorted.
void KavoAccountController::arrangeItems(bool animated)
{
    constexpr float rowY = 309, rowStep = 110, stackY = 315, stackStart = 29, stackStep = 14;
    const std::string selectedUuid = Shared::getSelectedProfileId();
    int others = 0;
    for (const auto& [uuid, item] : itemsByUuid) {
        Vec2 target = cornerPlace(0, rowY);
        if (uuid == selectedUuid) {
            if (collapsed)
                item->setZ(selectedZ);
            item->select();
        } else if (collapsed) {
            target = cornerPlace(stackStart + stackStep * others++, stackY);
            item->setZ(selectedZ - others);
            item->switchView(true, animated);
        } else {
            target = cornerPlace(rowStep * ++others, rowY);
        }

        if (animated)
            item->runAction(elasticMove(target));
        else
            item->setPosition(target);
        if (!collapsed)
            item->switchView(false, animated);
    }
}

void KavoAccountController::enableMoving()
{
    // idle has to be true before a waiting rebuild starts, or that would be put off again. The
    // pending flag is cleared before the call, so a request made during the rebuild is kept.
    idle = shown = true;
    if (std::exchange(regeneratePending, false))
        generateChildrens(regenerateAnimated);
}

void KavoAccountController::unselectAll()
{
    // Goes through the child nodes rather than the map, so items still sliding out are unselected
    // too.
    for (const auto& child : getChildren())
        if (auto* item = dynamic_cast<KavoAccountItem*>(child.get()))
            item->unselect();
}

// With children A and B and A in front, a tap on A stores it as openedFromUuid and spreads the
// list. A tap on B then selects B, collapses the list and has doCallback run 0.6 seconds later.
void KavoAccountController::selectCallback(const std::string& uuid)
{
    // A layout selects an item too, and that reports here.
    if (!idle)
        return;
    if (itemsByUuid.size() == 1) {
        Shared::setSelectedProfileId(uuid);
        return after(0.1f, [this] { doCallback(); });
    }

    if (collapsed) {
        PLFlurry::logEvent("CURRENT ACCOUNT click");
        openedFromUuid = uuid;
        fader = ScreenFader::create(whileAlive(this, [this] { close(); }));
        addChild(fader, faderZ);
    } else {
        PLFlurry::logEvent("CURRENT ACCOUNT switch", "select", uuid == openedFromUuid ? "uuid resume" : "uuid switched",
                           false);
        PLFlurry::logEvent("CURRENT ACCOUNT number of items", "items", std::to_string(itemsByUuid.size()), false);
        // Stored before reposition, because arrangeItems reads it to decide which child stands in
        // front.
        Shared::setSelectedProfileId(uuid);
        after(0.6f, [this] { doCallback(); });
        removeFader();
    }
    collapsed = !collapsed;
    reposition(true);
}

void KavoAccountController::doCallback()
{
    // The callback may dismiss the chooser. This reference keeps the object until the instance
    // test below, which then skips the rebuild because onExit has cleared instance.
    const Ref<KavoAccountController> alive(this);
    if (const auto callback = onSelect)
        callback(nullptr);
    if (instance == this)
        generateChildrens(false);
}

void KavoAccountController::close()
{
    if (collapsed || !idle)
        return;
    collapsed = true;
    reposition(true);
    removeFader();
}

void KavoAccountController::removeFader()
{
    // The fader's own callback can lead here through close, so the local reference keeps the node
    // until it has been removed.
    if (const Ref<Node> leaving = std::exchange(fader, nullptr))
        leaving->removeFromParent();
}

void KavoAccountController::generateGhostButton(bool animated)
{
    addButton(ghostTag, 296, whileAlive(this, [this](Object* sender) { gotoLoginDialog(sender); }), animated);
}

void KavoAccountController::generateFamilyButton(bool animated)
{
    addButton(familyTag, 297, whileAlive(this, [this](Object* sender) { gotoSuperAppChilds(sender); }), animated);
}

void KavoAccountController::addButton(int tag, float y, SenderCallback action, bool animated)
{
    // The buttons do not go through reposition, so the flags that it and enableMoving would set
    // are set here.
    shown = laidOut = true;
    MenuItem* button = MenuItemImage::create("accounts/creat_new_account.png", "accounts/creat_new_account_hover.png",
                                             std::move(action));
    if (!button)
        return;
    button->setName("account");
    addLeaf(*button, addPointsLabel(*button, 28, 20) / 2, 18);

    MMenu* menu = MMenu::createWithArray({button});
    menu->setSoundEnabled(true);
    // The tag goes on the menu and not on the button, as the menu is the direct child that
    // removeChildrens looks up.
    menu->setTag(tag);
    place(*this, menu, animated ? offScreenCorner() : cornerPlace(0, y));
    // The wait of 1.2 seconds outlasts the 0.8-second slide of whatever removeChildrens sent off
    // at the same time.
    if (animated)
        menu->runAction(Sequence::create({Delay::create(1.2f), elasticMove(cornerPlace(0, y))}));
}

void KavoAccountController::gotoLoginDialog(Object*)
{
    PLFlurry::logEvent("Main Menu Click", "action", "Add Child Clicked", false);
    if (const auto callback = onLeave)
        callback(nullptr);
    PLFlurry::logEvent("LOG IN - OPEN CLICK", "action", "MAIN MENU", false);
    // The answer captures nothing of the chooser, which onLeave may already have taken down.
    ParentalLock::ask(ParentalLock::Section::Question, [](bool passed) {
        if (passed)
            DialogLogin::create(DialogSystem::CloseButtonType::Cross)->open();
    });
}

void KavoAccountController::gotoSuperAppChilds(Object*)
{
    logLine("ADD CHILD_NC");
    openGtwSafe(addChildPath);
}

bool KavoAccountController::hasGtw()
{
    return NativeManager::shared()->canOpenUrl(companionScheme);
}

void KavoAccountController::openGtw(const std::string& path)
{
    if (hasGtw())
        NativeManager::shared()->openUrl(companionScheme + path);
    else
        openStorePage();
}

void KavoAccountController::openStorePage()
{
    const char* store = NativeManager::shared()->isAmazon() ? "otherStore" : "store";
    NativeManager::shared()->openUrl(Addresses::all()["gateway"][store].asText());
}

void KavoAccountController::openGtwSafe(const std::string&)
{
    if (hasGtw()) {
        ParentalLock::ask(ParentalLock::Section::Gateway,
                          whileAlive(this, [this](bool passed) { onAboutGtwLockResult(passed); }));
    } else if (const auto callback = onLeave; callback && pelio2d::Director::shared().runningScene()) {
        callback(nullptr);
    }
}

void KavoAccountController::onAboutGtwLockResult(bool passed)
{
    if (passed)
        openGtw(addChildPath);
}

void KavoAccountController::onStoreLockResult(bool passed)
{
    if (passed)
        openStorePage();
}

// The moves are relative and add up: two slides out in a row would end 380 from the start.
void KavoAccountController::slide(float distance, float seconds)
{
    runAction(Eased::create(MoveBy::create(seconds, mirrored({distance, 0})), BackInOut));
}

void KavoAccountController::moveAccountOut()
{
    slide(-slideDistance, 0.5f);
}

void KavoAccountController::moveAccountOutNow()
{
    slide(-slideDistance, 0);
}

void KavoAccountController::moveAccountIn()
{
    // Sliding in from the home position would overshoot by 190, so a chooser within half a unit of
    // the design's middle stays where it is.
    if (std::abs(getPositionX() - View::standardDesign.width / 2) > 0.5f)
        slide(slideDistance, 0.5f);
}

Node* KavoAccountController::getItemFromUUID(const std::string& uuid, bool counting)
{
    const Kid kid = getKidStructForUUID(uuid);
    if (!AccountRequest::isLoggedIn() || kid.uuid.empty())
        return getGhostButton(counting);
    const auto item = KavoAccountItem::createBig(kid, {});
    item->setTouchEnabled(false);
    // The local handle lets go at the return, so this adds a reference for the pool to take over.
    item->retain();
    return pooled(item.get());
}

Sprite* KavoAccountController::getGhostButton(bool counting)
{
    constexpr float fontSize = 42, pointsY = 30, leafY = 27;
    Sprite* ghost = Sprite::create("accounts/ghost_account.png");
    // An empty sprite takes the place of a missing picture, so that the points and the leaf still
    // have a parent.
    if (!ghost)
        ghost = Sprite::create();
    if (!counting) {
        addLeaf(*ghost, addPointsLabel(*ghost, fontSize, pointsY) / 2, leafY);
        return ghost;
    }

    Incrementator* counter = Incrementator::create(Shared::getPoints() - Shared::getLastIncrementedPoints(),
                                                   colours::white, fontSize, getFont(fonts::bodyBold));
    ghostIncrement = place(*ghost, counter, {middleOf(*ghost).x - 6, pointsY}, pointsZ);
    const float leafOffset = counter->getContentSize().width / 2 + 30;
    logLine("POINTS SIZE: %f", leafOffset);
    addLeaf(*ghost, leafOffset, leafY);
    return ghost;
}

void KavoAccountController::startGhostAnim()
{
    // The counter is held weakly and may have gone with its picture; then nothing is counted.
    if (const Ref<Incrementator> counter = ghostIncrement.lock())
        countUpLastPoints(*counter);
}

} // namespace zu
