/*
 * Checks what account requests put on the wire, what their replies change in the stored login,
 * child list, points and achievements, and what outlives a restart. Achievements earned through
 * Shared::doAchievement() wait in a queue with a file of its own until the service has dealt with
 * them. Tests script the server with rules, act, and call settle() before they look. server.stop()
 * plays an outage, while stop() and restart() end and reopen the program, so that later checks
 * show what came back from the files.
 */
#include "AccountFixture.h"

#include "platform/package/FileWriter.h"

#include <filesystem>
#include <sys/stat.h>
#include <tuple>

namespace zu {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::Not;
using Requests = AccountFixture;

TEST_F(Requests, goOutAsTheServiceExpectsThem)
{
    Login{"a@b.cz", "x &é"}.save();
    // An empty child list on the disk marks a family known to have no children, so its achievement
    // goes out without a "child" entry.
    AccountRequest::saveToFile(accountFilePath("a@b.cz"), R"({"children": []})");
    // Form encoding turns the space into +, & into %26 and é into its two UTF-8 bytes, %C3%A9.
    const std::string login = "?email=a%40b.cz&password=x+%26%C3%A9";
    // The expected text is method, target and body joined by spaces, which is why a GET without a
    // body ends in a space.
    const std::pair<std::function<void()>, std::string> cases[] = {
        {[] { AccountRequest::loginRequest({}, "c d", "e"); }, "GET /api/user/me?email=c+d&password=e "},
        {[] { AccountRequest::create({}, AccountRequest::Kind::Children); }, "GET /api/child" + login + " "},
        {[] { AccountRequest::forgotRequest({}, "c@d"); }, "POST /api/user/password/forgot?email=c%40d {}"},
        {[] { AccountRequest::registrationRequest({}, "c", "\"\n"); },
         R"(PUT /api/user {"email":"c", "password":"\"\n"})"},
        {[] { AccountRequest::achievementRequestForUUID("kid", "1"); },
         "PUT /api/achievement" + login + R"( {"achievement":"1","child":"kid"})"},
        {[] { AccountRequest::achievementRequest("2"); }, "PUT /api/achievement" + login + R"( {"achievement":"2"})"},
    };
    EXPECT_FALSE(AccountRequest::achievementRequest(""));
    for (const auto& [send, wire] : cases) {
        server.clearRequests();
        send();
        settle();
        auto request = server.requests().at(0);
        EXPECT_EQ(request.method + " " + request.target + " " + request.body, wire);
        EXPECT_TRUE(request.secure);
    }
}

TEST_F(Requests, aLoginIsStoredWithItsPointsAndAchievementAndLeavesNoPasswordBehind)
{
    const std::string password = "very-secret";
    AccountRequest::registrationRequest({}, "p@q.example", password);
    settle();
    server.addRule(R"({"path": "/user/me", "body": "{\"points\": 7}"})");
    // Stopping silences the callback only: the reply is still taken in, as the 7 points below
    // show.
    AccountRequest::loginRequest([](auto...) { ADD_FAILURE() << "a stopped request called back"; }, "p@q.example",
                                 password)
        ->stop();
    settle();
    EXPECT_EQ(Shared::getPoints(), 7);
    EXPECT_THAT(server.achievements("p@q.example"), ElementsAre(Shared::getAchievements()->familyAchievement));

    restart();
    EXPECT_TRUE(AccountRequest::isRealLoggedIn());
    EXPECT_THAT(log.text(), testing::AllOf(Not(HasSubstr(password)), Not(HasSubstr("q.example"))));
    // The password is searched for as plain text in each regular file below the writable folder,
    // subfolders included.
    for (const auto& file : std::filesystem::recursive_directory_iterator(files.writable))
        if (file.is_regular_file()) {
            EXPECT_THAT(support::readFile(file.path()), Not(HasSubstr(password))) << file.path();
        }

    AccountRequest::logout();
    EXPECT_FALSE(AccountRequest::isLoggedIn() || AccountRequest::isRealLoggedIn());
}

TEST_F(Requests, achievementsOutlastAnOutageAndTheEndOfTheProgram)
{
    logIn();
    server.stop();
    Shared::doAchievement("offline");
    settle();
    const std::string file = files.writable + "achievements.dat";
    // Whoever opens a pipe for writing waits for a reader, as on a disk that hangs. No frame does.
    pelio2d::FileWriter::finish();
    // New content goes to a ".new" file first, so a pipe under that name blocks the writer.
    // Earlier writes have to be finished before, or one of them could take the name and mkfifo
    // would fail.
    ASSERT_EQ(mkfifo((file + ".new").c_str(), 0600), 0);
    Shared::doAchievement("slow");
    settle();
    // Reading the pipe lets the blocked writer go on; the text itself does not matter here.
    support::readFile(file + ".new");
    // On the disk without any frame or answer, which is all that a killed program leaves.
    Shared::doAchievement("killed");
    // Polls the file without running a frame, so only the writer's own work can make this true.
    EXPECT_TRUE(support::waitUntil([&] {
        const std::string stored = support::readFile(file);
        return stored.find("offline") != stored.npos && stored.find("killed") != stored.npos;
    }));
    // Nothing runs between this and stop(), so the end of the program itself has to bring the
    // entry to the disk.
    Shared::doAchievement("last");
    stop();

    server.start();
    restart();
    // The names are expected in alphabetical order, not in the order in which they were earned.
    EXPECT_THAT(server.achievements(family::nur), ElementsAre("killed", "last", "offline", "slow"));
    EXPECT_EQ(AchievementsQueue::shared()->getSize(), 0u);
}

TEST_F(Requests, unsentAchievementsWaitForTheFamilyThatEarnedThem)
{
    logIn();
    server.stop();
    Shared::doAchievement("ours");
    settle();
    AccountRequest::logout();

    server.start();
    logIn(family::childlessEmail);
    restart();
    Shared::doAchievement("theirs");
    settle();
    // "ours" is still queued while the other family is logged in and sends; it must neither go out
    // under that login nor get lost.
    EXPECT_THAT(server.achievements(family::childlessEmail), ElementsAre("theirs"));
    AccountRequest::logout();

    // Stored by an earlier version, and earned under the same login typed differently.
    AchievementsQueue::shared()->add({AccountRequest::familyUuid, "old", ""});
    // The third value is the login that earned the entry. An empty one is taken over by the family
    // that logs in next, and this spelling has to match the stored one.
    AchievementsQueue::shared()->add({AccountRequest::familyUuid, "typed", "Family@lanterns.example"});
    logIn();
    restart();
    EXPECT_THAT(server.achievements(family::nur), ElementsAre("ours"));
    EXPECT_THAT(server.achievements(family::email), ElementsAre("old", "typed"));
    EXPECT_EQ(AchievementsQueue::shared()->getSize(), 0u);
}

TEST_F(Requests, anEntryThatGetsALoginIsOnTheDiskAllTheTime)
{
    logIn();
    AchievementsQueue::shared()->add({AccountRequest::familyUuid, "old", ""});
    pelio2d::FileWriter::finish();
    const std::string aside = files.writable + "achievements.dat.new";
    ASSERT_EQ(mkfifo(aside.c_str(), 0600), 0);
    AccountRequest::doUnsendedAchievements();
    // The pipe shows exactly what is being written while the entry gets its login. Were the entry
    // removed first and added again later, a file without "old" would be written in between, and a
    // program killed then would lose it.
    EXPECT_THAT(support::readFile(aside), HasSubstr("old"));
    settle();
}

TEST_F(Requests, onlyAchievementsWorthRepeatingStayQueuedAndEachIsSentOnce)
{
    logIn();
    // The number is what stays queued of two entries: 0 when the reply settles the matter, as 404
    // does by refusing for good, and 2 when a later try may succeed.
    const std::pair<std::string, size_t> cases[] = {
        {R"("status": 200)", 0}, {R"("raw": "HTTP/1.1 204 No Content\r\n\r\n")", 0},
        {R"("status": 404)", 0}, {R"("status": 403)", 2},
        {R"("status": 408)", 2}, {R"("status": 429)", 2},
        {R"("status": 500)", 2}, {R"("status": 503)", 2},
    };
    for (const auto& [reply, queued] : cases) {
        AchievementsQueue::shared()->empty();
        // One entry already waits and one is newly earned, so both ways into the queue meet the
        // same reply.
        AchievementsQueue::shared()->add({family::nur, "old"});
        server.clearRules();
        server.clearRequests();
        server.addRule("{" + reply + "}");
        AccountRequest::achievementRequest("new");
        settle();
        EXPECT_EQ(AchievementsQueue::shared()->getSize(), queued) << reply;
        // Two requests for two entries: a failed one is not repeated at once, it waits for a later
        // occasion.
        EXPECT_EQ(server.requests("/achievement").size(), 2u) << reply;
    }
}

TEST_F(Requests, whatIsEarnedBeforeTheChildrenAreKnownWaitsForTheFirstOfThem)
{
    // Two failures keep the children unknown past "early". The next try succeeds, and by then both
    // achievements wait for the first child.
    server.addRule(R"({"path": "/child", "status": 500, "times": 2})");
    logIn();
    Shared::doAchievement("early");
    settle();
    EXPECT_THAT(server.requests("/achievement"), IsEmpty());
    EXPECT_EQ(Shared::getSelectedProfileId(), "") << "the profile from before the login stays";

    Shared::doAchievement("later");
    settle();
    EXPECT_EQ(Shared::getSelectedProfileId(), family::nur);
    EXPECT_THAT(server.achievements(family::nur), ElementsAre("early", "later"));
    // The family itself must get nothing, since sending before the children are known would credit
    // the wrong recipient.
    EXPECT_THAT(server.achievements(family::email), IsEmpty());
    Shared::setNumberOfFinishedLevel(1);
    restart();
    EXPECT_EQ(Shared::getNumberOfFinishedLevel(), 1);

    support::writeFile(accountFilePath(family::email), "damaged");
    EXPECT_EQ(Shared::getSelectedProfileId(), family::nur) << "the last choice stays";
}

TEST_F(Requests, levelsThatCountedForAFamilyWithChildrenAreHandedOnOnce)
{
    Shared::resetNumberOfFinishLevelToForUUID(5, family::email);
    Shared::resetNumberOfFinishLevelToForUUID(2, family::nur);
    logIn();
    // The family's 5 levels pass to its first child, whose own 2 are fewer.
    EXPECT_EQ(Shared::getNumberOfFinishedLevel(), 5);
    Shared::startOver();
    restart();
    // The family's 5 must not be handed on a second time, or starting over would be undone by the
    // next start.
    EXPECT_EQ(Shared::getNumberOfFinishedLevel(), 0);
}

TEST_F(Requests, theServicesPointsAreShownOnceItHasTakenAllThatWaited)
{
    const std::string level = Shared::getAchievements()->levelAchievements[0];
    for (const auto& [email, profile, before] :
         {std::tuple{family::email, family::nur, 126}, {family::childlessEmail, family::childlessEmail, 0}}) {
        logIn(email);
        EXPECT_EQ(Shared::getPoints(), before);
        // Another tablet has finished the same level.
        const std::string recipient = profile == email ? AccountRequest::familyUuid : profile;
        // This goes straight to the service and past the local count, so the 6 points can only
        // come back with a reply.
        AccountRequest::achievementRequestForUUID(recipient, level);
        settle();
        EXPECT_EQ(Shared::getPoints(), before + 6);

        server.stop();
        Shared::doAchievement(level);
        Shared::doAchievement(Shared::getAchievements()->finalAchievement);
        settle();
        // Offline, the level adds 6 again and the final achievement 50: from 126 the total goes to
        // 126 + 12 + 50 = 188.
        EXPECT_EQ(Shared::getPoints(), before + 12 + 50);
        server.start();
        // The login succeeds while achievements are still refused, so the service's lower total
        // arrives too early and must not be shown.
        server.addRule(R"({"path": "/achievement", "status": 500})");
        AccountRequest::loginRequest({}, email, family::password);
        settle();
        EXPECT_EQ(Shared::getPoints(), before + 12 + 50) << "points vanish while their achievements wait";
        server.clearRules();
        restart();
        // Once all is delivered the service's total counts. It has the level only once, so 188
        // becomes 126 + 6 + 50 = 182.
        EXPECT_EQ(Shared::getPoints(), before + 6 + 50);
        AccountRequest::logout();
    }
}

TEST_F(Requests, pointsCountOnceAcrossRestartsUntilTheProfileIsReset)
{
    const auto grant = [] {
        Shared::doAchievement(Shared::getAchievements()->finalAchievement);
        return Shared::getLastIncrementedPoints();
    };
    EXPECT_EQ(grant(), 50);
    restart();
    // The achievement is remembered on the disk as already counted, so it adds nothing after the
    // restart. Resetting the profile forgets that, and 50 are granted again.
    EXPECT_EQ(grant(), 0);
    Shared::resetSelectedProfileId();
    EXPECT_EQ(grant(), 50);
    EXPECT_THAT(server.requests("achievement"), IsEmpty());
    EXPECT_THAT(log.failures(), IsEmpty());
}

TEST_F(Requests, registersReadTheStoredFormatAndSurviveDamage)
{
    support::writeFile(files.writable + "achievements.dat",
                       "22 serialization::archive 15 0 0 1 0 0 0 4 k2id 0 0 2 k2 2 id");
    // The text is announced with 4 characters but ends after 2, so this register is damaged and
    // has to come up without the entry.
    support::writeFile(files.writable + "achievementsSended.dat", "22 serialization::archive 18 0 0 1 0 0 0 4 k2");
    restart();
    AchievementsQueue& queue = *AchievementsQueue::shared();
    // Entries are told apart by profile and achievement joined together: "k" with "2id" gives
    // "k2id", the same as the stored "k2" with "id", so nothing is added.
    queue.add({"k", "2id"});
    queue.add({"a", "9"});
    // get() also takes the entry out, which is why two calls leave the queue at 0.
    EXPECT_EQ(queue.get().uuid, "a");
    EXPECT_EQ(queue.get().uuid, "k2");
    EXPECT_EQ(queue.getSize(), 0u);
    EXPECT_FALSE(AchievementsSended::shared()->isSended({"k2", "id"}));
}

TEST_F(Requests, aBadChildListLeavesTheCachedOneAlone)
{
    logIn();
    for (const std::string rule : {R"("cut": 40)", R"("body": "<html>")", R"("fill": 9000000)", R"("endless": true)"}) {
        server.addRule(R"({"times": 1, )" + rule + "}");
        // Holding the request keeps it alive after delivery, so that it can still be asked whether
        // its reply was accepted.
        const auto request = AccountRequest::create({}, AccountRequest::Kind::Children);
        settle();
        EXPECT_FALSE(request->wasAccepted()) << rule;
        EXPECT_EQ(KavoAccountController::getKidStructForUUID(family::mei).name, "Mei") << rule;
    }
}

TEST_F(Requests, lateRepliesDoNotReachAnotherAccount)
{
    Login{family::email, family::password}.save();
    server.clearRequests();
    server.addRule(R"({"hold": true})");
    AccountRequest::create({}, AccountRequest::Kind::Children);
    // A stopped login would still store its account when the reply comes, so it is as much of a
    // danger here as the child list.
    AccountRequest::loginRequest({}, family::email, family::password)->stop();
    // Both requests have to be out under the old login before the account changes.
    awaitRequests("/api", 2);
    Login{family::childlessEmail, family::password}.save();
    server.release();
    settle();
    EXPECT_EQ(Shared::getLoginEmail(), family::childlessEmail);
    // The late child list belongs to the first family and must not be filed under the second.
    EXPECT_FALSE(canOpenFile(accountFilePath(family::childlessEmail)));
}

TEST_F(Requests, areFreedAfterDeliveryAndCancelledAtTheEnd)
{
    // The weak reference owns nothing, so it shows whether anything else still holds the request.
    const pelio2d::WeakRef<AccountRequest> delivered = AccountRequest::forgotRequest({}, family::email);
    settle();
    EXPECT_FALSE(delivered.lock());

    server.addRule(R"({"hold": true})");
    const pelio2d::WeakRef<AccountRequest> cancelled = AccountRequest::loginRequest(
        [](auto...) { ADD_FAILURE() << "called back at the end"; }, family::email, family::password);
    awaitRequests("/user/me");
    stop();
    EXPECT_FALSE(cancelled.lock());
    // The held login never got its reply, so nothing may have been stored.
    EXPECT_FALSE(Login::saved().isComplete());
}

TEST_F(Requests, namesFromOutsideStayInTheirFolderAndOffTheProgramsFiles)
{
    // A slash, a zero byte and a leading dot are escaped, so "../x" cannot climb out of the
    // folder. A name equal to one of the program's own files gets its first letter escaped:
    // "achievements" would otherwise overwrite achievements.dat. The explicit length 3 keeps the
    // zero byte inside the string.
    const std::pair<std::string, std::string> cases[] = {
        {"a.b+c@d.example", "a.b+c@d.example.dat"},
        {"../x", "%2E.%2Fx.dat"},
        {{"a\0b", 3}, "a%00b.dat"},
        {"queue", "%71ueue.dat"},
        {"achievements", "%61chievements.dat"},
        {"", "%2Edat"},
    };
    for (const auto& [name, file] : cases)
        EXPECT_EQ(accountFilePath(name), files.writable + file);
}

} // namespace
} // namespace zu
