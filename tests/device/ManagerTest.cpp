/*
 * Plays the part of the platform: it calls the manager's click, finish and save entry points by
 * hand and compares the order of the strings that the callbacks leave in a shared list. The later
 * tests do without that list and check values read back from the device layer, feeding it made-up
 * screens, keyboard heights and frame lengths.
 */
#include "DeviceFixture.h"
#include "device/DeviceModule.h"
#include "device/KLocalytics.h"
#include "device/LocalyticsUpdater.h"
#include "device/NativeManager.h"
#include "device/PageMessages.h"
#include "platform/engine/input/Keyboard.h"

namespace zu {
namespace {

using pelio2d::Ref;
using std::string;
using testing::ElementsAre;

struct Callbacks : DeviceFixture {
    NativeManager::Callback hear(const string& what)
    {
        return [this, what] { heard.push_back(what); };
    }

    const Ref<NativeManager> manager = Ref<NativeManager>::adopt(new NativeManager);
    std::vector<string> heard;
};

TEST_F(Callbacks, mayAskTheNextQuestion)
{
    // The first answer opens another question while it is still being handled, so its callback
    // must be taken out of the manager before it runs. Otherwise the new pair would be cleared,
    // and the click on 1 would not give "b". The last click finds no question open and adds
    // nothing.
    manager->showDialog("", "",
                        {"first",
                         [this] {
                             manager->showDialog("", "", {"", hear("a")}, {"", hear("b")});
                         }},
                        {"second", {}});
    manager->dialogClick(0);
    manager->dialogClick(1);
    manager->dialogClick(0);

    const auto playNext = [this] { manager->playVideo("two", hear("two"), false, false, false, false); };
    manager->playVideo("one", playNext, false, false, false, false);
    for (int i = 0; i < 3; i++)
        manager->videoFinished(false);
    EXPECT_THAT(heard, ElementsAre("b", "two"));
}

TEST_F(Callbacks, giveWayToThoseOfANewQuestion)
{
    manager->showDialog("", "", {"", hear("old")}, {"", hear("old")});
    manager->showDialog("", "", {"", hear("new 0")}, {"", hear("new 1")});
    manager->dialogClick(1);
    manager->showDialog("", "", {"", hear("old")}, {"", hear("old")});
    // A click on -1 takes neither answer but still uses up the question, so the click on 0 after
    // it stays silent.
    manager->dialogClick(-1);
    manager->dialogClick(0);

    manager->showDialog("", "", "ok", hear("ok"));
    manager->dialogOkClick();
    manager->dialogOkClick();
    // A dialog without a callback must not fall back on the one heard before, or "ok" would appear
    // twice.
    manager->showDialog("", "", "ok");
    manager->dialogOkClick();

    manager->playVideo(
        "a", false, false, false, [this](bool) { heard.push_back("old"); }, false);
    manager->playVideo("b", hear("video"), false, false, false, false);
    manager->videoFinished(false);
    EXPECT_THAT(heard, ElementsAre("new 1", "ok", "video"));
}

TEST_F(Callbacks, ofASavedPictureFindTheirTargetAlive)
{
    struct Screen : pelio2d::Object {
        explicit Screen(std::vector<string>& heard) : heard(heard) {}
        void saved(bool success) { heard.push_back(success ? "saved" : "lost"); }
        std::vector<string>& heard;
    };
    Ref<Screen> screen = Ref<Screen>::adopt(new Screen(heard));
    manager->callSave(true);
    manager->saveImageToLibrary(nullptr, false, screen, static_cast<NativeManager::SaveSelector>(&Screen::saved));
    // The test gives up its own reference here, so the target lives on only if the manager holds
    // one until the result arrives. The failed save after that has no target left.
    screen = nullptr;
    manager->callSave(true);
    manager->callSave(false);
    EXPECT_THAT(heard, ElementsAre("saved"));
}

TEST_F(Callbacks, ofPagesFindOnlyALivingWebView)
{
    // Captured by reference, because the number is known only after add() has returned. The
    // listener still uses its captures after removing itself, so the delivery has to keep it alive
    // until the call ends.
    int64_t closing = 0;
    closing = PageMessages::add([&](const string& address) {
        PageMessages::remove(closing);
        heard.push_back(address);
    });
    PageMessages::deliver(0, "x://nobody");
    PageMessages::deliver(closing, "x://close");
    PageMessages::deliver(closing, "x://late");
    EXPECT_THAT(heard, ElementsAre("x://close"));
}

TEST_F(DeviceFixture, phonesAreToldByTheAreaOfTheirScreen)
{
    // 480 x 320 pixels at 100 dots per inch are 15.36 square inches.
    const std::tuple<int, int, int, bool> cases[] = {
        {1280, 720, 320, true}, {1280, 720, 160, false}, {480, 320, 100, false}, {480, 319, 100, true}};
    for (const auto& [width, height, dotsPerInch, isPhone] : cases) {
        desktop::HostOptions options;
        options.width = width;
        options.height = height;
        options.dotsPerInch = dotsPerInch;
        const desktop::HeadlessHost host(options);
        // The view is set anew for each host, so that the area is worked out from this round's
        // options.
        pelio2d::Director::shared().setView(pelio2d::View::create("test"));
        EXPECT_EQ(NativeManager::shared()->isPhone(), isPhone) << width << " x " << height << " at " << dotsPerInch;
    }
}

TEST_F(DeviceFixture, theKeyboardTellsItsHeight)
{
    installDevice();
    pelio2d::Keyboard::setHeight(300, 0);
    EXPECT_EQ(NativeManager::shared()->getKeyboardHeight(), 300);
    // A manager made on the spot has not been told of a height and answers -1.
    EXPECT_EQ(NativeManager().getKeyboardHeight(), -1);
}

TEST_F(DeviceFixture, theClockCountsWholeUnitsAndDropsTheRest)
{
    const auto frames = [](const std::vector<double>& lengths) {
        for (const double seconds : lengths)
            pelio2d::Director::shared().scheduler().stepUpdates(seconds);
    };
    KLocalytics::runTimeEvent();
    frames({5, 5});
    EXPECT_EQ(LocalyticsUpdater::shared()->_resTime(), 0) << "ten seconds are not more than ten seconds";
    // Together with the ten seconds before, this makes 45 seconds, yet 2 is expected and not 4,
    // since what is left over after a unit is not carried on.
    frames({1, 25, 9});
    EXPECT_EQ(KLocalytics::endTimeEvent(), "2");
    frames({25});
    EXPECT_EQ(KLocalytics::endTimeEvent(), "2");
    KLocalytics::runTimeEvent();
    // Starting twice must not count each frame twice: six seconds would then pass as twelve and
    // give "1". The start also has to clear the 2 from before.
    KLocalytics::runTimeEvent();
    frames({6});
    EXPECT_EQ(KLocalytics::endTimeEvent(), "0") << "it runs twice as fast";
}

} // namespace
} // namespace zu
