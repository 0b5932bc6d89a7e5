/*
 * Follows buttons and account actions to the URL or dialog that they open. For the device, a JVM
 * runs the Java side, and the URL is taken from the calls it has recorded. For the desktop, a
 * script in place of xdg-open writes down its argument. Every action returns its outcome as a
 * string, which the one test compares with a table, using one running book and a new bar for each
 * case.
 */
#include "device/JavaClass.h"
#include "platform/engine/scene/Sprite.h"
#include "platform/java/Java.h"
#include "screens/buttonbar/StandardButtons.h"
#include "screens/settings/Settings.h"
#include "services/accounts/DialogLogin.h"
#include "services/accounts/KavoAccountController.h"
#include "support/BookFixture.h"
#include "ui/widgets/MenuItemSprite.h"
#include "ui/widgets/MenuItemToggle.h"

#include <cstdlib>
#include <filesystem>
#include <regex>

using namespace pelio2d;
using namespace zu;

namespace {

/// Buttons that the sample book never shows, on a device where "snow" and the companion app are installed.
class UnusedButtons : public support::BookFixture {
protected:
    void SetUp() override
    {
#ifdef BOOK_DEVICE_JAR
        // The properties must exist before the JVM starts, since it is pointed to their folder.
        // Without the jar or a working JVM, control falls through to the skip.
        support::writeFile(files.writable + "device.properties", "schemes=snow,brightmoss,http\n");
        if (Java::start(BOOK_DEVICE_JAR, {{"book.folder", files.writable}, {"java.awt.headless", "true"}}))
            return;
#endif
        GTEST_SKIP() << "no JVM";
    }

    void holdGatePicture(const std::string& number)
    {
        // The gate needs a frame to appear before its picture can be found. Picture 1 passes the
        // gate in these tests, and picture 2 fails it.
        frames(1);
        const Node* picture = desktop::findNode("gate-picture-" + number);
        ASSERT_TRUE(picture);
        hold(desktop::centreOf(*picture), 1.3);
    }

    /// "hidden", or else the URL that a press of the promotion's button opens on the device.
    std::string promote(const std::string& response, int statusCode, const std::string& gatePicture = "1")
    {
        MenuItem* item = MenuItemSprite::create(Sprite::create("icons/kites.png"), Sprite::create("icons/kites.png"),
                                                [this](Object* sender) { bar->lockParent(sender); });
        // promoAnimation is not handed the item, so it has to find it in the bar's menu, where the
        // tag marks it. It starts hidden, and only a usable response may show it.
        item->setTag(246810);
        item->setVisible(false);
        bar->getMenu()->addChild(item);
        // "1" with status 200 shows the item; status 500 or a body of "<html>" leaves it hidden.
        bar->promoAnimation(nullptr, response, 0, statusCode);
        if (!item->isVisible())
            return "hidden";
        tap(desktop::centreOf(*item));
        return openedThroughGate(gatePicture);
    }

    /// The same for the account chooser's button that adds a child.
    std::string addChild(const std::string& gatePicture)
    {
        const Ref<KavoAccountController> chooser = KavoAccountController::create(scene, {}, {}, {});
        chooser->gotoSuperAppChilds(nullptr);
        return openedThroughGate(gatePicture);
    }

    std::string openedThroughGate(const std::string& gatePicture)
    {
        holdGatePicture(gatePicture);
        const auto calls = JavaClass{"com/brightmoss/util/Device"}.call<std::string>("takeCalls");
        std::smatch match;
        return std::regex_search(calls, match, std::regex(R"(\.openUrl\((.*)\))")) ? match.str(1) : "";
    }

    /// The URL that the host hands to the desktop's opener, for which a script stands in.
    std::string openedOnDesktop(void (*action)())
    {
        const std::string opener = files.writable + "xdg-open", record = files.writable + "opened";
        // Emptied first, because two cases share this file and an old URL would end the wait below
        // too early.
        support::writeFile(record, "");
        support::writeFile(opener, "#!/bin/sh\nprintf %s \"$1\" > '" + record + "'\n");
        std::filesystem::permissions(opener, std::filesystem::perms::owner_all);
        // Copied into a string, since setenv may invalidate the pointer that getenv returns.
        const std::string path = std::getenv("PATH");
        // The folder replaces the whole path, so only the script can be found as xdg-open. The
        // path is restored right after the action.
        setenv("PATH", files.writable.c_str(), 1);
        action();
        setenv("PATH", path.c_str(), 1);
        // The script runs in a process of its own, so its output is awaited; if none comes, the
        // result is empty.
        return runUntil([&] { return !support::readFile(record).empty(); }) ? support::readFile(record) : "";
    }

    /// The states that the callback sees in two presses.
    std::string toggleContent()
    {
        std::string states;
        const auto record = [&](Object* sender) {
            // The callback sees the state after the switch: 1 on the first press and 0 on the
            // second, together "10".
            states += std::to_string(dynamic_cast<MenuItemToggle&>(*sender).selectedIndex());
        };
        bar->addButton(STANDARD_BUTTON_CONTENT_TOGGLE, record, "images/newapp/1.png", "images/newapp/1_hover.png",
                       "images/newapp/2.png", "images/newapp/2_hover.png");
        for (int press = 0; press < 2; press++) {
            seconds(0.15);
            tap(bar->getButtonPosition(STANDARD_BUTTON_CONTENT_TOGGLE));
        }
        return states;
    }

    std::string revealAndPressLogin()
    {
        StandardDialog* settings = Settings::create();
        settings->open();
        holdGatePicture("1");
        // The login must not be found before it is revealed, otherwise the case reports "not
        // hidden".
        if (desktop::findNode(tr["FP2_LOGIN"].getText()))
            return "not hidden";
        // The hidden items lie two levels below the dialog. All of them are shown and enabled, but
        // only the login is tapped, by its text.
        for (const auto& child : settings->getChildren())
            for (const auto& node : child->getChildren())
                if (auto* item = dynamic_cast<MenuItem*>(node.get()); item && !item->isVisible()) {
                    item->setVisible(true);
                    item->setEnabled(true);
                }
        tap(tr["FP2_LOGIN"].getText());
        return find<DialogLogin>() ? "login dialog" : "";
    }

    // Unlike a Ref this does not keep the bar alive, so it is good only until the case removes the
    // bar from the scene.
    StandardButtons* bar = nullptr;
};

TEST_F(UnusedButtons, LeadWhereTheyShould)
{
    const std::string site = "http://127.0.0.1:" + std::to_string(support::closedPort()) + "/";
    const struct {
        const char* name;
        std::function<std::string()> action;
        std::string result;
    } cases[] = {
        {"first product", [&] { return promote("1", 200); }, site + "store/kites"},
        {"second product", [&] { return promote("2", 200); }, "snow://"},
        {"failed gate", [&] { return promote("1", 200, "2"); }, ""},
        {"failed request", [&] { return promote("1", 500); }, "hidden"},
        {"no product", [&] { return promote("<html>", 200); }, "hidden"},
        {"add a child", [&] { return addChild("1"); }, "brightmoss://create-child"},
        {"add a child, failed gate", [&] { return addChild("2"); }, ""},
        {"more games", [&] { return openedOnDesktop(StandardButtons::moreGamesWin); }, site + "store/search"},
        {"for parents", [&] { return openedOnDesktop(StandardButtons::forParentsWin); }, site + "maker"},
        {"content toggle", [&] { return toggleContent(); }, "10"},
        {"login", [&] { return revealAndPressLogin(); }, "login dialog"},
    };
    start("en", support::smallTablet);
    for (const auto& one : cases) {
        SCOPED_TRACE(one.name);
        bar = place(*scene, StandardButtons::create(), {});
        EXPECT_EQ(one.action(), one.result);
        bar->removeFromParent();
    }
    // Even the failed request and the failed gates are ordinary outcomes that must not be logged
    // as failures.
    EXPECT_THAT(log.failures(), testing::IsEmpty());
}

} // namespace
