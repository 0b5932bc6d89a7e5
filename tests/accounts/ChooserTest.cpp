/*
 * Drives the account chooser against a local server and checks what reaches the screen, the shared
 * profile state and the server. A test usually logs in, sets the server's replies, shows a chooser
 * and then taps or reads positions. Requests and animations run on their own time, so `settle` and
 * `seconds` must come between an action and its check. Rules on the server stay until they are
 * cleared or used up, which makes the order of adding them matter.
 */
#include "AccountFixture.h"

#include "platform/engine/input/KeyCode.h"
#include "platform/engine/text/TextLabel.h"
#include "services/accounts/KavoAccountItem.h"
#include "services/accounts/ScreenFader.h"

namespace zu {
namespace {

using namespace pelio2d;
using testing::ElementsAre;

struct Chooser : AccountFixture {
    /// In place of the one before, and at rest.
    void show()
    {
        // The reference alone going away would not take the old chooser off the screen by request,
        // so it is dismissed before it is replaced.
        if (chooser)
            chooser->dismiss();
        chooser = KavoAccountController::create(scene, [this](Object*) { ++picks; }, {}, {});
        chooser->show();
        settle();
        seconds(2.5);
        // Once more, for requests that began while the layout was running.
        settle();
    }
    void TearDown() override
    {
        // Fixture members live on past `TearDown`, so the chooser is let go before the base class
        // cleans up.
        chooser = nullptr;
        AccountFixture::TearDown();
    }

    void serveChildren(std::string json)
    {
        // This drops every earlier rule, so a test adds its further rules after this call.
        server.clearRules();
        const std::string file = support::writeFile(files.folder + "/children.json", json);
        // The list goes through a file, so its quotes need no escaping inside the rule.
        server.addRule(R"({"path": "/child", "bodyFile": ")" + file + "\"}");
    }
    /// Of Nur, Mei and Tom on the screen.
    std::vector<long> places() const
    {
        std::vector<long> all;
        // The order is fixed and does not follow the screen, so a change of places shows up as
        // swapped numbers. All three children must be present, as the result of the search is used
        // unchecked.
        for (const char* uuid : {family::nur, family::mei, family::tom})
            all.push_back(std::lround(desktop::centreOf(*chooser->findByUuid(uuid)).x));
        return all;
    }

    Ref<KavoAccountController> chooser;
    int picks = 0;
};

TEST_F(Chooser, aChildIsPickedWithTwoTapsAndEarnsItsOwnAchievements)
{
    logIn();
    show();
    // Folded, the children stand close together; the first tap spreads them 110 apart, to 73, 183
    // and 293.
    EXPECT_THAT(places(), ElementsAre(73, 102, 116));
    tap("child-Nur");
    // No time is given after the first tap, so this one must not count as a pick.
    tap("child-Nur");
    seconds(1);
    EXPECT_THAT(places(), ElementsAre(73, 183, 293)) << "the second tap came too early";
    key(KeyCode::Back);
    seconds(1);
    EXPECT_FALSE(find<ScreenFader>());
    EXPECT_EQ(picks, 0);

    tap("child-Nur");
    seconds(1);
    tap("child-Mei");
    seconds(1);
    EXPECT_EQ(picks, 1);
    // Mei has taken the front place at 73 and Nur has moved back to 102.
    EXPECT_THAT(places(), ElementsAre(102, 73, 116));
    EXPECT_EQ(Shared::getPoints(), 98);
    EXPECT_EQ(Shared::getSelectedProfileColor(), 0xFF989F2F);
    Shared::doAchievement("hers");
    settle();
    EXPECT_THAT(server.achievements(family::mei), ElementsAre("hers"));
    EXPECT_THAT(log.failures(), testing::IsEmpty());
}

TEST_F(Chooser, standsOnTheRightInArabicAndFollowsALogoutDuringItsLayout)
{
    restart("ar");
    logIn();
    show();
    // Mirrored across a width of 1366: 73 becomes 1293.
    EXPECT_THAT(places(), ElementsAre(1366 - 73, 1366 - 102, 1366 - 116));
    chooser->reposition(true);
    // No time passes after `reposition`, so the logout arrives while the children are still
    // moving.
    AccountRequest::logout();
    seconds(3);
    EXPECT_FALSE(find<KavoAccountItem>());
    EXPECT_TRUE(desktop::findNode("account"));
}

TEST_F(Chooser, theServicesPointsCountUnlessItMissesAnAchievement)
{
    const auto pointsAfterServing = [&](int points) {
        serveChildren(R"({"children": [{"uuid": "a", "points": )" + std::to_string(points) + "}]}");
        // The failing reply keeps a queued achievement waiting. It is added after `serveChildren`,
        // which would have cleared it.
        server.addRule(R"({"path": "/achievement", "status": 500})");
        show();
        return Shared::getPointsForUUID("a");
    };
    Login{family::email, family::password}.save();
    EXPECT_EQ(pointsAfterServing(10), 10);
    Shared::setPoints(16);
    EXPECT_EQ(pointsAfterServing(10), 10) << "also when its list has not changed";
    Shared::setPoints(16);
    AchievementsQueue::shared()->add({"a", "unsent"});
    // The service says 11, but it does not know of the waiting achievement, so the local 16
    // stands. Once the queue is emptied, the served 30 is taken.
    EXPECT_EQ(pointsAfterServing(11), 16) << "an achievement waits";
    AchievementsQueue::shared()->empty();
    EXPECT_EQ(pointsAfterServing(30), 30);
}

TEST_F(Chooser, oddChildListsShowWhatIsUsable)
{
    struct Case {
        const char *list, *profile;
        bool hasButton;
    };
    // A missing or null list differs from an empty one, which alone brings the account button. In
    // the last list the number and the child without a uuid are passed over, so "b" is the first
    // that can be selected, in spite of its odd fields and its duplicate.
    const Case cases[] = {
        {R"({"children": null})", family::email, false},
        {R"({"children": []})", family::email, true},
        {R"({})", family::email, false},
        {R"({"children": [7, {"name": "x"}, {"uuid": "b", "name": 1, "color": "f", "avatar": {"instances": 3}},
             {"uuid": "b"}, {"uuid": "c", "avatarId": 21, "name": "Ëléonore-Wilhelmina"}]})",
         "b", false},
    };
    logIn();
    for (const Case& each : cases) {
        serveChildren(each.list);
        show();
        EXPECT_EQ(Shared::getSelectedProfileId(), each.profile) << each.list;
        EXPECT_EQ(bool(desktop::findNode("account")), each.hasButton) << each.list;
    }
    chooser->findByUuid("c")->switchView(false, false);
    // Searched by pattern, because the long name is expected to be cut and to end in three dots.
    const Node* name = desktop::findNode([](Node& node) {
        const auto* label = dynamic_cast<TextLabel*>(&node);
        return label && testing::Value(label->getString(), testing::MatchesRegex("Ëlé.*\\.\\.\\."));
    });
    ASSERT_TRUE(name);
    EXPECT_NEAR(name->getContentSize().width, 90, 10);
}

TEST_F(Chooser, aPictureIsDownloadedOnceAndADamagedOneAgain)
{
    logIn();
    const Kid nur = KavoAccountController::getKidStructForUUID(family::nur);
    const auto downloadsAfterAnItem = [&] {
        // The item is gone before any reply.
        KavoAccountItem::create(nur, {});
        settle();
        return server.requests("/avatars/").size();
    };
    // Only the first reply is cut short. It must leave no file, so the second item downloads
    // again; the third finds the file and the count stays at 2.
    server.addRule(R"({"times": 1, "cut": 100})");
    EXPECT_EQ(downloadsAfterAnItem(), 1u);
    EXPECT_FALSE(canOpenFile(accountFilePath(nur.uuid)));
    EXPECT_EQ(downloadsAfterAnItem(), 2u);
    EXPECT_EQ(downloadsAfterAnItem(), 2u);
    // A file that exists but is no picture must not count as cached, hence the third download.
    support::writeFile(accountFilePath(nur.uuid), "no picture");
    EXPECT_EQ(downloadsAfterAnItem(), 3u);
    EXPECT_TRUE(KavoAccountController::getCachedAvatar(nur.uuid));
}

TEST_F(Chooser, aNewPictureReplacesTheOldOneWhenItHasCome)
{
    logIn();
    Kid nur = KavoAccountController::getKidStructForUUID(family::nur);
    const auto pictureAfterAnItem = [&] {
        KavoAccountItem::create(nur, {});
        settle();
        return support::readFile(accountFilePath(nur.uuid));
    };
    const std::string earlier = pictureAfterAnItem();
    nur.avatarUrl = KavoAccountController::getKidStructForUUID(family::mei).avatarUrl;
    // One failure only: the first attempt at the new address keeps the earlier picture, and the
    // second replaces it.
    server.addRule(R"({"times": 1, "status": 503})");
    EXPECT_EQ(pictureAfterAnItem(), earlier);
    EXPECT_NE(pictureAfterAnItem(), earlier);
    server.clearRequests();
    // After a restart the stored picture must still be matched with the changed address, so no
    // request is made.
    restart();
    pictureAfterAnItem();
    EXPECT_THAT(server.requests("/avatars/"), testing::IsEmpty());
}

TEST_F(Chooser, withoutOneAChangedLoginOrAVanishedChildLeadsToTheMenu)
{
    logIn();
    Login().copyToMemory();
    KavoAccountController::checkIfProfileChanged();
    // The second check finds nothing new, so the menu is visited once, not twice.
    KavoAccountController::checkIfProfileChanged();
    EXPECT_EQ(menuVisits, 1);

    Shared::setSelectedProfileId(family::tom);
    // Tom is selected but the list now has only "a", which brings the second visit.
    serveChildren(R"({"children": [{"uuid": "a"}]})");
    KavoAccountController::reloadIfExistsSomeInstanceOnline();
    settle();
    EXPECT_EQ(menuVisits, 2);
}

} // namespace
} // namespace zu
