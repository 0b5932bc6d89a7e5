/*
 * Checks which requests are reported to their caller, which are stored for a later attempt, and
 * what becomes of the stored ones. The local server gives the answers, and a test drives its
 * requests by stepping the Director's updates in finish. What was stored is read back from
 * queue.dat, as text or by loading it into the shared queue and emptying that.
 */
#include "network/http/Queue.h"
#include "http/Fixture.h"
#include "platform/engine/base/Director.h"
#include "platform/engine/base/Scheduler.h"
#include "platform/package/FileWriter.h"

using pelio2d::Ref;
using testing::ElementsAre;
using zu::AsyncURLRequest;
using zu::QueueItem;

namespace {

class Requests : public ServerFixture {
protected:
    // The base fixture has set up its files by now, so the shared queue starts from what this
    // test's folder holds.
    Requests() { queue.load(); }

    Ref<AsyncURLRequest> send(const std::string& method, const std::string& url, bool queueOnFailure = true)
    {
        const auto record = [this](AsyncURLRequest*, std::string body, int tag, long code) {
            results.push_back(body + " " + std::to_string(tag) + " " + std::to_string(code));
        };
        return Ref<AsyncURLRequest>::adopt(AsyncURLRequest::create(record, url, 7, method, "{secret}", queueOnFailure));
    }

    /// Runs the per-frame updates until so many requests have been finished.
    [[nodiscard]] bool finish(long count)
    {
        const auto finished = [&] {
            const auto lines = log.lines();
            return std::count(lines.begin(), lines.end(), "Thread joined");
        };
        // The goal is counted from the lines already logged, so finish can be called repeatedly in
        // one test: with 3 threads joined before, finish(1) waits for the fourth.
        const long wanted = finished() + count;
        return support::waitUntil([&] {
            pelio2d::Director::shared().services().stepUpdates(0);
            return finished() >= wanted;
        });
    }

    std::string storedText() const
    {
        pelio2d::FileWriter::finish();
        return support::readFile(files.writable + "queue.dat");
    }

    /// As after a restart; empties the queue.
    std::vector<std::string> storedUrls()
    {
        std::vector<std::string> urls;
        for (queue.load(); queue.getSize() > 0;)
            urls.push_back(queue.get().url);
        return urls;
    }

    zu::Queue& queue = *zu::Queue::shared();
    std::vector<std::string> results;
};

TEST_F(Requests, OnlyAWholeReplyOf200IsReportedAndOnlyPassingFailuresAreQueued)
{
    const struct {
        const char *method, *rule;
        bool reported, queued;
    } cases[] = {
        {"GET", R"({"body": "reply"})", true, false},
        {"POST", R"({"body": "reply"})", true, false},
        {"GET", R"({"status": 404, "body": "secret"})", false, false},
        {"PUT", R"({"status": 403})", false, true},
        {"PUT", R"({"status": 500})", false, true},
        {"POST", R"({"drop": true})", false, true},
        {"GET", R"({"body": "reply", "cut": 2})", false, true},
    };
    for (const auto& each : cases) {
        SCOPED_TRACE(each.rule);
        // Only the rules are cleared. The server's list of requests goes on growing, so index 1
        // below is the POST of the second case.
        server.clearRules();
        server.addRule(each.rule);
        const auto request = send(each.method, server.plainUrl("/x?secret"));
        ASSERT_TRUE(finish(1));
        // One more update after the end must not report the result a second time.
        request->update(0);
        queue.print();
        // The count is a bool, so the expected list has one entry or none. The exchange empties
        // results for the next case.
        EXPECT_EQ(std::exchange(results, {}), std::vector<std::string>(each.reported, "reply 7 200"));
        EXPECT_EQ(storedUrls().size(), size_t(each.queued));
    }
    EXPECT_EQ(server.requests()[1].body, "{secret}");
    EXPECT_FALSE(log.contains("secret"));
}

TEST_F(Requests, AccountRequestsAndThoseThatDidNotAskAreNeverQueued)
{
    // With the server stopped both requests fail. One is kept out of the queue by its URL, the
    // other by its last argument.
    server.stop();
    const auto account = send("PUT", server.url("/api/achievement?password=x")),
               other = send("PUT", server.url("/x"), false);
    ASSERT_TRUE(finish(2));
    EXPECT_THAT(storedUrls(), ElementsAre());
}

TEST_F(Requests, NeitherATargetThatIsGoneNorAReleasedRequestIsCalled)
{
    static int calls = 0;
    struct Target : pelio2d::Object {
        void take(AsyncURLRequest*, std::string, int, long) { ++calls; }
    };
    const auto ask = [&](Target* target) {
        return Ref<AsyncURLRequest>::adopt(
            AsyncURLRequest::create(target, static_cast<AsyncURLRequest::Selector>(&Target::take), server.url("/"), 0));
    };
    server.addRule(R"({"body": "", "hold": true})");
    auto stays = Ref<Target>::adopt(new Target), goes = Ref<Target>::adopt(new Target);
    auto answered = ask(stays), orphaned = ask(goes), released = ask(stays);
    // All three must have reached the server before one loses its target and another its owner.
    ASSERT_TRUE(waitForRequests(3));
    goes = nullptr;
    released = nullptr;
    server.release();
    ASSERT_TRUE(finish(2));
    EXPECT_EQ(calls, 1);
}

TEST_F(Requests, ReplayedItemsStayOnDiskUntilTheyAreAnswered)
{
    server.addRule(R"({"path": "/taken", "status": 200})");
    server.addRule(R"({"path": "/later", "status": 500})");
    server.addRule(R"({"path": "/held", "hold": true})");
    // Five items with four different URLs: the repeated /taken makes no request of its own.
    for (const char* path : {"/taken", "/taken", "/later", "/unknown", "/held"})
        queue.add(QueueItem("POST", server.plainUrl(path), "{}"));
    const std::string before = storedText();

    queue.processQueue();
    // A second pass while the requests are under way must send nothing again.
    queue.processQueue();
    EXPECT_EQ(storedText(), before);
    ASSERT_TRUE(waitForRequests(4));
    // Three are answered and /held is not, so it stays stored, as does /later with its 500.
    ASSERT_TRUE(finish(3));
    AsyncURLRequest::stopAll();

    EXPECT_EQ(server.requests().size(), 4u);
    EXPECT_THAT(storedUrls(), ElementsAre(server.plainUrl("/later"), server.plainUrl("/held")));
}

TEST_F(Requests, TheFileKeepsItsFormatAndADamagedOneIsSetAside)
{
    const std::string path = files.writable + "queue.dat";
    queue.add(QueueItem("PUT", "http://h/", "a body"));
    const std::string stored = storedText();
    EXPECT_EQ(stored, "22 serialization::archive 18 0 0 1 0 0 0 0 3 PUT 9 http://h/ 6 a body\n");

    // One cut ends among the leading numbers, the other leaves "a bo" where six characters are
    // announced.
    for (const std::string& damaged :
         {std::string("junk"), stored.substr(0, 40), stored.substr(0, stored.size() - 3)}) {
        support::writeFile(path, damaged);
        EXPECT_THAT(storedUrls(), ElementsAre());
        EXPECT_EQ(support::readFile(path + ".damaged"), damaged);
    }
}

} // namespace
