/*
 * Runs pieces of Python against the module `kavo` and compares the text that comes back with what
 * reached the log, the stored settings, the files or the sound engine. All scripts of a test share
 * the names of `__main__`, so one call can leave a list there for a later one to read. Each test
 * has a folder of its own, emptied before it starts. Some tests need a page as the current node or
 * a replaced sound engine, and the last one ends the script system and starts it again.
 */
#include "PageFixture.h"

#include "core/Shared.h"
#include "device/CameraManager.h"
#include "platform/engine/text/TextLabel.h"
#include "platform/package/UserDefaults.h"
#include "screens/book/SplashScene.h"
#include "scripting/GILGuard.h"
#include "scripting/PythonException.h"
#include "sound/SimpleEngine.h"
#include "sound/SoundsController.h"
#include "sound/WinEngine.h"
#include "support/TempPackage.h"

#include <boost/python/dict.hpp>
#include <boost/python/exec.hpp>
#include <boost/python/extract.hpp>
#include <boost/python/import.hpp>
#include <boost/python/object.hpp>

#include <cstdlib>
#include <filesystem>
#include <gmock/gmock.h>

namespace {

namespace python = boost::python;
using pelio2d::UserDefaults;
using testing::HasSubstr;
using testing::StartsWith;

/// What the book's scripts find in the module `kavo`.
class Kavo : public PageFixture {
protected:
    Kavo()
    {
        // Settings left by an earlier run must not count, so the folder is emptied before the
        // defaults are read from it again. Clearing the log drops what the setup itself wrote.
        std::filesystem::remove_all(folder);
        std::filesystem::create_directories(folder);
        pelio2d::Files::setWritableFolder(folder);
        UserDefaults::reload();
        log.clear();
    }

    static void put(const std::string& path, const std::string& text) { support::writeFile(path, text); }

    /// The text of the script's `result`, or of its error's last line.
    static std::string run(const std::string& script)
    {
        // Taken outside the try block, so the lock is still held while the Python objects are
        // released and while the error is read.
        const GILGuard guard;
        try {
            python::dict names = python::extract<python::dict>(python::import("__main__").attr("__dict__"));
            // The names outlive the call, so `result` is reset: a script that doesn't set it gives
            // an empty text, not the answer of the script before.
            names["result"] = "";
            python::exec(("import kavo\n" + script).c_str(), names, names);
            return python::extract<std::string>(python::str(names["result"]));
        } catch (const python::error_already_set&) {
            std::string error = pythonException();
            // The traceback ends with a line break. Without it, the last break left is the one
            // before the final line, so "...\nValueError: x\n" gives "ValueError: x". If there is
            // no break at all, npos + 1 is 0 and the whole text is returned.
            error.pop_back();
            return error.substr(error.rfind('\n') + 1);
        }
    }

    const std::string folder =
        BOOK_TEST_OUTPUT "/" + std::string(testing::UnitTest::GetInstance()->current_test_info()->name()) + "/";
};

TEST_F(Kavo, LogsWhatScriptsSay)
{
    // The text is a format even when no values follow it, so a doubled percent sign gives one and
    // a single one at the end is an error.
    run("kavo.log('%i of %s', 3, 'them')\nkavo.log('100%%')");
    EXPECT_EQ(log.text(), "3 of them\n100%\n");
    EXPECT_THAT(run("kavo.log('100%')"), StartsWith("ValueError"));
    EXPECT_THAT(run("kavo.log()"), StartsWith("IndexError"));
}

TEST_F(Kavo, TellsOfAnErrorThatEndsAPage)
{
    // The list keeps the page for the script. pop() then leaves it to the failing expression, so
    // the page can end while its error is still on the way to run().
    run("import pelio2d\npages = [kavo.RML.create('" + write("", "") + "', pelio2d.Size(10, 10))]");
    host.frames(1);
    EXPECT_EQ(run("pages.pop().nothing"), "AttributeError: 'RML' object has no attribute 'nothing'");
}

TEST_F(Kavo, ReadsTheNewestFile)
{
    // The folder under tmp is named first, so a file there wins over one of the same name in the
    // other folder.
    const auto look = [&] { pelio2d::Files::setSearchPaths({folder + "tmp/assets/all", folder + "assets/all"}); };
    look();
    const std::string read = "result = repr(kavo.getAsset('zupython/words.py'))";
    EXPECT_EQ(run(read), "None");
    // The length is given because a C string would end at the zero byte; the script has to receive
    // all five characters.
    put(folder + "assets/all/zupython/words.py", std::string("li\0ve", 5));
    EXPECT_EQ(run(read), "'li\\x00ve'");
    put(folder + "tmp/assets/all/zupython/words.py", std::string(10'000, 'x'));
    look();
    EXPECT_EQ(run("result = len(kavo.getAsset('zupython/words.py'))"), "10000");
}

TEST_F(Kavo, TakesAnalyticsRecords)
{
    EXPECT_EQ(run("kavo.screenFlow('s')\nkavo.runTimeEvent()\nresult = kavo.endTimeEvent()"), "0");
    // An empty result means that the call raised nothing, since run() would otherwise return the
    // error's last line.
    for (const char* call :
         {"nonendTimeEvent('e', 'a')", "tagEvent1('e')", "tagEvent2('e', 'a')", "tagEvent3('e', 'a', 'v')",
          "tagEventDict('e', {'a': 'v'})", "setDimension('d', 7)", "rmDimension(7)", "revenue('e', 'a', 'v', 3)"})
        EXPECT_EQ(run(std::string("kavo.") + call), "") << call;
}

TEST_F(Kavo, CountsPages)
{
    // After 1, 3, 2, 2 the stored number is 2, not the highest page given.
    run("for page in (1, 3, 2, 2): kavo.setMaxPageCompleted(page)");
    EXPECT_EQ(UserDefaults::getInt("maxPageCompleted"), 2);
    // A page seen again isn't counted again: 7, 7, 8 makes two.
    run("for page in (7, 7, 8): kavo.logPageMaxVisited(page)");
    EXPECT_EQ(UserDefaults::getInt("pages_visited_counter"), 2);
    EXPECT_TRUE(UserDefaults::getBool("page_visited7"));
}

TEST_F(Kavo, SwitchesMusicOffAndOnAtItsVolume)
{
    const std::string volume = "result = '%.1f' % kavo.audio.musicVolume";
    EXPECT_EQ(run("kavo.audio.musicVolume = 1.5\n" + volume), "1.0");
    run("kavo.audio.musicVolume = 0.4");
    // Each of them twice.
    for (const char* on : {"False", "False", "True", "True"})
        run(std::string("kavo.audio.musicPlaying = ") + on);
    EXPECT_EQ(run(volume), "0.4");
    // The default of -1 tells a stored 0 from a missing value.
    EXPECT_EQ(UserDefaults::getFloat("BackgroundMusicVolumeAtMute", -1), 0);

    run("kavo.audio.playMusic('sounds/nothing.ogg')");
    EXPECT_THAT(log.text(), HasSubstr("No file found at sounds/nothing.ogg. Possible missing file."));
}

TEST_F(Kavo, EndsAPagesOwnMusicVolumeWithThePage)
{
    // Keeps the volume it was last told, so the test can see what really reaches the engine.
    struct : zu::SoundEngine::WinEngine {
        void doSetBackgroundMusicVolume(float volume) override { heard = volume; }
        float heard = 1;
    } engine;
    zu::SoundsController::shared()->setAudioEngine(&engine);
    run("kavo.audio.musicVolume = 0.5");
    const auto openLoud = [&] {
        return open("<script>import kavo; kavo.audio.setTemporaryMusicVolume(0.75)</script>", "");
    };
    // Both pages set 0.75 over the lasting 0.5. When the first one ends, the volume must stay,
    // because the second still wants it; only the end of the second brings back 0.5.
    RML *first = openLoud(), *second = openLoud();
    first->removeFromParent();
    host.frames(1);
    EXPECT_EQ(engine.heard, 0.75f) << "the next page has set its own already";
    second->removeFromParent();
    host.frames(1);
    EXPECT_EQ(engine.heard, 0.5f);
    // The engine above lives on the stack, so the shared controller must let go of it before the
    // test returns.
    zu::SoundsController::shared()->setAudioEngine(zu::SoundEngine::SimpleEngine::getInstance());
}

TEST_F(Kavo, KeepsPhotosForTheirOwnerAlone)
{
    const std::string take = "taken = []\nkavo.camera.takePhoto(2, 1, taken.append)";
    EXPECT_THAT(run(take), HasSubstr("Can't call takePhoto without currentNode"));

    // The page stays the current node until the end of the test, which takePhoto needs.
    const CurrentNode current(open("", ""));
    const auto deliver = [](uint32_t width) {
        // One row of pixels with four bytes each, so 8 bytes for a width of 2. The buffer is
        // handed over and not freed here.
        auto* pixels = static_cast<unsigned char*>(std::calloc(width, 4));
        zu::CameraManager::shared()->callSuccess(pixels, width, 1);
    };
    run(take);
    deliver(2);
    // The cancel after the photo reaches the same callback, which therefore hears a path and then
    // None.
    zu::CameraManager::shared()->callCancel();
    EXPECT_EQ(run("result = taken"), "['/.camera-image-tmp.png', None]");
    const std::string photo = folder + "assets/all/.camera-image-tmp.png";
    EXPECT_TRUE(std::filesystem::exists(photo));
    EXPECT_EQ(std::filesystem::status(folder + "assets").permissions(), std::filesystem::perms::owner_all);
    EXPECT_EQ(int(std::filesystem::status(photo).permissions()), 0600);

    // What can't be stored is no photo.
    std::filesystem::remove(photo);
    // A folder with the photo's name makes the saving fail.
    std::filesystem::create_directory(photo);
    run(take);
    deliver(2);
    EXPECT_EQ(run("result = taken"), "[None]");
    EXPECT_THAT(log.text(), HasSubstr("Can't save image to " + photo));

    // The answer is in the list before the script reads it in its next line, so the callback has
    // run by the time the call returns.
    EXPECT_EQ(run("taken = []\nkavo.camera.takePhotoAsync(9, 9, 0, 0, 1, 1, taken.append)\nresult = taken"), "[None]");
    run("def fail(picture): raise ValueError('in the answer')\nkavo.camera.takePhotoAsync(9, 9, 0, 0, 1, 1, fail)");
    EXPECT_THAT(log.text(), HasSubstr("Camera async callback raised an exception:\nTraceback"));
}

TEST_F(Kavo, HandsTheMuteSwitchToAScript)
{
    // The manager is registered before the module `musicmanager` exists, so the module has to be
    // looked up when the switch is used and not at registration.
    run("kavo.registerMuteManager()\nimport sys, types\nmuted = []\nmodule = types.ModuleType('musicmanager')\n"
        "class Manager(object):\n    def mute(self): muted.append(1)\n    def unmute(self): raise ValueError('no "
        "music')\n"
        "module.musicManager = Manager()\nsys.modules['musicmanager'] = module");
    zu::Shared::getMuteManager()->mute();
    EXPECT_EQ(run("result = muted"), "[1]");
    // The caller is C++ and has no use for a Python error, so it ends in the log.
    zu::Shared::getMuteManager()->unmute();
    EXPECT_THAT(log.text(), HasSubstr("ValueError: no music"));
}

TEST_F(Kavo, TellsWhenTheStartFailsAndStartsAgain)
{
    const std::string script = folder + "zupython/init.py";
    pelio2d::Files::setSearchPaths({folder});
    // Ended first, so that creating the scene starts the scripts anew and runs init.py from this
    // test's folder.
    FolioGlue::end();
    put(script, "raise ValueError('no start today')");
    const pelio2d::Ref<SplashScene> failed = SplashScene::create();
    // An ASSERT, because the next line reads the first child.
    ASSERT_EQ(failed->getChildren().size(), 1u);
    EXPECT_THAT(dynamic_cast<pelio2d::TextLabel&>(*failed->getChildren()[0]).getString(), HasSubstr("no start today"));
    EXPECT_THAT(log.text(), HasSubstr("Python error:\nTraceback"));

    put(script, "started = 'again'");
    EXPECT_TRUE(SplashScene::create()->getChildren().empty());
    // The name is found in `__main__`, so init.py ran there, in the interpreter that run() uses
    // now.
    EXPECT_EQ(run("result = started"), "again");
    RML* page = show("#box { width: 50px; height: 50px; background: #00f; }", "<div id='box'/>");
    host.frames(1);
    EXPECT_EQ(colourAt(page, 20, 20), "0000ff");
}

} // namespace
