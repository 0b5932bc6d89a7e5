/*
 * Builds the script module `kavo` by binding native functions, node classes and two service
 * objects to Python names. The initialiser at the end runs one bind function per subject, and each
 * of them adds to the module that is current at that moment. Most entries lead straight to native
 * functions; the small functions in between adapt arguments or keep stored progress consistent.
 * Progress lives in the user defaults, and a page visit reports it to analytics from there.
 */
#include "screens/book/scripts/KavoModule.h"
#include "services/updater/UpdaterWrapper.h"

#include "core/Debugger.h"
#include "core/SettingsKeys.h"
#include "core/Shared.h"
#include "device/CameraCapture.h"
#include "device/CameraManager.h"
#include "device/KLocalytics.h"
#include "device/NativeManager.h"
#include "pages/Assets.h"
#include "pages/RML.h"
#include "platform/engine/base/Dictionary.h"
#include "platform/package/Files.h"
#include "platform/package/Log.h"
#include "platform/package/UserDefaults.h"
#include "screens/book/IMenuScene.h"
#include "screens/book/MainScene.h"
#include "screens/book/scripts/Audio.h"
#include "screens/book/scripts/Camera.h"
#include "screens/book/scripts/MuteManager.h"
#include "scripting/document/ElementDocumentWrapper.h"
#include "scripting/nodes/NodeObject.h"

#include <boost/python/def.hpp>
#include <boost/python/dict.hpp>
#include <boost/python/extract.hpp>
#include <boost/python/list.hpp>
#include <boost/python/module.hpp>
#include <boost/python/raw_function.hpp>
#include <boost/python/return_value_policy.hpp>
#include <boost/python/scope.hpp>
#include <boost/python/str.hpp>
#include <boost/python/tuple.hpp>

#include <string>

namespace python = boost::python;
using pelio2d::UserDefaults;
using zu::KLocalytics;
using zu::Shared;

namespace {

using Lent = python::return_value_policy<pypelio::return_without_ownership>;
using Owned = python::return_value_policy<pypelio::return_by_intrusive_ptr>;

// Lent results stay the property of the engine, like the current node and its scene. Owned ones
// carry a share in the reference count, so that a script can keep what it has created.
void bindNodes()
{
    pypelio::nodeClass<RML, pelio2d::Node>("RML")
        .def("create", &RML::create, Owned())
        .staticmethod("create")
        .def("getCurrentNode", &RML::getCurrentNode, Lent())
        .staticmethod("getCurrentNode")
        .def("replaceScene", &RML::callReplaceSceneCallback)
        .def("setTouchesEnabled", &RML::setTouchesEnabled)
        .def("getScene", &RML::getScene, Lent());

    // The `create` at the end of this list is that of Layer, so it builds a plain layer and not a
    // MainScene. `staticmethod` has to follow the `def` of the same name, because it converts an
    // entry that exists already.
    pypelio::nodeClass<MainScene, pelio2d::Layer>("MainScene")
        .def("showNextArrow", &MainScene::showNextArrow)
        .def("showPrevArrow", &MainScene::showPrevArrow)
        .def("hideNextArrow", &MainScene::hideNextArrow)
        .def("hidePrevArrow", &MainScene::hidePrevArrow)
        .def("hideArrowNext", &MainScene::hideArrowNext)
        .def("hideArrowPrev", &MainScene::hideArrowPrev)
        .def("showContentView", &MainScene::showContentView)
        .def("hideContentView", &MainScene::hideContentView)
        .def("deleteContentView", &MainScene::deleteContentView)
        .def("hidePhotoAndSave", &MainScene::hidePhotoAndSave)
        .def("showPhotoAndSave", &MainScene::showPhotoAndSave)
        .def("hideContentButton", &MainScene::hideContentButton)
        .def("showContentButton", &MainScene::showContentButton)
        .def("sendAchievements", &MainScene::sendAchievements)
        .def("sendAnimsPos", &MainScene::sendAnimsPos)
        .def("removeAnimPos", &MainScene::removeAnimPos)
        .def("saveScreenshot", &MainScene::saveScreenshot)
        .def("updaterInvocation", &MainScene::updaterInvocation)
        .def("updaterInvocationFromSLS", &MainScene::updaterInvocationFromSLS)
        .def("updaterInvocationFromPage", &MainScene::updaterInvocationFromPage)
        .def("setPlayingMode", &MainScene::setPlayingMode)
        .def("sendReplayBtnPos", &MainScene::sendReplayBtnPos)
        .def("create", &pelio2d::Layer::create, Owned())
        .staticmethod("create");

    // The module `game` names this class as the base of its MenuScene, so it has to be registered
    // before that module starts.
    pypelio::nodeClass<IMenuScene, pelio2d::Layer>("IMenuScene")
        .def("showExitDialog", &IMenuScene::showExitDialog)
        .def("onOpenBook", &IMenuScene::onOpenBook)
        .def("onPlayButton", &IMenuScene::onPlayButton)
        .def("hideArrowNext", &IMenuScene::hideArrowNext)
        .def("hideArrowPrev", &IMenuScene::hideArrowPrev)
        .def("hideButtonsNow", &IMenuScene::hideButtonsNow)
        .def("showButtons", &IMenuScene::showButtons)
        .def("hideTitle", &IMenuScene::hideTitle)
        .def("hideButtons", &IMenuScene::hideButtons);
}

/// log("%i lanterns", 3)
python::object log(const python::tuple& arguments, const python::dict&)
{
    // This is Python's own % operator, applied to the first argument with the rest as a tuple: "%i
    // lanterns" and 3 give "3 lanterns". It runs even when there is nothing to insert, so a
    // literal percent sign must be doubled in the script. A format that does not fit its arguments
    // raises in the script that called.
    const python::object line = arguments[0] % arguments.slice(1, python::_);
    // The finished text goes in through "%s", or a percent sign left in it would be read as a
    // format again.
    pelio2d::logLine("%s", std::string(python::extract<std::string>(line)).c_str());
    return {};
}

/// The lines of a page's own scripts, as error reports name them.
python::object getCode(const std::string& name)
{
    const auto code = Folio::Core::Python::ElementDocumentWrapper::GetSource(name.c_str());
    // A script without known source gives None instead of an empty string.
    return code.Empty() ? python::object() : python::str(code.CString());
}

// The plus before a lambda turns it into a plain function pointer, from which Boost.Python can
// read the signature.
void bindFacts()
{
    using python::def;
    def("log", python::raw_function(log));
    def("getWritablePath", pelio2d::Files::writableFolder);
    def("getAsset", getAsset);
    def("getCode", getCode);
    def("setLang", Shared::setLangString);
    // The policy copies the result into a Python object, so that no script holds on to the native
    // value.
    def("getLang", Shared::getLang, python::return_value_policy<python::return_by_value>());
    def("langReady", zu::UpdaterWrapper::ready);
    def("rtlActive", Shared::isRtlActive);
    def(
        "isPhone", +[] { return zu::NativeManager::shared()->isPhone(); });
    def(
        "isAddContentDownloaded", +[] { return UserDefaults::getBool(zu::keys::addContentDownloaded); });
    // Counts as the first run until false is stored under this key.
    def(
        "isFirstRun", +[] { return UserDefaults::getBool("isFirstRun", true); });
    def("registerMuteManager", pykavo::MuteManager::install);
}

constexpr auto maxPageCompleted = "maxPageCompleted";

/// The furthest page grows by one at a time.
void setMaxPageCompleted(int page)
{
    // With 4 stored, 5 is taken, while 4 and 7 change nothing. Skipping ahead or replaying an old
    // page therefore can't move the mark.
    if (page != UserDefaults::getInt(maxPageCompleted) + 1)
        return;
    UserDefaults::setInt(maxPageCompleted, page);
    UserDefaults::flush();
}

// Counts different pages, but reports each visit. The first visit to page 3 stores "page_visited3"
// and raises the counter by one; a second visit leaves both alone and still sends "Level 3
// started".
void logPageMaxVisited(int page)
{
    const std::string number = std::to_string(page), visited = "page_visited" + number;
    constexpr auto counter = "pages_visited_counter";
    if (!UserDefaults::getBool(visited)) {
        UserDefaults::setBool(visited, true);
        UserDefaults::setInt(counter, UserDefaults::getInt(counter) + 1);
        // The mark and the counter are written before one flush, as the counter has to match the
        // number of marks.
        UserDefaults::flush();
    }
    KLocalytics::tagEvent("Level " + number + " started",
                          {{"max page completed", std::to_string(UserDefaults::getInt(maxPageCompleted))},
                           {"pages visited", std::to_string(UserDefaults::getInt(counter))}});
}

// Names and values must both be strings. Anything else raises a TypeError during the conversion,
// before the event is sent.
void tagEventDict(const std::string& event, const python::dict& attributes)
{
    std::map<std::string, std::string> texts;
    const python::list names = attributes.keys();
    for (int i = 0; i < python::len(names); ++i)
        texts[python::extract<std::string>(names[i])] = python::extract<std::string>(attributes[names[i]]);
    KLocalytics::tagEvent(event, texts);
}

void bindProgress()
{
    using python::def;
    using Text = const std::string&;
    def("setMaxPageCompleted", setMaxPageCompleted);
    def("logPageMaxVisited", logPageMaxVisited);
    def("sendPageAchievements", Shared::sendAchievements);
    // The settings offer to reset this count while it is above 0, or when a script has said that there is more to
    // reset.
    def(
        "getFinishedLevels", +[] { return Shared::getNumberOfFinishedLevel(); });
    def(
        "setFinishedLevels", +[](int count) { Shared::resetNumberOfFinishLevelTo(count); });
    def("getLastReset", Shared::getLastReset);
    def("offerReset", Shared::offerReset);

    def("screenFlow", KLocalytics::screenFlow);
    def("runTimeEvent", KLocalytics::runTimeEvent);
    def("endTimeEvent", KLocalytics::endTimeEvent);
    def("nonendTimeEvent", KLocalytics::NonendTimeEvent);
    // The cast picks one overload of tagEvent by its number of strings. Scripts see three names,
    // so the number in the name has to match the arguments.
    def("tagEvent1", static_cast<void (*)(Text)>(KLocalytics::tagEvent));
    def("tagEvent2", static_cast<void (*)(Text, Text)>(KLocalytics::tagEvent));
    def("tagEvent3", static_cast<void (*)(Text, Text, Text)>(KLocalytics::tagEvent));
    def("tagEventDict", tagEventDict);
    def("setDimension", KLocalytics::setDimension);
    def("rmDimension", KLocalytics::rmDimension);
    def("revenue", KLocalytics::revenue);
    // An analytics service that is no longer used. Pages still call it.
    def(
        "flurry", +[](Text, const python::dict&, const python::object&) {});
    def(
        "flurryEnd", +[](Text, const python::dict&) {});
}

void bindConstants()
{
    // A scope made without arguments stands for the module being initialised, so this works only
    // while the module's init function runs.
    python::scope module;
    constexpr auto android = "android";
    module.attr("PLATFORM_IOS") = "ios";
    module.attr("PLATFORM_ANDROID") = android;
    module.attr("PLATFORM_WP8") = "wp8";
    module.attr("PLATFORM_UNKNOWN") = "unknown";
    module.attr("platform") = android;

    // The codes follow the order of the list: TRANSITION_FADE is 0, TRANSITION_RIGHT 1 and
    // TRANSITION_NEXT_PAGE 6. A new name in the middle would shift those after it.
    int code = 0;
    for (const char* transition : {"FADE", "RIGHT", "LEFT", "UP", "DOWN", "PREV_PAGE", "NEXT_PAGE"})
        module.attr((std::string("TRANSITION_") + transition).c_str()) = code++;

    using zu::Debugger;
    // Gives debugFlag1 to debugFlag9. Scripts get the values as they are when the module starts,
    // not a view of the flags.
    int number = 1;
    for (const bool flag : {Debugger::flag1, Debugger::flag2, Debugger::flag3, Debugger::flag4, Debugger::flag5,
                            Debugger::flag6, Debugger::flag7, Debugger::flag8, Debugger::flag9})
        module.attr(("debugFlag" + std::to_string(number++)).c_str()) = flag;
}

// Python hands a property getter the object it is read from, while the camera functions bound this
// way take no arguments. This drops the object and passes the answer on; each function used as
// `question` makes a getter of its own.
template <auto question>
auto ask(const pykavo::Camera&)
{
    return question();
}

void bindCamera()
{
    using pykavo::Camera;
    python::class_<Camera>("Camera")
        .def("takePhoto", &Camera::takePhoto)
        .def("takePhotoAsync", &Camera::takePhotoAsync)
        .def(
            "switch", +[](const Camera&) { CameraCapture::switchCamera(); })
        .add_property(
            "present", +[](const Camera&) { return zu::CameraManager::shared()->hasCamera(); })
        .add_property("width", ask<CameraCapture::getWidth>)
        .add_property("height", ask<CameraCapture::getHeight>)
        .add_property("focus", ask<CameraCapture::getFocus>)
        .add_property("ready", ask<CameraCapture::getReady>)
        .add_property("front", ask<CameraCapture::isFrontCamera>)
        .add_property("back", ask<CameraCapture::isBackCamera>)
        .add_property("right", ask<CameraCapture::isOnRight>)
        .add_property("previewUpsideDown", ask<CameraCapture::previewUpsideDown>)
        .add_property(
            "filename", +[](const Camera&) { return std::string(Camera::filename); });
    // The object can only be converted to Python once its class is registered, so this comes after
    // the class_ above. Scripts then share this one instance as `kavo.camera`.
    python::scope().attr("camera") = Camera();
}

void bindAudio()
{
    using pykavo::Audio;
    const auto volume = python::arg("volume") = 1.f;
    const auto loop = python::arg("loop") = false;
    // Boost.Python tries overloads of one name from the last registered to the first.
    // `playEffect(path)` lacks the callback that the second one demands and so falls through to
    // the first; `playEffect(path, callback)` takes the second with volume 1. For music, leaving
    // out `loop` means that it plays once.
    python::class_<Audio>("Audio")
        .def("playEffect", &Audio::playEffect)
        .def("playEffect", &Audio::playEffectThen, (python::arg("path"), python::arg("callback"), volume))
        .def("pauseEffect", &Audio::pauseEffect)
        .def("resumeEffect", &Audio::resumeEffect)
        .def("stopEffect", &Audio::stopEffect)
        .def("setEffectVolume", &Audio::setEffectVolume)
        .def("playMusic", &Audio::playMusic, (python::arg("path"), loop))
        .def("setTemporaryMusicVolume", &Audio::setTemporaryMusicVolume)
        .def("stopMusic", &Audio::stopMusic)
        .def("syncFlush", &Audio::syncFlush)
        .add_property("musicPlaying", &Audio::isMusicPlaying, &Audio::setMusicPlaying)
        .add_property("musicVolume", &Audio::getMusicVolume, &Audio::setMusicVolume)
        .add_property("effectsVolume", &Audio::getEffectsVolume, &Audio::setEffectsVolume);
    python::scope().attr("audio") = Audio();
}

} // namespace

// An exception from a bind function ends the sequence, and the macro's wrapper turns it into the
// pending Python error that the caller checks for.
BOOST_PYTHON_MODULE(kavo)
{
    bindNodes();
    bindFacts();
    bindProgress();
    bindConstants();
    bindCamera();
    bindAudio();
}
