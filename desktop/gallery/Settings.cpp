/*
 * Shows the standard buttons, the settings and the language picker for a remote control. Both
 * button scenes get their bar from `addBar`. `makeButtons` fills it through `addNamed`, whose
 * buttons just log their name and enable the bar again, while `makeSettings` puts real actions
 * behind the settings and play buttons.
 */
#include "screens/settings/Settings.h"

#include "desktop/gallery/Gallery.h"
#include "platform/engine/actions/Actions.h"
#include "platform/package/Log.h"
#include "screens/buttonbar/StandardButtons.h"
#include "screens/settings/LanguagePickerTv.h"
#include "services/playtime/GameplayTimer.h"
#include "ui/widgets/Mirroring.h"

using namespace pelio2d;
using namespace zu;

namespace {

StandardButtons* addBar(Scene& scene)
{
    StandardButtons* bar = place(scene, StandardButtons::create(), {});
    bar->setEnableMoving(true, true);
    bar->setSoundEnabled(true);
    return bar;
}

/// The button says its name in the log, and leaves the bar enabled.
void addNamed(StandardButtons* bar, int id, const std::string& name)
{
    // Keeps a copy of the name, because the map that `makeButtons` takes it from is gone by the
    // time of a press.
    const auto onPress = [bar, name](Object*) {
        logLine("The button %s was pressed", name.c_str());
        bar->enableMenu();
    };
    bar->addButton(id, onPress)->setName(name);
}

Scene* makeButtons()
{
    Scene* scene = gallery::sceneWith();
    StandardButtons* bar = addBar(*scene);
    // The map sorts by button id, so the buttons are added in that order and not in the order
    // written here.
    for (const auto& [id, name] : std::map<int, std::string>{{STANDARD_BUTTON_HOME, "home"},
                                                             {STANDARD_BUTTON_PLAY, "play"},
                                                             {STANDARD_BUTTON_MUTE_BOTTOM, "mute"},
                                                             {STANDARD_BUTTON_HELP, "help"},
                                                             {STANDARD_BUTTON_PHOTO, "photo"},
                                                             {STANDARD_BUTTON_PLAY_NEXT, "next"},
                                                             {STANDARD_BUTTON_RESTART, "restart"},
                                                             {STANDARD_BUTTON_FINAL_REWARD, "reward"}})
        addNamed(bar, id, name);
    return scene;
}

/// With some progress to reset. The play button uses up today's play time.
Scene* makeSettings()
{
    Shared::resetNumberOfFinishLevelTo(3);
    Scene* scene = gallery::sceneWith();
    StandardButtons* bar = addBar(*scene);
    bar->addButton(STANDARD_BUTTON_SETTINGS, [](Object*) { Settings::create()->open(); })->setName("settings");
    bar->addButton(STANDARD_BUTTON_FOR_PARENTS, {});
    bar->addButton(STANDARD_BUTTON_MORE_GAMES, {});
    // The timer is set to 0 first, so that the check right after it finds the time used up without
    // any waiting.
    const auto useUpTime = [bar](Object*) {
        bar->enableMenu();
        GameplayTimer::getInstance()->setTimer(true, 0);
        GameplayTimer::getInstance()->checkTimeout("level", {}, {});
    };
    bar->addButton(STANDARD_BUTTON_PLAY, useUpTime)->setName("play");
    return scene;
}

// The picker is opened by an action, which runs once this scene is on. Calling `open()` directly
// would come too early: the scene can't be the running one before the maker has returned it.
Scene* makeTvLanguages()
{
    Scene* scene = gallery::sceneWith();
    // Dialogs open on the running scene.
    scene->runAction(Call::create([] { LanguageDialogTv::create()->open(); }));
    return scene;
}

const gallery::Entry buttons("buttons", "The standard buttons of a play scene", makeButtons);
const gallery::Entry settings("settings", "The settings behind the gate; play uses up today's time", makeSettings);
const gallery::Entry tvLanguages("tv-languages", "The language picker for a remote control: arrows and Enter",
                                 makeTvLanguages);

} // namespace
