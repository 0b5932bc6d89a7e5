/*
 * Drives the login and forgotten password dialogs by filled fields, taps and the Back key against
 * the fixture's scripted server. Tests of replies add their rules first, press a button and call
 * settle() before they look at messages, recorded requests and menuVisits. Replies under a "hold"
 * rule wait for server.release(), which leaves time to press again or close the dialog;
 * awaitRequests() comes before that, so that the request is really under way.
 */
#include "AccountFixture.h"

#include "platform/engine/input/KeyCode.h"
#include "platform/engine/input/Keyboard.h"
#include "services/accounts/DialogForgotPassword.h"
#include "services/accounts/DialogLogin.h"

namespace zu {
namespace {

using namespace pelio2d;

struct Dialogs : AccountFixture {
    void openLogin()
    {
        DialogLogin::create(DialogSystem::CloseButtonType::Back)->open();
        fill("email", family::email);
        fill("password", family::password);
    }
    static void fill(const char* name, const char* text)
    {
        // A node of another kind makes this cast to a reference throw std::bad_cast, which fails
        // the test.
        dynamic_cast<TextField&>(*desktop::findNode(name)).setString(text);
    }
    void press(const char* key) { tap(tr[key].getText()); }
    static bool shows(const std::string& key) { return desktop::findNode(tr["LABEL_ACCOUNTS_" + key].getText()); }
};

TEST_F(Dialogs, eachFailedLoginShowsItsMessageAndCanBeRepeated)
{
    // Each rule is only the inside of a JSON object: the loop adds the braces and "times": 1,
    // which uses it up before the next case.
    const std::pair<std::string, std::string> cases[] = {
        {R"("path": "/user/me", "status": 403)", "WRONGLOGIN"},   {R"("path": "/user/me", "status": 500)", "UNDEFINED"},
        {R"("path": "/user/me", "drop": true)", "NOINTERNET"},    {R"("path": "/user/me", "body": "")", "UNDEFINED"},
        {R"("path": "/user/me", "fill": 9000000)", "NOINTERNET"}, {R"("path": "/user/me", "body": "[1]")", "UNDEFINED"},
        {R"("path": "/child", "status": 403)", "WRONGLOGIN"},     {R"("path": "/child", "body": "{")", "UNDEFINED"},
    };
    openLogin();
    for (const auto& [rule, error] : cases) {
        server.addRule(R"({"times": 1, )" + rule + "}");
        press("FP2_LOGIN");
        settle();
        EXPECT_TRUE(shows("ERROR_" + error)) << rule;
        EXPECT_FALSE(desktop::findNode("\uF021")) << rule;
        // A /child rule fails only after /user/me has accepted the login, so those two cases
        // expect a real login beside the error.
        EXPECT_EQ(AccountRequest::isRealLoggedIn(), rule.find("child") != rule.npos) << rule;
    }
    EXPECT_EQ(menuVisits, 0);
    press("FP2_LOGIN");
    settle();
    EXPECT_EQ(menuVisits, 1);
    EXPECT_FALSE(find<Abstract_Dialog>());
}

TEST_F(Dialogs, anAbandonedLoginFreesTheButtonAndNoReplyReachesAClosedDialog)
{
    server.clearRequests();
    server.addRule(R"({"path": "/user/me", "times": 1, "hold": true, "status": 403})");
    server.addRule(R"({"path": "/child", "hold": true})");
    openLogin();
    press("FP2_LOGIN");
    // The second press adds no request: one from this pair and one from the later login make the 2
    // counted at the end.
    press("FP2_LOGIN");
    awaitRequests("/user/me");
    press("LABEL_ACCOUNTS_BUTTON_FORGOT_PASSWORD");
    key(KeyCode::Back);
    EXPECT_TRUE(shows("TITLE_LOGIN"));

    press("FP2_LOGIN");
    awaitRequests("/child");
    // This reference keeps the dialog alive after Back, so a late reply could still find the
    // object and would show in menuVisits.
    const Ref<Abstract_Dialog> closed = find<Abstract_Dialog>();
    key(KeyCode::Back);
    server.release();
    settle();
    EXPECT_EQ(server.requests("/user/me").size(), 2u);
    EXPECT_EQ(menuVisits, 0);
}

TEST_F(Dialogs, aForgottenPasswordNeedsAnAddressAndLocksTheButtonsWhileItIsSent)
{
    DialogForgotPassword::create()->open();
    press("LABEL_ACCOUNTS_BUTTON_SEND");
    EXPECT_TRUE(shows("ERROR_EMAILNOTFOUND"));

    fill("email", family::email);
    // The first send uses up the 500. The two presses after it meet the held rule and make one
    // request between them, hence 2 in total.
    server.addRule(R"({"times": 1, "status": 500})");
    server.addRule(R"({"hold": true})");
    press("LABEL_ACCOUNTS_BUTTON_SEND");
    settle();
    EXPECT_TRUE(shows("ERROR_UNDEFINED"));

    press("LABEL_ACCOUNTS_BUTTON_SEND");
    press("LABEL_ACCOUNTS_BUTTON_SEND");
    tap("close");
    awaitRequests("forgot", 2);
    EXPECT_TRUE(find<Abstract_Dialog>());
    key(KeyCode::Back);
    server.release();
    settle();
    EXPECT_EQ(server.requests("forgot").size(), 2u);
    EXPECT_FALSE(find<Abstract_Dialog>());
}

TEST_F(Dialogs, theCameraKeepsTheEditedFieldAboveTheKeyboard)
{
    openLogin();
    const Camera& camera = *scene->cameras().front();
    const auto isAboveKeyboard = [&](const char* field) {
        // A field at y 250 needs the camera at 150, which shows it at 384 + 100 = 484, clear of a
        // keyboard 300 high.
        return camera.getPosition().y == desktop::centreOf(*desktop::findNode(field)).y - 100;
    };
    tap("password");
    EXPECT_EQ(camera.getPosition().y, 384) << "real keys cover nothing";
    Keyboard::setHeight(300, 0);
    EXPECT_TRUE(isAboveKeyboard("password"));
    tap(desktop::centreOf(*desktop::findNode("email")) + Vec2(0, 384 - camera.getPosition().y));
    EXPECT_TRUE(isAboveKeyboard("email"));
    key(KeyCode::Back);
    EXPECT_EQ(camera.getPosition().y, 384);
    // The height is static and outlives the test, so it is put back for the next one.
    Keyboard::setHeight(0, 0);
}

} // namespace
} // namespace zu
