/*
 * Builds the parts that the phone and the tablet form of the settings share, and carries out what
 * their buttons start. A form hands its own menu to the `add...` methods while it generates its
 * content; the measures of the bottom row come from `layout`, which differs by device. Opening
 * waits for the parental gate. Reset and logout first put a question through `ask` and keep a weak
 * reference to it, which the answer handler needs in order to close the question on a "no".
 */
#include "screens/settings/Settings.h"

#include "core/Services.h"
#include "core/Utilities.h"
#include "device/KLocalytics.h"
#include "screens/settings/SettingsAnalyticsController.h"
#include "screens/settings/SettingsDialogs.h"
#include "screens/settings/SettingsParts.h"
#include "screens/settings/SoundSliders.h"
#include "screens/settings/VersionInfoDialog.h"
#include "services/accounts/DialogLogin.h"
#include "ui/dialogs/DialogManager.h"
#include "ui/dialogs/ParentalLock.h"
#include "ui/widgets/Mirroring.h"
#include "ui/widgets/TextButton.h"

namespace zu {

using namespace pelio2d;

namespace {

constexpr RgbColour pink{239, 66, 111}, darkTeal{4, 108, 117};

/// Of the row at the bottom.
struct Layout {
    Vec2 corner;
    float buttonTextSize;
    Vec2 buttonMargin;
    float userSize, userHeight, emailSize, emailIndent;
    const char* loginImage;
    float loginMargin, loginTextOffset, loginImageX;
};

const Layout& layout()
{
    static constexpr Layout phone{
        {87, 25}, 50, {50, 15}, 50, 120, 30, 80, "images/settings/gateway_login_button_mobile.png", 70, 50, -10};
    static constexpr Layout tablet{
        {47, 20}, 33, {40, 16}, 30, 80, 20, 50, "images/settings/gateway_login_button_tablet.png", 50, 37.5f, -8};
    return isPhone() ? phone : tablet;
}

Button9png* rowButton(const char* textKey, const RgbColour& colour, SenderCallback callback)
{
    Label* label = makeLabel(tr[textKey], getFont(fonts::display), layout().buttonTextSize, colours::white);
    return makeTextButton(label, colour, layout().buttonMargin, std::move(callback));
}

Button9png* loginButton(int fontSize, SenderCallback callback)
{
    // The text and its vertical margins share a height of 66 on a tablet. Size 33 gives (66 - 33)
    // / 2 = 16, as the division is between integers.
    const Vec2 margin(layout().loginMargin, phoneOrTablet(15, (66 - fontSize) / 2));
    Label* label = makeLabel(tr["FP2_LOGIN"], getFont(fonts::display), fontSize, colours::white);
    Button9png* button =
        makeTextButton(label, colours::teal, margin, std::move(callback), {layout().loginTextOffset, 0});
    // The picture is scaled to the full height of the button and starts a little outside its left
    // edge, as `loginImageX` is negative. Without the picture the button still works, with its
    // text alone.
    if (Sprite* picture = Sprite::create(layout().loginImage); picture && button) {
        picture->setScale(button->getContentSize().height / picture->getContentSize().height);
        placeAnchored(*button, picture, {0, 0.5f}, {layout().loginImageX, middleOf(*button).y});
    }
    return button;
}

// Does nothing when the question has already gone, since the weak reference then locks to null.
void closeQuestion(const WeakRef<AlertDialog2>& question)
{
    if (const auto dialog = question.lock())
        dialog->close();
}

} // namespace

StandardDialog* Settings::create()
{
    if (isPhone())
        return SettingsDialogMobile::create();
    return SettingsDialogTablet::create();
}

void Settings::openBehindGate()
{
    // The gate's callback holds the dialog, which therefore ends with the gate, however that ends.
    ParentalLock::ask(ParentalLock::Section::Settings, [settings = Ref<StandardDialog>(&dialog())](bool passed) {
        // The call names `Abstract_Dialog` to get past virtual dispatch. Both forms override
        // `open` with `openBehindGate`, so a plain `settings->open()` would put up the gate again
        // after each pass.
        if (passed)
            settings->Abstract_Dialog::open();
        else if (const auto callback = settings->getCloseButtonCallback())
            callback();
    });
}

void Settings::addInfoButton(Menu& menu, float size, const Vec2& anchor, const Vec2& position)
{
    // The button is kept in a member because the version dialog opens at its position.
    infoButton = makeGlyphButton("version", glyphs::info, size, darkTeal, [this](Object*) { onInfoClicked(); });
    placeAnchored(menu, infoButton.get(), mirroredAnchor(anchor), mirrored(position, dialog().getContentSize().width));
}

void Settings::onInfoClicked()
{
    VersionInfoDialog::create()->openAt(*infoButton);
}

void Settings::addSliders(const Vec2& position, float gap)
{
    Node& body = *dialog().getBody();
    // Both are placed by their upper right corners, so the volume slider needs the height of the
    // music slider to end up below it, with `gap` between them.
    const Node* music = placeAnchored(body, MuteSlider::create(), {1, 1}, position);
    placeAnchored(body, VolumeSlider::create(), {1, 1}, position - Vec2(0, music->getContentSize().height + gap));
}

void Settings::addAccountRow(Menu& menu, int loginFontSize)
{
    const Vec2 anchor = mirroredAnchor({0, 0}), corner = mirrored(layout().corner, dialog().getContentSize().width);
    const bool isLoggedIn = AccountServices::current().isLoggedIn();
    Button9png* button = isLoggedIn
                             ? rowButton("FP2_LOGOUT", colours::grey, [this](Object*) { logoutButtonCallback(); })
                             : loginButton(loginFontSize, [this](Object*) { loginButtonCallback(); });
    if (placeAnchored(menu, button, anchor, corner)) {
        button->setVisible(false);
        button->setEnabled(false);
    }
    if (!isLoggedIn)
        return;
    Node& body = *dialog().getBody();
    // A very wide phone has no room above the hidden button.
    const bool isLow = StandardDialogLarge::fitHeight(1) < 0.9f;
    // The user's row normally stands above the button's corner: on a phone at 25 + 120 = 145, on a
    // tablet at 20 + 80 = 100. When `isLow` holds it drops to the corner itself, which is free
    // because the button there is invisible.
    const Vec2 user = corner + Vec2(0, isLow ? 0 : layout().userHeight);
    placeAnchored(body, makeGlyph("\uF007", layout().userSize, colours::teal), anchor, user);
    Label* email = makeLabel(Shared::getLoginEmail(), getFont(fonts::bodyBold), layout().emailSize, colours::teal);
    // The one-argument `mirrored` turns the indent round, so that the address follows the user
    // glyph to the left in right-to-left languages.
    placeAnchored(body, email, anchor, user + mirrored({layout().emailIndent, 0}));
}

void Settings::addResetButton(Menu& menu)
{
    if (!Shared::canStartOver())
        return;
    placeAnchored(menu, rowButton("LABEL_SETTINGS_CLEARALLLEVELS", pink, [this](Object*) { resetButtonCallback(); }),
                  {1, 0}, {dialog().getContentSize().width - layout().corner.x, layout().corner.y});
}

// `onAnswer` gets true for the positive button and false for the negative one. The result can be
// null, so callers store it without using it.
AlertDialog2* Settings::ask(const char* textKey, void (Settings::*onAnswer)(bool), const RgbColour& no,
                            const RgbColour& yes)
{
    // The handler runs on this object, which is part of the dialog, so the callback is tied to the
    // dialog's lifetime.
    const auto callback = whileAlive(&dialog(), [this, onAnswer](bool answer) { (this->*onAnswer)(answer); });
    AlertDialog2* question = AlertDialog2::create(nullptr, callback, tr[textKey], tr["LABEL_ATTENTION"]);
    if (question) {
        // From here on the question does not close by itself when answered, which is why the
        // handlers call `closeQuestion`.
        question->setCallbackClosesDialog(true);
        question->showNegativeButton(no)->showPositiveButton(yes)->show(false);
    }
    return question;
}

void Settings::resetButtonCallback()
{
    resetQuestion = ask("LABEL_DIALOG_RESET", &Settings::onResetDialogCallback, colours::grey, colours::teal);
}

void Settings::onResetDialogCallback(bool yes)
{
    if (!yes)
        return closeQuestion(resetQuestion);
    Shared::startOver();
    // Both notes must be made before the dialogs close: the settings dialog sends the record in
    // its `onExit`, and whatever is set later misses that event.
    SettingsAnalyticsController::getInstance()->progressReset();
    SettingsAnalyticsController::getInstance()->setClosedFrom("reset");
    goToMenu();
    DialogManager::getInstance()->closeAllDialogs();
}

void Settings::logoutButtonCallback()
{
    // The colours are the reverse of those in the reset question: here "no" is teal and "yes" is
    // grey.
    logoutQuestion = ask("LABEL_LOGOUT_TITLE", &Settings::onLogoutDialogCallback, colours::teal, colours::grey);
    KLocalytics::screenFlow("Log Out");
}

void Settings::onLogoutDialogCallback(bool yes)
{
    if (!yes)
        return closeQuestion(logoutQuestion);
    AccountRequest::logout();
    goToMenu();
    KLocalytics::tagEvent("Log out");
    reportRegistered(false);
    SettingsAnalyticsController::getInstance()->setClosedFrom("logout");
}

void Settings::loginButtonCallback()
{
    DialogLogin::create(DialogSystem::CloseButtonType::Back)->open();
}

} // namespace zu
