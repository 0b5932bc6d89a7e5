/*
 * Builds the reset-password form in a phone or a tablet dialog and runs its request. The factories
 * initialise the dialog, add the title and hand over to initContent, which lays out the status,
 * the email box and the send button. A click sends the address and locks the menu; afterRecived
 * unlocks it and either shows an error or clears the form for a closing message.
 */
#include "services/accounts/DialogForgotPassword.h"

#include "device/KLocalytics.h"
#include "services/accounts/AccountRequest.h"
#include "ui/widgets/Button9png.h"

namespace zu {

using namespace pelio2d;

namespace {

constexpr auto headingKey = "LABEL_DIALOG_TITLE_FORGOT_PASSWORD", unknownKey = "LABEL_ACCOUNTS_ERROR_EMAILNOTFOUND";

} // namespace

StandardDialog* DialogForgotPassword::create()
{
    if (isPhone())
        return DialogForgotPasswordMobile::create();
    return DialogForgotPasswordTablet::create();
}

DialogForgotPasswordMobile* DialogForgotPasswordMobile::create()
{
    auto* form = pooled(new DialogForgotPasswordMobile);
    if (!form->init(CloseButtonType::Back))
        return nullptr;
    form->addTitle(tr[headingKey], 50);
    form->initContent(*form, *form->menu);
    return form;
}

DialogForgotPasswordTablet* DialogForgotPasswordTablet::create()
{
    auto* form = pooled(new DialogForgotPasswordTablet);
    if (!form->init(CloseButtonType::Back))
        return nullptr;
    form->moveToCentre();
    form->addTitle(tr[headingKey], 43);
    form->initContent(*form, *form->menu);
    return form;
}

void DialogForgotPassword::initContent(StandardDialog& owner, Menu& menu)
{
    attachTo(owner, menu);
    addStatus("LABEL_ACCOUNTS_TITLE_FORGOT_PASSWORD", formSize().height - phoneOrTablet(160, 140));
    initEmail();
    setButton("LABEL_ACCOUNTS_BUTTON_SEND", [this](Object*) { onSendClick(); });
}

void DialogForgotPassword::initEmail()
{
    emailField =
        addBox(Box::Email, formSize().height / 2 + phoneOrTablet(-10, 10), phoneOrTablet(colours::grey, colours::text));
}

// Serves both the send button and the later back button. The earlier one is removed first, so the
// two do not overlap on the same spot.
void DialogForgotPassword::setButton(const char* key, SenderCallback action)
{
    if (button)
        button->removeFromParent();
    button = makeMainButton(key, std::move(action));
    addItem(button, {0.5f, 0.5f}, {formSize().width / 2, 150});
}

void DialogForgotPassword::onSendClick()
{
    KLocalytics::tagEvent("Forgot password sent");
    if (textOf(emailField).empty())
        return showError(unknownKey);

    // Without this a second tap could send the request again. afterRecived enables the menu
    // whatever the status, so a failed attempt can be repeated.
    dialog->setMenuEnabled(false);
    const auto answer = [this](AccountRequest*, const std::string& body, long status) {
        // whileAlive covers a dialog that is gone, this test one that still exists but no longer
        // runs.
        if (dialog->isRunning())
            afterRecived(body, status);
    };
    AccountRequest::forgotRequest(whileAlive(dialog, answer), textOf(emailField));
    showConnecting();
}

void DialogForgotPassword::afterRecived(const std::string& body, long status)
{
    dialog->setMenuEnabled(true);
    // A 200 with an empty body counts as a failure and ends at the undefined error, as a 500 does.
    if (status == 200 && !body.empty())
        return initAfterResponse();
    showError(status == AccountRequest::noAnswer ? "LABEL_ACCOUNTS_ERROR_NOINTERNET"
              : status == 404                    ? unknownKey
                                                 : "LABEL_ACCOUNTS_ERROR_UNDEFINED");
}

void DialogForgotPassword::initAfterResponse()
{
    formBody().removeAllChildren();
    addStatus("LABEL_ACCOUNTS_CHECK_YOUR_EMAIL", formSize().height - 140);
    setButton("BUTTON_BACK", [this](Object*) { dialog->close(); });
}

} // namespace zu
