/*
 * Lays out the login form for phone or tablet and drives two requests in a row, the login and then
 * the child list. currentRequest ties them together: it is set while either is under way, blocks a
 * second login click, and lets expect tell the awaited reply from one that has been given up. A
 * failure at either stage returns the form to idle with an error. Leaving by the gateway, the
 * forgotten-password link or the close button goes through abandonRequest.
 */
#include "services/accounts/DialogLogin.h"

#include "core/Utilities.h"
#include "device/KLocalytics.h"
#include "platform/engine/actions/Actions.h"
#include "platform/engine/scene/Sprite.h"
#include "platform/package/Files.h"
#include "platform/package/Log.h"
#include "services/accounts/DialogForgotPassword.h"
#include "services/accounts/KavoAccountController.h"
#include "ui/dialogs/DialogManager.h"
#include "ui/widgets/Button9png.h"
#include "ui/widgets/Mirroring.h"

namespace zu {

using namespace pelio2d;

namespace {

struct Layout {
    const char *connectIcon, *servicePicture, *outlineButton;
    /// Below the body's top; the status is below the icons.
    float iconsDrop, statusDrop, appIconWidth;
    /// Above the body's middle.
    float emailY, passwordY;
    // buttonsReach is the distance of both outer edges from the middle: on a phone the login
    // button starts 420 to one side and the forgotten-password link ends 420 to the other.
    // buttonsY and footerY count from the body's bottom.
    float buttonsReach, buttonsY, footerY, fontSize, outlineCap;
    Vec2 outlineMargin;
};

// clang-format off
const Layout phoneLayout{"accounts/connect_icon_mobile.png", "accounts/kavo-world-phone.png", "images/settings/button2_phone.png",
                         90, 125, 150,   30, -80,   420, 150, 50, 30, 30, {30, 10}};
const Layout tabletLayout{"accounts/connect_icon_tablet.png", "accounts/kavo-world.png", "images/settings/button2_tablet.png",
                          75, 100, 114,   10, -70,   288, 110, 40, 20, 16.5f, {20, 6}};
// clang-format on

const Layout& layout()
{
    return isPhone() ? phoneLayout : tabletLayout;
}

constexpr auto titleKey = "LABEL_ACCOUNTS_TITLE_LOGIN";

const char* errorKey(long status)
{
    return status == AccountRequest::noAnswer ? "LABEL_ACCOUNTS_ERROR_NOINTERNET"
           : status == 403                    ? "LABEL_ACCOUNTS_ERROR_WRONGLOGIN"
                                              : "LABEL_ACCOUNTS_ERROR_UNDEFINED";
}

} // namespace

StandardDialog* DialogLogin::create(DialogSystem::CloseButtonType type)
{
    KLocalytics::screenFlow("Log In");
    if (isPhone())
        return DialogLoginMobile::create(type);
    return DialogLoginTablet::create();
}

DialogLoginMobile* DialogLoginMobile::create(CloseButtonType type)
{
    auto* login = pooled(new DialogLoginMobile);
    if (!login->init(type))
        return nullptr;
    login->addTitle(tr["LABEL_ACCOUNTS_CONNECT_TITLE"], 50);
    login->initContent(*login, *login->menu);
    return login;
}

DialogLoginTablet* DialogLoginTablet::create()
{
    auto* login = pooled(new DialogLoginTablet);
    if (!login->init(CloseButtonType::Cross))
        return nullptr;
    login->moveToCentre();
    login->addTitle(tr["LABEL_ACCOUNTS_CONNECT_TITLE"], 43);
    login->initContent(*login, *login->menu);
    return login;
}

void DialogLogin::initContent(StandardDialog& owner, Menu& menu)
{
    attachTo(owner, menu);
    owner.setCloseCallback([this] { onClose(); });
    initHeadPictures();
    // On a phone this is 90 + 125 = 215 below the body's top, on a tablet 75 + 100 = 175.
    addStatus(titleKey, formSize().height - layout().iconsDrop - layout().statusDrop);
    initEmail();
    initPassword();
    initButtons();
}

void DialogLogin::initHeadPictures()
{
    const Vec2 centre(formSize().width / 2, formSize().height - layout().iconsDrop);
    const Sprite* link = place(formBody(), Sprite::create(layout().connectIcon), centre);
    // Half the link icon's width. The app icon ends and the service picture begins at this
    // distance from the centre; without a link icon it is 0 and they meet there.
    const Vec2 reach(link ? middleOf(*link).x : 0, 0);

    Sprite* icon = Files::exists("icon.webp") ? Sprite::create("icon.webp") : nullptr;
    // The assignment inside the call keeps icon pointing at the sprite that was placed, so the
    // scale below applies to either file. An image 300 wide gets 150 / 300 = 0.5 on a phone.
    if (placeAnchored(formBody(), icon ? icon : (icon = Sprite::create("icon.png")), {1, 0.5f}, centre - reach))
        icon->setScale(layout().appIconWidth / icon->getContentSize().width);

    addItem(MenuItemSpriteBlended::create(
                Sprite::create(layout().servicePicture), [this](Object*) { onGatewayClick(); },
                BlendOverlay(FloatColour(0.2f, 0.2f, 0.2f, 0.5f)), BlendDesaturate(0.8f)),
            {0, 0.5f}, centre + reach);
}

void DialogLogin::initEmail()
{
    emailField = addBox(Box::Email, formSize().height / 2 + layout().emailY, colours::grey);
}

void DialogLogin::initPassword()
{
    passwordField = addBox(Box::Password, formSize().height / 2 + layout().passwordY, colours::grey);
}

void DialogLogin::initButtons()
{
    constexpr float footerInset = 50;
    const Layout& sizes = layout();
    const float width = formSize().width;
    const Vec2 leading = mirroredAnchor({0, 0.5f}), trailing = mirroredAnchor({1, 0.5f});

    Button9png* login = makeMainButton("FP2_LOGIN", [this](Object*) { onLoginClick(); });
    addItem(login, leading, mirrored({width / 2 - sizes.buttonsReach, sizes.buttonsY}, width));
    addItem(MenuItemText::create(
                tr["LABEL_ACCOUNTS_BUTTON_FORGOT_PASSWORD"], [this](Object*) { onForgotPasswordClick(); },
                sizes.fontSize, colours::text, getFont(fonts::body)),
            trailing, mirrored({width / 2 + sizes.buttonsReach, sizes.buttonsY}, width));

    placeAnchored(formBody(),
                  makeLabel(tr["LABEL_REGISTER_TO_CONNECT"], getFont(fonts::body), sizes.fontSize, colours::text),
                  leading, mirrored({footerInset, sizes.footerY}, width));
    Button9png* gateway = Button9png::create(
        sizes.outlineButton, sizes.outlineButton, [this](Object*) { onGatewayClick(); }, Rect(),
        Rect(sizes.outlineCap, sizes.outlineCap, 1, 1));
    if (!gateway)
        return;
    gateway->setNormalColor(colours::teal);
    gateway->setLabel(
        makeLabel(tr["LABEL_ACCOUNTS_BUTTON_GOTO_GATEWAY"], getFont(fonts::bodyBold), sizes.fontSize, colours::teal),
        sizes.outlineMargin.x, sizes.outlineMargin.y, true);
    addItem(gateway, trailing, mirrored({width - footerInset, sizes.footerY}, width));
}

void DialogLogin::addSpinner()
{
    if (!statusLabel)
        return;
    // The offset is half the label's width plus 15, so a label 200 wide puts the spinner 115 from
    // its position. The width is read once, which is why showConnecting has to come before
    // addSpinner.
    const Vec2 position = statusLabel->getPosition() - mirrored({middleOf(*statusLabel).x + 15, 0});
    spinner = place(formBody(), makeLabel(std::string("\uF021"), fonts::icons, 20, colours::teal), position);
    spinner->runAction(RepeatForever::create(RotateBy::create(0.1f, 5)));
}

void DialogLogin::onLoginClick()
{
    // Also true while the child list loads, so the button stays without effect until the form is
    // idle again.
    if (currentRequest)
        return;
    // Masked, since parents also type their password here by mistake.
    logLine("emailInput: %s", textOf(emailField).empty() ? "" : "***");
    currentRequest =
        AccountRequest::loginRequest(expect(&DialogLogin::afterLogin), textOf(emailField), textOf(passwordField));
    showConnecting();
    addSpinner();
}

// The success handler runs with currentRequest still set. It has to replace it, as afterLogin
// does, or clear it, as afterChilds does; otherwise the form would stay busy.
AccountRequest::Callback DialogLogin::expect(Handler success)
{
    return whileAlive(dialog, [this, success](AccountRequest* request, const std::string&, long status) {
        // After abandonRequest the child list may still arrive. currentRequest is then null or a
        // newer request, and the reply is dropped here.
        if (request != currentRequest || !dialog->isRunning())
            return;
        if (request->wasAccepted())
            return (this->*success)();
        becomeIdle();
        showError(errorKey(status));
    });
}

void DialogLogin::afterLogin()
{
    // Replacing the handle without becoming idle keeps the spinner in place and further login
    // clicks ignored between the two stages.
    currentRequest = AccountRequest::create(expect(&DialogLogin::afterChilds), AccountRequest::Kind::Children);
    isLoadingChildren = true;
}

void DialogLogin::afterChilds()
{
    // Idle comes first, so that a close callback run by the closing dialogs finds no request to
    // abandon and leaves the status alone.
    becomeIdle();
    if (const auto goToMenu = KavoAccountController::getGotoMenuCallback())
        goToMenu();
    reportRegistered(true);
    KLocalytics::tagEvent("Log in");
    if (loginObserver)
        loginObserver();
    DialogManager::getInstance()->closeAllDialogs();
}

void DialogLogin::onGatewayClick()
{
    abandonRequest();
    KavoAccountController::openGtw("create-account");
}

void DialogLogin::onForgotPasswordClick()
{
    abandonRequest();
    DialogForgotPassword::create()->open();
}

void DialogLogin::abandonRequest()
{
    if (!currentRequest)
        return;
    // Stopped, the child list would not reach the chooser.
    if (!isLoadingChildren)
        currentRequest->stop();
    becomeIdle();
    showStatus(titleKey);
}

void DialogLogin::becomeIdle()
{
    currentRequest = nullptr;
    isLoadingChildren = false;
    // The member is null before the node goes, and the local reference keeps the node until
    // removeFromParent is done.
    if (const Ref<Node> leaving = std::exchange(spinner, nullptr))
        leaving->removeFromParent();
}

} // namespace zu
