/*
 * Offers two gallery scenes: a menu whose items open dialogs, and a grid that shows one picture
 * under ten blend modes, each with its name below. Both are built by a loop over a table, so the
 * order of the rows is the order on the screen.
 */
#include "desktop/gallery/Gallery.h"

#include "core/Utilities.h"
#include "platform/engine/base/Director.h"
#include "platform/package/Log.h"
#include "ui/dialogs/AlertDialog2.h"
#include "ui/dialogs/NoSoundWarningDialog.h"
#include "ui/effects/SpriteWithBlend.h"

namespace {

using namespace pelio2d;
using namespace zu;

// The question is the same with and without the gate, and the answer only goes to the log.
void ask(bool withGate)
{
    const auto answer = [](bool yes) { logLine("The answer is %s", yes ? "yes" : "no"); };
    AlertDialog2::create(nullptr, answer, tr["LABEL_DIALOG_RESET"], tr["LABEL_ATTENTION"])
        ->showNegativeButton(colours::grey)
        ->showPositiveButton(colours::teal)
        ->show(withGate);
}

Scene* dialogs()
{
    const std::pair<std::string, SenderCallback> choices[] = {
        {"A question", [](Object*) { ask(false); }},
        {"Behind the gate", [](Object*) { ask(true); }},
        {"No sound", [](Object*) { NoSoundWarningDialog::create()->open(); }},
    };
    Scene* scene = gallery::sceneWith();
    Menu* menu = Menu::create();
    scene->addChild(menu);
    // The step is taken off before use, so the items stand at 150, 60 and -30.
    float y = 240;
    for (const auto& [text, action] : choices)
        place(*menu, MenuItemText::create(text, action, 44, colours::white, fonts::display), {0, y -= 90});
    return scene;
}

Scene* blends()
{
    constexpr FloatColour blue{0.3f, 0.5f, 1, 1};
    const Gradient dusk{blue, {1, 0.9f, 0.3f, 1}, Gradient::linear, 45}, halo{{1, 1, 1, 1}, blue, Gradient::radial};
    const std::pair<std::string, BlendMode> looks[] = {
        {"screen", BlendScreen(blue)},
        {"multiply", BlendMultiply(blue)},
        {"overlay", BlendOverlay(blue)},
        {"colour", BlendColor(blue)},
        {"half colour", BlendColorWithIntensity(blue, 0.5f)},
        {"negative", BlendNegativ()},
        {"grey", BlendDesaturate(1)},
        {"grey overlay", BlendDesaturateOverlay(1, blue)},
        {"linear gradient", BlendColor(dusk)},
        {"radial gradient", BlendMultiply(halo)},
    };
    Scene* scene = Scene::create();
    int index = 0;
    for (const auto& [name, mode] : looks) {
        // Five to a row: index 7 is column 2 of the second row, at (683, 260).
        const Vec2 at(index % 5 * 210 + 263, 540 - index / 5 * 280);
        // Without a picture the label still appears and the index still advances, so the other
        // looks keep their places.
        if (auto* sprite = place(*scene, SpriteWithBlend::create("SD/scenery/shelf.png"), at)) {
            sprite->setScale(0.145f, 0.24f);
            sprite->setBlendMode(mode);
        }
        place(*scene, makeLabel(name, fonts::body, 24, colours::white), at - Vec2(0, 120));
        ++index;
    }
    return scene;
}

// The builders are local to this namespace, so these entries are the way to reach them.
const gallery::Entry dialogsEntry("dialogs", "A question, the parental gate and the sound warning", dialogs);
const gallery::Entry blendsEntry("blends", "One picture under every blend mode", blends);

} // namespace
