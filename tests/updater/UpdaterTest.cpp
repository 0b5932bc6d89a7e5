/*
 * Runs the updater against a local server and checks which files it leaves in the mirror folder.
 * The fixture writes two versions of a pack where the server finds them, and offerVersion()
 * chooses the one that the next run meets. run() goes through an update on the test's thread,
 * while runUntilKilled() does so in a child process that dies midway; both work on the folder in
 * `mirror`, so a later run takes up what an earlier one left. Rules added to the server change its
 * replies until they are cleared, so loops over several rules clear them between cases.
 */
#include "services/updater/Updater.h"
#include "Packs.h"
#include "core/DataStorage.h"
#include "core/SettingsKeys.h"
#include "core/Shared.h"
#include "platform/engine/base/ScopedValue.h"
#include "platform/package/Files.h"
#include "services/updater/UpdateProtocol.h"
#include "support/CapturedLog.h"
#include "support/LocalServer.h"

#include <gmock/gmock.h>

#include <csignal>
#include <cstring>
#include <random>
#include <sched.h>
#include <sys/mount.h>
#include <sys/resource.h>
#include <sys/wait.h>

namespace {

using namespace testing;
using zu::Updater;
using State = Updater::State;
namespace fs = std::filesystem;

// The two voices have equal bytes, so these six files have only five digests. The nested folder
// under all/old holds nothing but one file, which lets a test see whether emptied folders go too.
const Tree first{{"all/page.rml", "page"},
                 {"all/empty", ""},
                 {"all/old/only/gone.txt", "gone"},
                 {"ar/page.rml", std::string(300'000, 'a')},
                 {"ar/voice/1.mp3", std::string(9000, 'v')},
                 {"ar/voice/2.mp3", std::string(9000, 'v')}};
const Tree second{{"all/page.rml", "the second page"},
                  {"all/empty", ""},
                  {"ar/page.rml", std::string(300'000, 'b')},
                  {"ar/voice/1.mp3", std::string(9000, 'v')},
                  {"ar/voice/3.mp3", std::string(200'000, 'w')}};

/// An ext4 file system in an image file, mounted while this object lives. It writes to the image only what it is told
/// to sync. The mounts are the test's own, so that a killed one leaves none behind.
class MountedDisk {
public:
    // An existing image is mounted as it is, so a copy of a disk in use can be opened with its
    // contents. A missing one is first created with 16 MB.
    MountedDisk(const std::string& image, const std::string& folder) : folder(folder)
    {
        fs::create_directories(folder);
        const std::string make = "[ -e '" + image + "' ] || PATH=$PATH:/sbin:/usr/sbin mkfs.ext4 -q '" + image +
                                 "' 16M >/dev/null; ",
                          mount = "mount -o loop,commit=9999 '" + image + "' '" + folder + "'";
        // The order matters: the process first gets its own mount namespace, then makes all mounts
        // private so that nothing spreads back to the system's, and only then mounts. Without the
        // rights for this, the first step fails, no command runs and isMounted is false.
        isMounted = ::unshare(CLONE_NEWNS) == 0 && ::mount("", "/", nullptr, MS_REC | MS_PRIVATE, nullptr) == 0 &&
                    std::system((make + mount).c_str()) == 0;
    }
    ~MountedDisk()
    {
        // Detaching lazily works even while a file on the disk is still open.
        if (isMounted)
            ::umount2(folder.c_str(), MNT_DETACH);
    }

    // Callers must check this first: if it is false, the folder is an ordinary one and shows
    // nothing about power cuts.
    bool isMounted;

private:
    const std::string folder;
};

// Expects each file to have its exact bytes from one of the two versions. Files of both may stand
// side by side, since a run can stop between two moves, and partial files may hold anything.
void expectWholeFiles(const Tree& tree)
{
    for (const auto& file : tree)
        EXPECT_TRUE(zu::updates::isPartial(file.first) || Value(first, Contains(file)) || Value(second, Contains(file)))
            << file.first << " has " << file.second.size() << " bytes";
}

class UpdaterTest : public Test {
protected:
    UpdaterTest()
    {
        zu::TempData[zu::keys::writablePath] = files.writable;
        writeTree(files.folder + "/packs/game/1", first);
        writeTree(files.folder + "/packs/game/2", second);
        server.usePacks(files.folder + "/packs");
        server.offerVersion(1);
    }

    /// One run on this thread, with a yes to the question. Returns its last state.
    State run(const Updater::Callback& watch = {}, const std::string& id = "game/ar/android",
              bool installedLanguageOnly = false)
    {
        // Both lists start anew, so checks after a run see only that run's states and requests,
        // not those of a killed child before it.
        states.clear();
        server.clearRequests();
        Updater updater(server.plainUrl("/asset/application"), id, mirror, installedLanguageOnly);
        const auto record = [&](State state, double progress) {
            // Repeated reports of one state are noted once, so a download with many progress
            // reports gives a single Progress entry.
            if (states.empty() || states.back() != state)
                states.push_back(state);
            EXPECT_THAT(progress, AllOf(Ge(0), Le(1)));
            if (watch)
                watch(state, progress);
            // The answer is given from inside the callback, while update() is still running.
            if (state == State::NeedsConfirmation)
                updater.confirm();
        };
        updater.update(record, false, false);
        return states.back();
    }

    /// A run in a child process, which is killed when its progress reaches this value.
    void runUntilKilled(double moment)
    {
        // The child has a copy of this process's memory but shares its disk, so only the files it
        // wrote outlive it.
        const pid_t child = fork();
        if (child == 0) {
            Updater updater(server.plainUrl("/asset/application"), "game/ar/android", mirror, false);
            // The kill comes with the first report at or above the moment, not exactly at it. This
            // callback never calls confirm(), and the second argument is true here where run()
            // passes false.
            updater.update([&](State, double progress) { progress >= moment&& raise(SIGKILL); }, true, false);
            // Leaves without running the destructors and exit handlers copied from the parent. It
            // also ends the child normally, which fails the check below if the progress never
            // reached the moment.
            _exit(0);
        }
        int status = 0;
        waitpid(child, &status, 0);
        ASSERT_TRUE(WIFSIGNALED(status));
    }

    support::CapturedLog log;
    // Must stay above the server and the mirror path, which are initialised from it.
    support::TempPackage files{BOOK_TEST_OUTPUT};
    support::LocalServer server{files.package};
    std::string mirror = files.writable + "assets";
    std::vector<State> states;
};

TEST_F(UpdaterTest, MirrorsAPackOverOneConnectionAndFollowsItsVersions)
{
    // The numbers come in two notations: 0x1b must arrive in the query as 27, and 03 as 3.
    files.put("zuother/versions.txt", "build: 0x1b\r\n\r\nzulib: 03");
    // An empty package name is sent as a bare key without an equals sign, and the other one has
    // characters that must be escaped, line break included.
    zu::Shared::getPackages() = {"", "a b&c\r\n"};
    server.addRule(R"({"build": 31})");
    double last = 0;
    // std::exchange() hands back the previous progress while storing the new one, so this fails if
    // the progress ever falls.
    run([&](State, double progress) { EXPECT_GE(progress, std::exchange(last, progress)); });
    EXPECT_THAT(states, ElementsAre(State::Started, State::NeedsConfirmation, State::Progress, State::Done));
    EXPECT_EQ(readTree(mirror), first);
    EXPECT_TRUE(Updater::ready("ar", mirror));
    EXPECT_FALSE(Updater::ready("en", mirror));
    EXPECT_EQ(zu::serverGameVersion, 31);

    // Two lists, one for all/ and one for ar/, and then a single request for the contents of all
    // files.
    const auto requests = server.requests();
    ASSERT_EQ(requests.size(), 3u);
    EXPECT_THAT(requests[0].target, MatchesRegex(R"(/asset/application/game/all/android\?appBuildNumber=27&)"
                                                 R"(zulibBuildNumber=3&ab=[0-9]+&packages\[0]&)"
                                                 R"(packages\[1]=a%20b%26c%0D%0A)"));
    EXPECT_EQ(requests[1].target.substr(requests[1].target.find('?')),
              requests[0].target.substr(requests[0].target.find('?')));
    // Five digests for six files: the contents that both voices share are asked for once.
    EXPECT_THAT(requests[2].body, MatchesRegex(R"(\{"files":\[("[0-9a-f]{40}",){4}"[0-9a-f]{40}"]})"));
    EXPECT_EQ(requests[2].connection, requests[0].connection);

    server.offerVersion(2);
    EXPECT_EQ(run(), State::Done);
    EXPECT_EQ(readTree(mirror), second);
    // readTree() collects only files, so a leftover empty folder has to be looked for separately.
    EXPECT_FALSE(fs::exists(mirror + "/all/old"));
    EXPECT_THAT(log.failures(), IsEmpty());
}

TEST_F(UpdaterTest, FollowsAFileThatBecomesADirectoryAndBack)
{
    // Here page.rml turns from a file into a folder and old from a folder into a file, so the old
    // entry has to go before the new one can take its place. Nothing is listed under ar/, so those
    // files must go as well.
    const Tree swapped{{"all/page.rml/part", "page"}, {"all/old", "a file now"}};
    writeTree(files.folder + "/packs/game/3", swapped);
    for (const int version : {1, 3, 1}) {
        server.offerVersion(version);
        EXPECT_EQ(run(), State::Done);
        EXPECT_TRUE(readTree(mirror) == (version == 1 ? first : swapped));
    }
}

TEST_F(UpdaterTest, RecoversFromAListWhoseNamesCollide)
{
    // The first name is another spelling of a listed file, and the second is a file where the list
    // also needs a folder. How the run with such a list ends is left open; what counts is that the
    // next run with a proper list restores everything.
    for (const std::string name : {"./page.rml", "old"}) {
        SCOPED_TRACE(name);
        server.addRule(R"({"path": "/all/", "extraFiles": [{"filename": ")" + name +
                       R"(", "size": 4, "sha1": "a6dfdeaa3a44a4c52d44284847d7160892b4017e"}]})");
        run();
        server.clearRules();
        EXPECT_EQ(run(), State::Done);
        EXPECT_TRUE(readTree(mirror) == first);
    }
}

TEST_F(UpdaterTest, ARunWithoutChangesTrustsTheCacheAndWritesMissingMarkers)
{
    run();
    fs::remove(mirror + "/ar/.ready");
    // Has the length of the real contents, so a comparison of sizes cannot tell them apart. The
    // run is expected to believe its cache and fetch nothing, while the marker removed above comes
    // back.
    support::writeFile(mirror + "/all/page.rml", "PAGE");
    run();
    EXPECT_THAT(states, ElementsAre(State::Started, State::Done));
    EXPECT_THAT(server.requests("multiget"), IsEmpty());
    EXPECT_TRUE(Updater::ready("ar", mirror));

    // An id without content must leave the files alone. Only their number is compared, because
    // page.rml still holds the altered text.
    EXPECT_EQ(run({}, "unknown/ar/android"), State::NothingNew);
    EXPECT_EQ(readTree(mirror).size(), first.size());

    // With its cache replaced by other text, the run can no longer rely on it and has to find and
    // repair the altered page.
    support::writeFile(mirror + "/all/.cache", "22 serialization::archive 18 0 0 9");
    EXPECT_EQ(run(), State::Done);
    EXPECT_EQ(readTree(mirror), first);
}

TEST_F(UpdaterTest, TwoEmptyListsDeleteOnlyWhatANewBuildBringsItself)
{
    // The package now brings its own all/empty and ar/voice/2.mp3. These are the two files that a
    // new build may drop from the mirror, and `rest` is the first version without them. `arabic`
    // lacks only all/empty, for the cases in which the ar folder must stay untouched.
    files.put("empty", "of the package");
    files.put("SD/voice/2.mp3", "of the package");
    Tree arabic = first;
    arabic.erase("all/empty");
    Tree rest = arabic;
    rest.erase("ar/voice/2.mp3");
    const struct {
        const char *description, *build, *id;
        bool isNoted;
        const Tree& left;
    } cases[] = {
        {"the list that filled the folder", "build: 28", "game/ar/android", true, rest},
        {"the same build", "build: 27", "game/ar/android", true, first},
        {"a list that filled nothing", "build: 28", "unknown/ar/android", true, first},
        {"another language", "build: 28", "game/fr/android", true, arabic},
        {"a folder of an earlier version of the book", "build: 28", "game/ar/android", false, arabic},
    };
    for (const auto& [description, build, id, isNoted, left] : cases) {
        SCOPED_TRACE(description);
        fs::remove_all(mirror);
        files.put("zuother/versions.txt", "build: 27");
        run();
        // Replaces the note in the ar folder by a bare build number, so that nothing there tells
        // which list filled it. Only all/empty may then be deleted.
        if (!isNoted)
            support::writeFile(mirror + "/ar/.build", "27");

        files.put("zuother/versions.txt", build);
        server.addRule(R"({"body": "{\"files\": []}"})");
        // The second attempt must delete no more than the first and end in the same state.
        for (int attempt = 0; attempt < 2; attempt++)
            EXPECT_EQ(run({}, id), State::NothingNew);
        EXPECT_TRUE(readTree(mirror) == left);
        EXPECT_TRUE(Updater::ready("ar", mirror));

        // Once the content for the new build has arrived, two empty lists delete nothing.
        server.clearRules();
        // This run uses the usual id again, whatever the case used, and brings back the deleted
        // files. From then on their contents count as belonging to the new build.
        EXPECT_EQ(run(), State::Done);
        server.addRule(R"({"body": "{\"files\": []}"})");
        EXPECT_EQ(run(), State::NothingNew);
        EXPECT_TRUE(readTree(mirror) == first);
        server.clearRules();
    }
}

TEST_F(UpdaterTest, UntilADownloadSucceedsAllFilesOfAnEarlierBuildStay)
{
    files.put("zuother/versions.txt", "build: 27");
    run();
    files.put("zuother/versions.txt", "build: 28");
    // A downloaded page may need the file that was downloaded with it.
    files.put("SD/voice/2.mp3", "of build 28");
    server.offerVersion(2);
    // The lists still arrive and only the contents fail, so the run already knows what it would
    // replace or delete but must not begin with it.
    server.addRule(R"({"path": "multiget", "status": 500})");
    EXPECT_EQ(run(), State::ServerError);
    EXPECT_TRUE(readTree(mirror) == first);
    server.clearRules();
    EXPECT_EQ(run(), State::Done);
    EXPECT_TRUE(readTree(mirror) == second);
}

TEST_F(UpdaterTest, SurvivesBeingKilledAtAnyMoment)
{
    // The fixed seed gives the same moments in each execution, so a failing round can be repeated.
    std::mt19937 random(7);
    for (int round = 0, installed = 0; round < 20; round++) {
        // Every other kill falls among the moves and deletions.
        const double moment = std::uniform_real_distribution(round % 2 ? 0.74 : 0.0, 1.0)(random);
        SCOPED_TRACE(moment);
        // Offers the version that is not installed, so there is work to interrupt: 1 at the start,
        // 2 after 1, and 1 after 2.
        server.offerVersion(installed == 1 ? 2 : 1);
        runUntilKilled(moment);
        expectWholeFiles(readTree(mirror));

        // The service may have gone back meanwhile.
        server.offerVersion(installed = 1 + int(random() % 2));
        // The version may be the one from before the kill or the one that was half installed; from
        // either mixture a single run must reach exactly the offered tree.
        EXPECT_EQ(run(), State::Done);
        ASSERT_TRUE(readTree(mirror) == (installed == 1 ? first : second));
        EXPECT_TRUE(Updater::ready("ar", mirror));
    }
}

TEST_F(UpdaterTest, APowerCutLeavesOnlyWholeFiles)
{
    const std::string image = files.folder + "/disk", imageAfterCut = image + "-after-cut";
    // Mounted over the writable folder before the first run, so that the whole mirror lies on this
    // disk.
    const MountedDisk disk(image, files.writable);
    if (!disk.isMounted)
        GTEST_SKIP() << "This needs root and a loop device";

    // What the image holds at a moment is what a power cut leaves.
    const auto treeAfterCut = [&] {
        // Works on a copy, because mounting an image can itself write to it and the original is
        // still in use. The tree is read before the second disk is unmounted at the end of the
        // lambda.
        fs::copy_file(image, imageAfterCut, fs::copy_options::overwrite_existing);
        const std::string folder = files.folder + "/after-cut";
        const MountedDisk diskAfterCut(imageAfterCut, folder);
        return readTree(folder + "/assets");
    };
    for (const Tree* version : {&first, &second}) {
        server.offerVersion(version == &first ? 1 : 2);
        run([&](State, double progress) {
            // Copying and mounting at each report is slow, so this begins only near the point
            // where downloads end and moves start.
            if (progress >= 0.75)
                expectWholeFiles(treeAfterCut());
        });
        // Once the run has returned, its moves and deletions must be in the image too, not just in
        // memory.
        EXPECT_TRUE(treeAfterCut() == *version);
    }
}

TEST_F(UpdaterTest, FetchesFilesAgainThatWereLost)
{
    run();
    // One file is missing, one empty and one shortened. Each differs from its recorded size or
    // existence, so unlike a change of equal length this is noticed without reading contents.
    fs::remove(mirror + "/all/page.rml");
    support::writeFile(mirror + "/ar/voice/2.mp3", "");
    support::writeFile(mirror + "/ar/page.rml", "cut short");
    EXPECT_EQ(run(), State::Done);
    EXPECT_TRUE(readTree(mirror) == first);
}

TEST_F(UpdaterTest, FinishedPartialFilesAreUsedUnlessLostOrDamaged)
{
    // At this progress the downloads are complete but still carry their .downloaded names. One is
    // then lost and one damaged, and neither may end up in the mirror as it is.
    runUntilKilled(0.76);
    fs::remove(mirror + "/ar/voice/2.mp3.downloaded");
    support::writeFile(mirror + "/ar/page.rml.downloaded", "half");
    EXPECT_EQ(run(), State::Done);
    EXPECT_TRUE(readTree(mirror) == first);

    server.offerVersion(2);
    runUntilKilled(0.76);
    run();
    EXPECT_TRUE(readTree(mirror) == second);
    // The second version needs three files. A request with fewer than three digests shows that the
    // next run used something the killed one had finished.
    EXPECT_THAT(server.requests("multiget").at(0).body, Not(ContainsRegex("(\"[0-9a-f]{40}\".*){3}")));
}

TEST_F(UpdaterTest, AFileThatWaitedToBeMovedDoesNotHideANewerOne)
{
    const std::string onScreen = mirror, background = files.writable + "tmp/assets";
    fs::create_directory(files.writable + "tmp");
    // It waits, or has just been moved.
    for (const auto& [interrupted, other, moment] :
         {std::tuple(background, onScreen, 0.76), std::tuple(onScreen, background, 0.76),
          std::tuple(background, onScreen, 0.9)}) {
        SCOPED_TRACE(interrupted + " " + std::to_string(moment));
        mirror = interrupted;
        server.offerVersion(1);
        runUntilKilled(moment);
        mirror = other;
        server.offerVersion(2);
        run();
        mirror = interrupted;
        // The interrupted folder now completes its older version after the other one received the
        // newer. The order in which the files reach their places is thus the reverse of the order
        // of their versions.
        server.offerVersion(1);
        run();
        // Reads through the search paths rather than from a given folder, so this checks which of
        // the two mirrors wins.
        zu::Shared::initSearchPaths("ar");
        EXPECT_EQ(pelio2d::Files::text("page.rml"), second.at("all/page.rml"));
        fs::remove_all(onScreen);
        fs::remove_all(background);
    }
}

TEST_F(UpdaterTest, AFileThatIsFetchedAgainDoesNotHideANewerOne)
{
    const std::string onScreen = mirror, background = files.writable + "tmp/assets";
    fs::create_directory(files.writable + "tmp");
    for (const auto& [folder, version] : {std::pair(background, 1), std::pair(onScreen, 2), std::pair(background, 1)}) {
        // Finds nothing in the first round, deletes in the second what the first had fetched, and
        // leaves the third to fetch the older page again after the newer one arrived.
        fs::remove(background + "/all/page.rml");
        mirror = folder;
        server.offerVersion(version);
        run();
    }
    // Without the older page in place, the newer one would be read in any case and the test would
    // prove nothing.
    ASSERT_TRUE(fs::exists(background + "/all/page.rml"));
    zu::Shared::initSearchPaths("ar");
    EXPECT_EQ(pelio2d::Files::text("page.rml"), second.at("all/page.rml"));
}

TEST_F(UpdaterTest, OfTwoLostFilesTheOneFetchedLastIsRead)
{
    const std::string onScreen = mirror, background = files.writable + "tmp/assets";
    fs::create_directory(files.writable + "tmp");
    for (const bool isLost : {false, true})
        for (const auto& [folder, version] : {std::pair(background, 1), std::pair(onScreen, 2)}) {
            mirror = folder;
            server.offerVersion(version);
            run();
            // True only at the end of the first pass. Both pages are then gone, and the second
            // pass fetches them again, version 2 last.
            if (!isLost && version == 2)
                for (const std::string& each : {background, onScreen})
                    fs::remove(each + "/all/page.rml");
        }
    zu::Shared::initSearchPaths("ar");
    EXPECT_EQ(pelio2d::Files::text("page.rml"), second.at("all/page.rml"));
}

TEST_F(UpdaterTest, CopesWithWhatAServiceMayDo)
{
    // Each oddity meets an empty mirror and must still end in a complete one. The last rule has a
    // count of five, one less than the six multiget requests after which the failing runs of the
    // next test give up.
    for (const char* rule :
         {R"({"upperCase": true})", R"({"upperCaseList": true})", R"({"reverse": true})", R"({"extraEntries": 3})",
          R"({"total": 0})", R"({"total": 5})", R"({"chunked": true})", R"({"path": "/ar/", "closeIdle": true})",
          R"({"path": "multiget", "cut": 5000, "times": 5})"}) {
        SCOPED_TRACE(rule);
        fs::remove_all(mirror);
        server.clearRules();
        server.addRule(rule);
        EXPECT_EQ(run(), State::Done);
        EXPECT_TRUE(readTree(mirror) == first);
    }
}

TEST_F(UpdaterTest, AFaultyOrHostileServiceChangesNothing)
{
    const struct {
        const char* rule;
        State end;
        // The number of multiget requests: none if a list is already refused, and six if the
        // contents keep failing.
        size_t downloads;
    } cases[] = {
        {R"({"status": 500})", State::ServerError, 0},
        {R"({"path": "/ar/", "body": "{\"error\": null}"})", State::ServerError, 0},
        {R"({"body": "{\"files\": 3}"})", State::ConnectionError, 0},
        {R"({"endless": true})", State::ConnectionError, 0},
        {R"({"manyFiles": 1000000})", State::ConnectionError, 0},
        {R"({"path": "multiget", "status": 503})", State::ServerError, 6},
        {R"({"wrongDigest": true})", State::ConnectionError, 6},
        {R"({"leaveOut": true})", State::ConnectionError, 6},
        {R"({"endlessEntry": true})", State::ConnectionError, 6},
        {R"({"endlessEntry": true, "entryDigest": "../../../../../../../../../../../../../x"})", State::ConnectionError,
         6},
    };
    // A busy machine must not add failures of its own.
    const pelio2d::ScopedValue patience(Updater::patience, 600);
    run();
    server.offerVersion(2);
    for (const auto& [rule, end, downloads] : cases) {
        SCOPED_TRACE(rule);
        server.clearRules();
        server.addRule(rule);
        EXPECT_EQ(run(), end);
        EXPECT_EQ(server.requests("multiget").size(), downloads);
        Tree tree = readTree(mirror);
        for (const auto& [name, bytes] : second) {
            // Finished downloads may stay behind, but only with the full bytes of the second
            // version. They are taken out of the comparison and deleted, so that the next case has
            // everything to fetch again. Other leftovers stay in the tree and fail the check
            // below.
            if (const auto partial = tree.extract(name + ".downloaded")) {
                EXPECT_TRUE(partial.mapped() == bytes) << name;
                fs::remove(mirror + "/" + partial.key());
            }
        }
        EXPECT_TRUE(tree == first);
    }
}

TEST_F(UpdaterTest, AFullDiskFailsTheRunAndLeavesNoHalfFile)
{
    // With the signal ignored, a write beyond the limit fails with an error instead of ending the
    // process.
    std::signal(SIGXFSZ, SIG_IGN);
    rlimit limit;
    getrlimit(RLIMIT_FSIZE, &limit);
    // Lies between the 9,000 bytes of a voice and the 300,000 of ar/page.rml, so only that page
    // fails. The hard limit is kept, which allows the soft one to be raised again.
    const rlimit small{100'000, limit.rlim_max};
    setrlimit(RLIMIT_FSIZE, &small);
    const State end = run();
    // Comes before the checks, since the limit holds for every file this process writes.
    setrlimit(RLIMIT_FSIZE, &limit);
    EXPECT_EQ(end, State::ConnectionError);
    EXPECT_FALSE(fs::exists(mirror + "/ar/page.rml.downloaded"));
    EXPECT_FALSE(Updater::ready("ar", mirror));
}

TEST_F(UpdaterTest, InstalledLanguageOnlyLeavesANewLanguageOut)
{
    EXPECT_EQ(run({}, "game/ar/android", true), State::Done);
    // Markers start with a dot and are left out by readTree(), so the one for all/ is checked on
    // its own.
    EXPECT_THAT(readTree(mirror), Each(Key(StartsWith("all/"))));
    EXPECT_TRUE(fs::exists(mirror + "/all/.ready"));
    EXPECT_FALSE(Updater::ready("ar", mirror));
}

TEST_F(UpdaterTest, RefusesIdsAndNamesThatLeaveTheMirror)
{
    for (const char* id : {"game", "game/ar", "game/../android"})
        EXPECT_THROW(Updater("", id, mirror, false), std::runtime_error) << id;

    const auto parse = [](const std::string& name, const std::string& digest = std::string(40, 'a')) {
        // The name goes into the JSON unescaped, so a test name can carry an escape sequence of
        // its own, such as the one for a null character.
        zu::updates::parseFileList(R"({"files":[{"size":1,"filename":")" + name + R"(","sha1":")" + digest + "\"}]}");
    };
    for (const char* name : {"../x", "a/../../x", "", "/", "a/", "a\\u0000b", ".cache", "/.ready", "./.cache",
                             ".cache.new", ".build", "a.downloaded", "a.downloaded/b"}) {
        // Picks the expected message: "a/../../x" is refused for its dots, ".cache" because the
        // name is reserved.
        const char* reason = std::strstr(name, "..") ? "contains .." : "names no file";
        EXPECT_THAT([&] { parse(name); }, ThrowsMessage<std::runtime_error>(HasSubstr(reason))) << name;
    }
    // The markers' names are reserved only at the top of a part, so a/.cache is allowed while
    // ./.cache is not. A leading slash does no harm.
    for (const char* name : {"/a", "a/.cache", ".hidden"})
        EXPECT_NO_THROW(parse(name)) << name;
    // Decodes to a quote, a bracket and a comma, which would end the list of digests in a request
    // if it were accepted as one.
    EXPECT_THROW(parse("a", "\\\"],"), std::runtime_error);
}

} // namespace
