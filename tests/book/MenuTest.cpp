/*
 * Opens the menu with chosen settings and package files, and checks which language it settles on,
 * when it can do without a server, and in which order its dialogs come. Settings and files have to
 * be in place before open(), which starts the book and then shows the menu. After that the tests
 * tap, let time pass, and look for nodes, settings or lines in the log.
 */
#include "platform/package/UserDefaults.h"
#include "screens/book/MainScene.h"
#include "screens/book/MenuScene.h"
#include "services/updater/ReleaseNotesDialog.h"
#include "services/updater/UpdaterDialog.h"
#include "support/BookFixture.h"
#include "support/LocalServer.h"

#include <boost/algorithm/string/replace.hpp>

namespace {

using namespace pelio2d;
using zu::Shared;

class Menu : public support::BookFixture {
protected:
    // On a first run the menu opens the book by itself, which would take these tests away from the
    // menu.
    void SetUp() override { UserDefaults::setBool("isFirstRun", false); }

    void open(const std::string& language)
    {
        start(language, {"tablet", 342, 192, 40});
        openMenu();
    }
    void openMenu()
    {
        director.replaceScene(MenuScene::scene());
        frames(2);
    }
};

TEST_F(Menu, WithoutItsContentALanguageGivesWayToTheOneReadBefore)
{
    // "before" is the language read first, "after" the one expected once Arabic is given up.
    // Nothing read before leads to "en_GB".
    const struct {
        const char *before, *after;
    } cases[] = {{"zh", "zh"}, {"en_US", "en"}, {"", "en_GB"}};
    for (const auto& [before, after] : cases) {
        // Both settings are emptied so that no case inherits the language of the last one.
        UserDefaults::setText("readLanguage", "");
        UserDefaults::setText("set-0", "");
        if (*before)
            open(before);
        // The stored choice wins over the language of the device: started with "fr", the menu
        // comes up in "ar".
        UserDefaults::setText("set-0", "ar");
        open("fr");
        ASSERT_EQ(Shared::getLang(), "ar");
        ASSERT_TRUE(runUntil([] { return desktop::findNode("close"); }));
        tap("close");
        ASSERT_TRUE(runUntil([] { return Shared::getLang() != "ar"; }));
        EXPECT_EQ(Shared::getLang(), after);
        EXPECT_EQ(zu::tr.getLanguage(), after);
        EXPECT_EQ(UserDefaults::getText("set-0"), after);
    }
}

TEST_F(Menu, ALanguageThatThePackageHoldsWholeNeedsNoServer)
{
    // An empty file is enough, as its presence marks the language as complete. The test above
    // lacks it and gets a dialog to close instead.
    files.put("lang/ar.ready", "");
    open("ar");
    seconds(2);
    tap(Vec2(683, 224));
    seconds(2);
    EXPECT_TRUE(find<MainScene>());
    EXPECT_EQ(Shared::getLang(), "ar");
}

TEST_F(Menu, ReleaseNotesWaitForTheAnswerToTheUpdate)
{
    const support::LocalServer server{files.package};
    files.put("lang/ar.ready", "");
    UserDefaults::setInt("currentBuildNumber", 99);
    open("ar");
    ASSERT_TRUE(runUntil([] { return find<zu::UpdaterDialog>(); }));
    // Gives the release notes time to appear too early, so that their absence means something.
    seconds(2);
    EXPECT_FALSE(find<zu::ReleaseNotesDialog>());
    tap("close");
    EXPECT_TRUE(runUntil([] { return find<zu::ReleaseNotesDialog>(); }));
}

TEST_F(Menu, KeepsTheContentUpToDateThatTheProductNames)
{
    // Read once, before the loop writes the file, so each case changes the original text.
    const std::string properties = support::readFile(files.package + "KavoInfo.plist");
    // The second case renames the key, and the updater then falls back to "book.lanterns.full".
    for (const auto& [property, content] : {std::pair("<key>MenuUpdaterKey</key><string>book.kites", "book.kites.full"),
                                            {"<key>Unused</key><string>", "book.lanterns.full"}}) {
        files.put("KavoInfo.plist",
                  boost::replace_first_copy(properties, "<key>MenuUpdaterKey</key><string>book.lanterns", property));
        open("en");
        EXPECT_TRUE(runUntil([&] { return log.contains("Setup updater: "); }));
        EXPECT_TRUE(log.contains(std::string("Setup updater: ") + content + "/en/")) << content;
        // Without this the second case could find the line of the first.
        log.clear();
    }
}

} // namespace
