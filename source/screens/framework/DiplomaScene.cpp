/*
 * Builds the diploma page when it enters the scene and runs its two longer exchanges, the photo
 * and the promotion. The sprite sheet is loaded first, since the icons are looked up by frame
 * name, and the parts are then placed through add, which fits them to the visible area. The
 * promotion picks its link while the page is built and opens it only after the parental gate. A
 * photo sets busy and hides the button bar; each outcome, good or bad, leads through
 * afterSavingScreenShoot to afterScreenshotCallback, which undoes both.
 */
#include "screens/framework/DiplomaScene.h"

#include "core/Shared.h"
#include "core/Utilities.h"
#include "device/PLFlurry.h"
#include "network/http/Addresses.h"
#include "platform/engine/actions/Actions.h"
#include "platform/engine/base/Director.h"
#include "platform/engine/render/Image.h"
#include "platform/engine/render/ScreenCapture.h"
#include "platform/engine/scene/SpriteSheets.h"
#include "platform/java/Java.h"
#include "screens/framework/DiplomaData.h"
#include "screens/framework/Pictures.h"
#include "services/accounts/KavoAccountController.h"
#include "sound/SoundsController.h"
#include "ui/dialogs/ParentalLock.h"
#include "ui/widgets/KeyLayer.h"
#include "ui/widgets/Label.h"
#include "ui/widgets/MenuItemSprite.h"

namespace zu {

using namespace pelio2d;

namespace {

constexpr RgbColour ink(109, 108, 108);
// Starting and ending the timed event must use the same name.
constexpr auto durationEvent = "Diplom duration";

template <class Text>
Label* label(const Text& text, float size, const RgbColour& colour)
{
    return makeLabel(text, getFont(fonts::displayRegular), size, colour);
}

// Gives null for an unknown frame, so the sheet that holds the icon has to be added before this is
// called.
Sprite* iconOrWarning(const Value& frameName)
{
    const std::string name = frameName.asText();
    if (SpriteSheets::frame(name))
        return Sprite::createWithFrameName(name);
    logWarning("The diploma's icon \"%s\" is missing and left out", name.c_str());
    return nullptr;
}

// The height after scaling, or 0 for a picture that was left out.
float shownHeight(const Node* node)
{
    return node ? node->getBoundingBox().size.height : 0;
}

} // namespace

Scene* DiplomaScene::scene(SenderCallback onBack)
{
    Scene* scene = Scene::create();
    // The callback can be set after creation because the page builds its buttons only on entering,
    // and reads the callback only when it is needed.
    if (DiplomaScene* page = place(*scene, create(), {}))
        page->backCallback = std::move(onBack);
    return scene;
}

DiplomaScene* DiplomaScene::create()
{
    auto* page = pooled(new DiplomaScene);
    return page->init() ? page : nullptr;
}

void DiplomaScene::onEnter()
{
    ColourLayer::onEnter();
    SpriteSheets::add("images/icons/icons.plist");
    setTouchMode(TouchMode::OneByOne);
    // Touches here are only counted for analytics, so they must stay available to the buttons as
    // well.
    setSwallowsTouches(false);
    setTouchEnabled(true);
    takeKeys(this, KeyLayer::Scene);

    const Value book = diplomaDataOf(Shared::getGameId());
    addButtonBar();
    addCertificate(book);
    addPromotion(book["next_game"]);
    for (size_t i = 0; i < book["elements"].size(); i++) {
        const Value& element = book["elements"][i];
        // Goes through add, so positions from the catalogue are scaled like the built-in ones.
        add(spriteOrWarning(element["image"].asText()), Vec2(element["pos_x"].asInt(), element["pos_y"].asInt()));
    }
}

void DiplomaScene::onEnterTransitionDidFinish()
{
    ColourLayer::onEnterTransitionDidFinish();
    PLFlurry::logEvent(durationEvent, true);
}

void DiplomaScene::onExit()
{
    ColourLayer::onExit();
    PLFlurry::endTimedEvent(durationEvent);
    setTouchEnabled(false);
    releaseKeys(this);
}

Node* DiplomaScene::add(Node* node, const Vec2& offset, int z)
{
    // A wide phone shows less than the design height, and would cut off the promotion and the certificate's edges.
    const pelio2d::Director& director = pelio2d::Director::shared();
    const Rect visible = director.visibleArea();
    // With 600 of 800 units visible the factor is 0.75, so an offset of (0, -300) becomes (0,
    // -225).
    const float fit = visible.size.height / director.windowSize().height;
    // Multiplied rather than set, to keep a scale chosen earlier: a game icon at 0.4 ends up at
    // 0.3 when the factor is 0.75.
    if (node)
        node->setScale(node->getScale() * fit);
    return place(*this, node, visible.centre() + offset * fit, z);
}

void DiplomaScene::addButtonBar()
{
    buttonBar = place(*this, StandardButtons::create(), {}, 99);
    buttonBar->setSoundEnabled(true);
    buttonBar->addButton(STANDARD_BUTTON_PLAY_NEXT, whileAlive(this, [this](Object* sender) { menuHandler(sender); }));
    if (Node* photo = buttonBar->addButton(STANDARD_BUTTON_PHOTO,
                                           whileAlive(this, [this](Object* sender) { takePhoto(sender); })))
        photo->setName("photo");
}

void DiplomaScene::addCertificate(const Value& book)
{
    const RgbColour childColour = Shared::getSelectedProfileColorAsColor3B();
    add(spriteOrWarning("images/diploma/diploma.png"), {});
    if (Node* border = add(spriteOrWarning("images/diploma/diploma-to-color.png"), {}, 1))
        border->setColor(childColour);

    const auto addIcon = [&](Node* icon, const Vec2& offset, const std::string& text, const Vec2& textOffset) {
        // Measured before add shrinks the icon, because add scales this offset too and the height
        // would otherwise be reduced twice. An icon shown 120 high at (-200, 100) with a text
        // offset of (0, 20) puts its label at (-200, 0). Without an icon the label moves up to
        // (-200, 120).
        const Vec2 below = offset + textOffset - Vec2(0, shownHeight(icon));
        add(icon, offset);
        add(label(text, 20, childColour), below);
    };
    Sprite* gameIcon = webpOrPng("icon");
    if (gameIcon)
        gameIcon->setScale(0.4f);
    addIcon(gameIcon, {-200, 100}, getGameIconLabel(), {0, 20});
    addIcon(iconOrWarning(book["skill_image"]), {200, 120}, getSkillIconLabel(), {10, 45});

    // Kept as a member so that touchBegan can test for hits on it.
    avatar = add(KavoAccountController::getSpriteFromUUID(Shared::getSelectedProfileId(), 140), {-3, 113});
    add(label(getNameAndAgeLabel(), 46, childColour), {0, -20});
    add(label(tr["DIPLOMA_LABEL_CONGRATULATIONS"], 48, ink), {0, -100});
    if (Label* text = label(tr["DIPLOMA_LABEL_GAME_TEXT"], translatedNumber("diploma_text_size", 24), ink)) {
        // The box limits the text to 900 by 200, and the medal below is drawn over it by its
        // higher z.
        text->setBox({900, 200});
        add(text, {0, -240});
    }
    add(spriteOrWarning("images/diploma/diploma-medaile.png"), {0, -300}, 10);
}

void DiplomaScene::addPromotion(const Value& nextGame)
{
    Sprite* icon = iconOrWarning(nextGame["icon"]);
    // Without the icon nothing is promoted. promotionButton then stays null, which touchBegan
    // allows for.
    promotionButton = icon ? add(spriteOrWarning("images/diploma/button-game.png"), {490, -370}, 10) : nullptr;
    if (!promotionButton)
        return;
    promotionButton->setAnchorPoint({1, 0});
    chooseLink(nextGame["id"].asText());
    nextGameName = nextGame["name"].asText();

    // A node has one parent, so the pressed state needs its own sprite. It is darkened by a black
    // copy of the icon at about half opacity, aligned at the lower left corner. The first lookup
    // has already shown that the frame exists, so these two need no test.
    Sprite* pressed = iconOrWarning(nextGame["icon"]);
    Sprite* shade = place(*pressed, iconOrWarning(nextGame["icon"]), {});
    shade->setColor({0, 0, 0});
    shade->setOpacity(128);
    shade->setAnchorPoint({});
    MenuItem* item =
        MenuItemSprite::create(icon, pressed, whileAlive(this, [this](Object* sender) { onNextGameCallback(sender); }));
    // The item goes into a menu and not through add, so it takes the fitting factor from the
    // button's scale: 0.7 becomes 0.525 when that is 0.75.
    item->setScale(0.7f * promotionButton->getScale());
    item->setName("next-game");
    place(*item, label(nextGameName, 20, ink), {middleOf(*item).x, -15}, 11);
    MMenu* menu = place(*this, MMenu::create(), {}, 11);
    // The button is anchored at its lower right corner, so its centre has to come from the
    // bounding box.
    place(*menu, item, promotionButton->getBoundingBox().centre() - Vec2(0, 5), 11);
}

void DiplomaScene::chooseLink(const std::string& nextGameId)
{
    // The maker's address is the fallback, for the id "0" and for a book without a link of its
    // own.
    link = Addresses::all()["maker"].asText();
    if (nextGameId == "0")
        return;
    const Value book = diplomaDataOf(nextGameId);
    const std::string scheme = book["urlscheme"].asText();
    // Decided once, while the page is built. The later analytics events and the link both follow
    // this answer, even if the book is installed or removed meanwhile.
    nextGameInstalled = !scheme.empty() && NativeManager::shared()->canOpenUrl(scheme);
    if (const std::string own = nextGameInstalled ? scheme : storeLinkOf(book); !own.empty())
        link = own;
    else
        logWarning("The promoted book \"%s\" has no store link", nextGameId.c_str());
}

std::string DiplomaScene::getGameIconLabel()
{
    return tr["DIPLOMA_LABEL_GAME_PREFIX"].getText() + " " + Shared::getGameName();
}

std::string DiplomaScene::getSkillIconLabel()
{
    return tr["DIPLOMA_LABEL_SKILL_PREFIX"].getText() + " " + tr["FP2_TEACHES_VALUE"].getText();
}

std::string DiplomaScene::getNameAndAgeLabel()
{
    const Kid child = KavoAccountController::getKidStructForUUID(Shared::getSelectedProfileId());
    const std::time_t now = std::time(nullptr);
    std::tm today{};
    localtime_r(&now, &today);
    return nameAndAge(child.name, child.birthDay, today);
}

std::string DiplomaScene::nameAndAge(const std::string& name, const std::string& birthDay, const std::tm& today)
{
    int year = 0, month = 0, day = 0;
    // Accepts "2015-09-20" as well as "2015/9/20". The skipped separators don't count towards the
    // result, so a full date gives exactly 3.
    if (std::sscanf(birthDay.c_str(), "%4d%*[-/. ]%2d%*[-/. ]%2d", &year, &month, &day) != 3)
        return name;
    // tm_year counts from 1900, and tm_mon below from 0.
    const int years = std::abs(today.tm_year + 1900 - year);
    if (years < 1)
        return name;
    // True counts as 1 in the subtraction. For a birthday on 2015-09-20 and today 2024-03-05, the
    // years differ by 9, and (3, 5) comes before (9, 20), which leaves 8.
    const bool beforeBirthday = std::pair(today.tm_mon + 1, today.tm_mday) < std::pair(month, day);
    return name + ", " + std::to_string(years - beforeBirthday) + " " + tr["DIPLOMA_LABEL_YEARS"].getText();
}

bool DiplomaScene::touchBegan(Touch& touch, Event&)
{
    const auto hits = [&](const Node* node) {
        // Bounding boxes are in the page's coordinates, so the touch is converted to them first.
        return node && node->getBoundingBox().containsPoint(toNode(touch.location()));
    };
    if (hits(promotionButton))
        PLFlurry::logEvent("DIPLOM - CROSS PROMO");
    if (hits(avatar))
        PLFlurry::logEvent("DIPLOM - PROFILE ICON");
    return true;
}

bool DiplomaScene::backPressed()
{
    callBack(backCallback, nullptr);
    return true;
}

void DiplomaScene::menuHandler(Object* sender)
{
    const auto* button = dynamic_cast<Node*>(sender);
    // The handler checks the tag itself, so a sender that is null or another button does nothing.
    if (!button || button->getTag() != STANDARD_BUTTON_PLAY_NEXT)
        return;
    PLFlurry::logEvent("DIPLOM - NEXT");
    if (!backCallback)
        return;
    callBack(backCallback, sender);
    // Disabled once the callback has been called, so that a second press can't leave the page
    // twice. Without a callback it stays enabled.
    buttonBar->setButtonEnabled(STANDARD_BUTTON_PLAY_NEXT, false);
}

void DiplomaScene::onNextGameCallback(Object*)
{
    // Logs the request; goToStoreCallbackParentalLock logs the outcome.
    PLFlurry::logEvent(nextGameInstalled ? "GATING - OPEN" : "GATING - DOWNLOAD", "DIPLOM", nextGameName, false);
    ParentalLock::ask(ParentalLock::Section::Store,
                      whileAlive(this, [this](bool passed) { goToStoreCallbackParentalLock(passed); }));
}

void DiplomaScene::goToStoreCallbackParentalLock(bool passed)
{
    PLFlurry::logEvent(gateEvent(nextGameInstalled, passed), "DIPLOM", nextGameName, false);
    if (passed || nextGameInstalled)
        logLine("DiplomaScene::goToStoreCallbackParentalLock");
    if (passed)
        NativeManager::shared()->openUrl(link);
}

void DiplomaScene::takePhoto(Object*)
{
    // Ignores presses until afterScreenshotCallback clears the flag.
    if (std::exchange(busy, true))
        return;
    PLFlurry::logEvent("DIPLOM - CAMERA");
    // Hidden before the capture so that the buttons aren't in the photo.
    buttonBar->setVisible(false);
    SoundsController::shared()->playEffect("zusounds/photo.mp3", {}, 128, false);
    // The strong reference keeps the page alive until the capture answers, even if the scene has
    // changed by then.
    captureScreen("screenshot.png", [page = Ref<DiplomaScene>(this)](bool succeeded, const std::string& path) {
        page->afterCapture(succeeded, path);
    });
}

void DiplomaScene::afterCapture(bool succeeded, const std::string& path)
{
    if (!succeeded)
        return afterSavingScreenShoot(false);
    // The white flash is added only after the capture, so it can't appear in the photo.
    place(*this, ColourLayer::create({255, 255, 255, 255}), {}, 9999)->runAction(FadeOut::create(0.3f));
    Image image;
    // A failure must still go on to afterSavingScreenShoot, or the bar would stay hidden and busy
    // set.
    if (!image.load(path)) {
        logError("LOAD FAIL");
        return afterSavingScreenShoot(false);
    }
    // The cast changes the method pointer to the selector type that NativeManager takes.
    const auto onAnswer = static_cast<NativeManager::SaveSelector>(&DiplomaScene::afterSavingScreenShoot);
    NativeManager::shared()->saveImageToLibrary(&image, false, this, onAnswer, path);
}

void DiplomaScene::afterSavingScreenShoot(bool saved)
{
    logLine(saved ? "photo saved" : "photo not saved");
    const auto text = [](const char* key) { return tr[key].getText(); };
    // Both dialogs end in the same callback, so the page recovers whether or not the photo was
    // saved.
    const auto onOk = whileAlive(this, [this] { afterScreenshotCallback(); });
    if (saved)
        NativeManager::shared()->showDialog(text("LABEL_PHOTODIALOG_TEXT"), "", text("LABEL_PHOTODIALOG_OK"), onOk);
    else
        NativeManager::shared()->showDialog(text("LABEL_PHOTODIALOG_ERROR_TITLE"), text("LABEL_PHOTODIALOG_ERROR_TEXT"),
                                            text("LABEL_PHOTODIALOG_ERROR_OK"), onOk);
    // There is no native dialog then, and the page would wait for its answer for ever.
    if (!Java::vm())
        pelio2d::Director::shared().runOnGlThread([] { NativeManager::shared()->dialogOkClick(); });
}

void DiplomaScene::afterScreenshotCallback()
{
    buttonBar->enableMenu();
    buttonBar->setVisible(true);
    busy = false;
}

} // namespace zu
