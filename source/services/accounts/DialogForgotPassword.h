#pragma once

#include "services/accounts/AccountForm.h"

namespace zu {

/// Asks the service to send a password-reset message, and then tells the parent to look for it.
/// While the request is under way only the back key works. No reply reaches a dialog that has closed.
class DialogForgotPassword : protected AccountForm {
public:
    /// The caller opens it.
    static StandardDialog* create();

    void onSendClick();

protected:
    void initContent(StandardDialog& dialog, pelio2d::Menu& menu);

private:
    void initEmail();
    void initAfterResponse();
    void setButton(const char* key, SenderCallback action);
    void afterRecived(const std::string& body, long status);

    pelio2d::Ref<pelio2d::TextField> emailField;
    pelio2d::Ref<pelio2d::Node> button;
};

class DialogForgotPasswordMobile : public StandardDialogLarge, public DialogForgotPassword {
public:
    static DialogForgotPasswordMobile* create();
};

class DialogForgotPasswordTablet : public StandardDialogMedium, public DialogForgotPassword {
public:
    static DialogForgotPasswordTablet* create();
};

} // namespace zu
