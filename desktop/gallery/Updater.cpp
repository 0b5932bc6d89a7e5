/*
 * Shows the updater's dialogs from a menu, and the scene that runs an update before the first one.
 * Each message row passes its type and text key to `show`, which looks up the text and builds the
 * dialog at the press.
 */
#include "desktop/gallery/Gallery.h"

#include "platform/package/Log.h"
#include "services/updater/ReleaseNotesDialog.h"
#include "services/updater/UpdaterDialog.h"
#include "services/updater/UpdaterScene.h"

namespace {

using namespace pelio2d;
using namespace zu;

void show(MessageType type, const char* text)
{
    StandardDialog* dialog = UpdaterDialog::create(
        type, [](bool) { logLine("The download is wanted"); }, tr[text]);
    // The progress rises by half the time passed, so it is full after 2 seconds and then stays at
    // 1. `share` lives inside the lambda, hence `mutable`, and each dialog starts from 0.
    dialog->schedule("progress", 0, [shown = dynamic_cast<UpdaterDialog*>(dialog), share = 0.f](float seconds) mutable {
        shown->setProgress(share = std::min(1.f, share + seconds / 2));
    });
    dialog->open();
}

Scene* messages()
{
    const std::tuple<std::string, MessageType, const char*> choices[] = {
        {"Question", updaterMessage::question, "UPDATER_ASK_DOWNLOAD"},
        {"Progress", updaterMessage::progress, "UPDATER_DOWNLOADING"},
        {"Completed", updaterMessage::completed, "UPDATER_DOWNLOADED"},
        {"Server error", updaterMessage::serverError, "UPDATER_ERROR_SERVER"},
        {"In preparation", updaterMessage::inPreparation, "UPDATER_INPREPARATION"},
        {"No internet", updaterMessage::noInternet, "UPDATER_ERROR_CONNECTION"},
        {"Waiting", updaterMessage::textOnly, "INAPP_PLEASEWAIT"},
    };
    Scene* scene = gallery::sceneWith();
    Menu* menu = Menu::create();
    scene->addChild(menu);
    // `y` drops by 70 before each row is placed, so the eight rows run from 245 to -245, even
    // about the middle.
    float y = 315;
    const auto add = [&](const std::string& name, SenderCallback action) {
        place(*menu, MenuItemText::create(name, action, 40, colours::white, fonts::display), {0, y -= 70});
    };
    // The callback takes its own type and text, as the table is gone when a row is pressed.
    for (const auto& [name, type, text] : choices)
        add(name, [type = type, text = text](Object*) { show(type, text); });
    add("Release notes", [](Object*) { ReleaseNotesDialog::create()->open(); });
    return scene;
}

Scene* updateFirst()
{
    return UpdaterScene::scene("book.lanterns", [] {
        logLine("The updater scene moves on");
        return gallery::sceneWith();
    });
}

const gallery::Entry messagesEntry("updater", "The updater's messages and the release notes", messages);
const gallery::Entry sceneEntry("updater-scene", "An update before the first scene", updateFirst);

} // namespace
