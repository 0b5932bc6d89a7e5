/*
 * Tests how a language is picked, confirmed and stored, and how the list of flags scrolls under
 * fingers, keys and the mouse wheel. Tests that need a long list let startWithMany write made-up
 * languages into the package before the book starts. Choosing goes through a flag, a question and
 * a yes, except in the television's dialog, where the centre key is enough. What was chosen is
 * read back from the translator, from Shared and from the stored setting, which need not agree.
 */
#include "SettingsFixture.h"
#include "core/Debugger.h"
#include "screens/settings/LanguagePicker.h"
#include "screens/settings/LanguagePickerTv.h"

using namespace pelio2d;
using namespace zu;

namespace {

class Languages : public SettingsFixture {
protected:
    /// The languages "x0", "x1" and so on, all offered, with flags and without texts.
    void startWithMany(int count, const support::Device& device)
    {
        const std::string flag = support::readFile(files.package + "images/flags/zh.png");
        std::string list;
        for (int i = 0; i < count; i++) {
            const std::string code = "x" + std::to_string(i);
            list += "<dict><key>code</key><string>" + code + "</string><key>name</key><string>Language " + code +
                    "</string></dict>";
            // Tablets and phones take their flags from different folders, so each code gets both.
            // The picture itself is the same for all of them.
            for (const char* folder : {"images/flags/", "images/flags/phone/"})
                files.put(folder + code + ".png", flag);
        }
        // The list must be in place before the start below.
        files.put("zulists/Languages.plist", "<plist><array>" + list + "</array></plist>");
        start("en", device);
        Debugger::flag8 = true;
    }

    // The flag must exist, as a missing node is not checked for. The place is looked up at each
    // call, so it follows the scrolling.
    static Vec2 flag(const std::string& code) { return desktop::centreOf(*desktop::findNode("flag-" + code)); }

    void choose(const std::string& code)
    {
        tap("flag-" + code);
        tapText("LABEL_LOGOUT_YES");
        seconds(0.2);
    }
};

TEST_F(Languages, NothingChangesWithoutAYes)
{
    start("zh", support::smallTablet);
    openSettings();
    // The language in use asks no question, so there is nothing to confirm.
    tap("flag-zh");
    EXPECT_FALSE(find<LanguageConfirmDialog>());
    const std::function<void()> ways[] = {[&] { tapText("LABEL_LOGOUT_NO"); }, [&] { tap("close"); },
                                          [&] { key(KeyCode::Back); }};
    for (const auto& decline : ways) {
        seconds(0.2);
        tap("flag-ar");
        ASSERT_TRUE(find<LanguageConfirmDialog>());
        decline();
    }
    seconds(0.2);
    EXPECT_EQ(tr.getLanguage(), "zh");
}

// Whichever of the three codes the device gives, the flag of en_GB stands for the current language
// and asks nothing.
TEST_F(Languages, EnglishIsTheCurrentOneWhicheverTheDeviceNames)
{
    for (const char* device : {"en", "en_US", "en_GB"}) {
        start(device, support::smallTablet);
        openSettings();
        tap("flag-en_GB");
        EXPECT_FALSE(find<LanguageConfirmDialog>()) << device;
    }
}

TEST_F(Languages, EnglishThatWasDownloadedIsNotNeededUnderAnotherCode)
{
    // Nothing here removes a pack again, so each list repeats the one before it. The second case
    // is the special one: only "en" has been downloaded, and it is read although en_GB was chosen.
    // Once en_GB is there too, it is preferred.
    const struct {
        std::vector<std::string> downloaded;
        const char* read;
    } cases[] = {{{}, "en_GB"}, {{"all", "en"}, "en"}, {{"all", "en", "en_GB"}, "en_GB"}};
    for (const auto& [downloaded, read] : cases) {
        for (const std::string& pack : downloaded)
            support::writeFile(files.writable + "assets/" + pack + "/.ready", "");
        start("en_US", support::smallTablet);
        // Another language has to be current first, or the tap on en_GB would open no question.
        Shared::setLang_("zh");
        openSettings();
        choose("en_GB");
        EXPECT_EQ(Shared::getLang(), read);
        EXPECT_EQ(tr.getLanguage(), read);
        start("en_US", support::smallTablet);
        EXPECT_EQ(Shared::getLang(), read) << "after a restart";
    }
}

// The texts are written after the start, so finding them shows that choosing a language looks at
// the downloaded files anew and needs no restart.
TEST_F(Languages, TextsOfADownloadedPackAreFoundAtOnce)
{
    startWithMany(2, support::smallTablet);
    for (const char* folder : {"zulang", "lang"})
        support::writeFile(files.writable + "assets/x1/" + folder + "/x1.json", R"({"BUTTON_START": "Los"})");
    openSettings();
    choose("x1");
    EXPECT_EQ(tr["BUTTON_START"].getText(), "Los");
}

TEST_F(Languages, EnglishStandsInForALanguageWithoutTexts)
{
    startWithMany(2, support::smallTablet);
    // Starting from Arabic shows that the direction of writing is switched back as well.
    Shared::setLang_("ar");
    openSettings();
    choose("x1");
    EXPECT_EQ(tr.getLanguage(), "en");
    EXPECT_FALSE(Shared::isRtlActive());
    // The choice itself is stored as it was made, and only the texts fall back to English.
    EXPECT_EQ(UserDefaults::getText("set-0"), "x1");
}

TEST_F(Languages, ADragScrollsAndChoosesNoFlag)
{
    for (const support::Device& device : {support::smallTablet, smallPhone}) {
        SCOPED_TRACE(device.name);
        startWithMany(23, device);
        openSettings();
        if (isPhone())
            tapText("LABEL_SETTINGS_LANGUAGES");
        const Vec2 first = flag("x0");
        drag(flag("x6"), {0, 60});
        EXPECT_NEAR(flag("x0").y, first.y + 60, 0.1);
        EXPECT_FALSE(find<LanguageConfirmDialog>());
        save(std::string("many-flags-") + device.name);

        const ListView& list = *find<ListView>();
        // The bar moves in the scale of the frame and the content in its own. If the content is
        // three times as high as the frame, dragging the bar by 30 moves the flags by 90, and in
        // the opposite direction.
        const float ratio = list.innerContainer()->getContentSize().height / list.getContentSize().height;
        drag(list.toWorld({list.getContentSize().width - 20, 100}), {0, -30});
        EXPECT_NEAR(flag("x0").y, first.y + 60 + 30 * ratio, 0.1) << "the bar is dragged like a thumb";
        if (!isPhone()) {
            tap(flag("x2"));
            EXPECT_FALSE(find<LanguageConfirmDialog>()) << "the flag has left the frame";
        }
        // This is further than both drags before it together, so the list stops at its beginning,
        // where x0 was at first.
        drag(desktop::centreOf(list), {0, -300});
        EXPECT_NEAR(flag("x0").y, first.y, 0.1);
        tap(flag("x1"));
        EXPECT_TRUE(find<LanguageConfirmDialog>());
    }
}

TEST_F(Languages, KeysReachEveryRowOnATelevision)
{
    startWithMany(75, support::smallTablet);
    LanguageDialogTv::create()->open();
    key(KeyCode::Right);
    for (int row = 0; row < 9; row++)
        key(KeyCode::Down);
    // The list has to scroll along with the selection, or the flag would be outside the visible
    // area.
    EXPECT_TRUE(director.visibleArea().containsPoint(flag("x71")));
    // No question follows here: the key alone stores the choice.
    key(KeyCode::Centre);
    EXPECT_EQ(UserDefaults::getText("set-0"), "x71");
}

TEST_F(Languages, TheMouseWheelScrollsAListThatNoDialogCovers)
{
    startWithMany(75, support::smallTablet);
    // Gives the distance that one turn of the wheel moves this flag, so the second measurement
    // does not depend on where the first one ended.
    const auto turn = [&](const char* code) {
        const float before = flag(code).y;
        wheel(desktop::centreOf(*find<ListView>()), 3);
        return flag(code).y - before;
    };
    LanguageDialogTv::create()->open();
    frames(1);
    EXPECT_GT(turn("x0"), 50);
    // The new dialog lies over the list, which must then ignore the wheel.
    StandardDialog::create({100, 100}, {})->open();
    frames(1);
    EXPECT_EQ(turn("x0"), 0);
}

TEST_F(Languages, AListIsFlungAndSpringsBackFromItsEnd)
{
    start("en", support::smallTablet);
    ListView* list = place(*scene, ListView::create(), {100, 100});
    list->setDirection(ScrollDirection::Horizontal);
    list->setBounces(true);
    list->setContentSize({300, 200});
    for (int i = 0; i < 2; i++) {
        LayoutBox* item = LayoutBox::create();
        item->setContentSize({250, 100});
        list->addItem(item);
        // The items stand side by side, each 250 wide, and are centred across the list: (200 -
        // 100) / 2 is 50.
        EXPECT_EQ(item->getPosition().distance({250.f * i, 50}), 0);
    }
    // The finger moves 100 in two frames and lifts without a rest, unlike in drag, so the list
    // keeps its speed.
    touch(TouchPhase::Began, {350, 200});
    for (const float x : {300, 250}) {
        touch(TouchPhase::Moved, {x, 200});
        frames(1);
    }
    touch(TouchPhase::Ended, {250, 200});
    const Node& content = *list->innerContainer();
    // Two items make 500, and the frame shows 300, so the end is at -200. The finger alone moved
    // the content by no more than 100; only the fling can carry it past the end, and the spring
    // then brings it back.
    EXPECT_TRUE(runUntil([&] { return content.getPositionX() < -200; }));
    seconds(1);
    EXPECT_NEAR(content.getPositionX(), -200, 0.01);
}

} // namespace
