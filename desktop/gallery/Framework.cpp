/*
 * Offers scenes for the framework's screens: introduction, level maps, captions, diploma and
 * recording. The `entries` table at the end ties a name to a maker, which runs when its entry is
 * opened. Makers whose screen depends on progress or stored flags write those first, so that
 * leftovers of earlier runs don't matter. The five maps share the handlers `chooseLevel` and
 * `leaveMap`, and differ in the loader and in the form of the level data: records from `lanterns`,
 * or a property list.
 */
#include "core/DataStorage.h"
#include "core/Shared.h"
#include "desktop/gallery/Gallery.h"
#include "device/recording/RecordableNode.h"
#include "platform/engine/actions/Actions.h"
#include "platform/engine/base/Director.h"
#include "platform/package/Files.h"
#include "platform/package/Log.h"
#include "platform/package/PropertyList.h"
#include "platform/package/UserDefaults.h"
#include "screens/framework/DiplomaScene.h"
#include "screens/framework/IntroDialog.h"
#include "screens/framework/LevelLoaders.h"
#include "screens/framework/SelectLevelScene.h"
#include "screens/framework/Subtitle.h"
#include "sound/SoundsController.h"

#include <fstream>

using namespace pelio2d;
using namespace zu;

namespace {

constexpr auto levelList = "zulists/LanternMap.plist", arrow = "map/arrow.png";

// The callback keeps just the pointer, so `line` has to outlive it, as the string literals passed
// below do.
SenderCallback say(const char* line)
{
    return [line](Object*) { logLine("%s", line); };
}

void chooseLevel(const std::string&, int level)
{
    logLine("Level %d was chosen", level);
}

void leaveMap()
{
    logLine("The map was left");
    pelio2d::Director::shared().replaceScene(gallery::sceneWith());
}

/// The lanterns of the level list as records.
std::vector<ButtonInfo> lanterns(const std::string& picture)
{
    const Value listed = Files::properties(levelList)["buttons"];
    std::vector<ButtonInfo> buttons;
    for (const std::string& key : listed.keys()) {
        // The level is the number of buttons so far, so levels count from 0 in the order of the
        // keys. The lambda keeps its own copy of the number, as `buttons` goes on growing.
        const auto choose = [level = int(buttons.size())](Object*) {
            // A press is dropped while `select_sliding` is set.
            if (!bool(TempData["select_sliding"]))
                chooseLevel("", level);
        };
        buttons.push_back({picture, SyncLoader::strToPoint(listed[key]["pos"].asText().c_str()), choose});
    }
    return buttons;
}

std::vector<BackgroundInfo> grounds()
{
    return {{"map/ground1.png"}, {"map/ground2.png"}, {"map/ground3.png"}, {"map/ground4.png"}};
}

gallery::Entry::Maker afterFiveLevels(gallery::Entry::Maker make)
{
    // The reset sits inside the returned maker because the table below is built during static
    // initialisation. Done outside, it would change the progress at each start of the program,
    // whichever entry is opened.
    return [make] {
        Shared::resetNumberOfFinishLevelTo(5);
        return make();
    };
}

Scene* makeListedMap()
{
    return SelectLevelScene::scene(levelList, chooseLevel, leaveMap);
}

Scene* makeRecordMap()
{
    return SelectLevelScene::scene(lanterns("map/lantern"), grounds(), {}, {}, leaveMap, arrow, {}, ".png", 1);
}

/// The level list counts from 1, the second map from 0. Returns the path of a renumbered copy.
std::string levelListFromZero()
{
    Value list = Files::properties(levelList), buttons;
    for (const std::string& key : list["buttons"].keys()) {
        Value button = list["buttons"][key];
        // Level 1 becomes 0, level 2 becomes 1; the button's other values stay.
        button.set("level", button["level"].asInt() - 1);
        buttons.set(key, button);
    }
    list.set("buttons", buttons);
    const std::string path = Files::writableFolder() + "LanternMapFromZero.plist";
    // The temporary stream closes at the end of this statement, so the file is complete before its
    // path is returned. A copy from an earlier run is overwritten.
    std::ofstream(path) << writePropertyList(list);
    return path;
}

Scene* makeSyncMap()
{
    return SelectLevelScene2::scene(SyncLoader::create(levelListFromZero(), chooseLevel, ".png"), leaveMap, arrow);
}

Scene* makeAsyncMap()
{
    return SelectLevelScene2::scene(AsyncLoader::create(lanterns("map/lantern"), grounds(), {}, {}, {}, ".png"),
                                    leaveMap, arrow);
}

Scene* makeMeshMap()
{
    auto* loader = PelioLoader::create({"map/bank.json", "map/bridge.json"}, lanterns("map/lantern.png"), {0, 5464});
    return SelectLevelScene2::scene(loader, leaveMap, arrow);
}

Scene* makeIntro()
{
    // Clears what an earlier run stored, so that the introduction counts as not yet shown.
    PersistentData["gameIntroShowed"] = false;
    Scene* scene = gallery::sceneWith();
    IntroDialog::show(scene, say("The introduction is shown"), say("The introduction was closed"));
    return scene;
}

Scene* makeUpdateNotice()
{
    PersistentData["gameIntroShowed"] = true;
    // 27 is below 28, so the current build counts as one that hasn't been announced.
    UserDefaults::setInt("lastNotificatedBuildNumber", 27);
    UserDefaults::setInt("currentBuildNumber", 28);
    Scene* scene = gallery::sceneWith();
    IntroDialog::show(scene, {}, {});
    return scene;
}

/// Each line is spoken when its caption begins.
Scene* makeCaptions()
{
    const std::string language = Shared::getLang().substr(0, 2);
    const int secondsALine = language == "en" ? 4 : 6;
    Scene* scene = gallery::sceneWith();
    scene->addChild(subtitle::create("captions/" + language + ".srt", scene));
    for (int line = 0; line < 3; line++) {
        const std::string voice = "sounds/voice/" + language + "/p1-" + std::to_string(line + 1) + ".mp3";
        const auto speak = [voice] { SoundsController::shared()->playEffect(voice.c_str(), false); };
        // English lines start after 0.1, 4.2 and 8.3 seconds, the others after 0.1, 6.2 and 12.3:
        // each line adds its length and a gap of 0.1. These times have to agree with the caption
        // file.
        scene->runAction(Sequence::create({Delay::create(0.1f + line * (secondsALine + 0.1f)), Call::create(speak)}));
    }
    return scene;
}

Scene* makeDiploma()
{
    return DiplomaScene::scene(say("The diploma was left"));
}

Scene* makeRecording()
{
    const Rect visible = pelio2d::Director::shared().visibleArea();
    Scene* scene = Scene::create();
    RecordableNode* film = place(*scene, RecordableNode::create(visible.size), visible.origin);
    place(*film, Sprite::create("SD/scenery/river.png"), middleOf(*film));
    // The lantern moves for 2.5 seconds, as long as the sequence below takes: 1 recording, 0.5
    // paused, 1 recording. So it is still moving when the film resumes and until it stops.
    place(*film, Sprite::create("things/lantern.png"), {200, 200})->runAction(MoveBy::create(2.5f, {650, 200}));
    const auto report = [](bool written) { logLine("The film %s", written ? "is in lantern.mp4" : "was not written"); };
    film->runAction(Sequence::create({Call::create([film] { film->startRecording("lantern"); }), Delay::create(1),
                                      Call::create([film] { film->pauseRecording(); }), Delay::create(0.5f),
                                      Call::create([film] { film->resumeRecording(); }), Delay::create(1),
                                      Call::create([film, report] { film->stopRecording(report); })}));
    return scene;
}

const gallery::Entry entries[] = {
    {"intro", "The three slides of the first run", makeIntro},
    {"update-notice", "What the introduction shows on a later run, when there is a new build", makeUpdateNotice},
    {"map", "The lantern map from a property list", afterFiveLevels(makeListedMap)},
    {"map-records", "The lantern map from records, loaded in the background", afterFiveLevels(makeRecordMap)},
    {"map-sync", "The second lantern map with the property-list loader", afterFiveLevels(makeSyncMap)},
    {"map-async", "The second lantern map with the background loader", afterFiveLevels(makeAsyncMap)},
    {"map-meshes", "The second lantern map from scene files and meshes", afterFiveLevels(makeMeshMap)},
    {"captions", "Captions over a spoken page", makeCaptions},
    {"diploma", "The closing diploma and its photo", makeDiploma},
    {"recording", "Two seconds of a moving scene, with a pause, filmed into the writable folder", makeRecording}};

} // namespace
