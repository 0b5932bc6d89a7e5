#pragma once

#include "services/accounts/AccountForm.h"
#include "services/accounts/AccountRequest.h"

namespace zu {

/// Lets a parent sign in. It sends the login and then asks for the child list; when both have come, the book goes to
/// its menu and all dialogs close. No reply reaches a dialog that has closed.
class DialogLogin : protected AccountForm {
public:
    /// The caller opens it. On a tablet the close button is always the cross.
    static StandardDialog* create(DialogSystem::CloseButtonType type);
    /// Told of each successful login, just before the dialogs close.
    static void setLoginObserver(std::function<void()> observer) { loginObserver = std::move(observer); }

    void onLoginClick();
    void onGatewayClick();
    void onForgotPasswordClick();
    void onClose() { abandonRequest(); }

protected:
    void initContent(StandardDialog& dialog, pelio2d::Menu& menu);

private:
    using Handler = void (DialogLogin::*)();

    void initHeadPictures();
    void initEmail();
    void initPassword();
    void initButtons();
    void addSpinner();

    /// The callback of the current request: shows a failure, and hands a success on.
    AccountRequest::Callback expect(Handler success);
    void afterLogin();
    void afterChilds();
    void abandonRequest();
    void becomeIdle();

    inline static std::function<void()> loginObserver;

    /// Null while the dialog is idle.
    AccountRequest::Handle currentRequest;
    bool isLoadingChildren = false;
    pelio2d::Ref<pelio2d::Node> spinner;
    pelio2d::Ref<pelio2d::TextField> emailField, passwordField;
};

class DialogLoginMobile : public StandardDialogLarge, public DialogLogin {
public:
    static DialogLoginMobile* create(CloseButtonType type);
};

class DialogLoginTablet : public StandardDialogMedium, public DialogLogin {
public:
    static DialogLoginTablet* create();
};

} // namespace zu
