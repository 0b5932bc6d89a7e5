/*
 * Starts the desktop program from its command line. An empty gallery name prints the list of
 * entries and ends, and an unknown one prints it as an error. Otherwise a named entry becomes the
 * first scene, the writable folder is locked, and the exit code is what the player's run returns.
 */
#include "app/StartOrder.h"
#include "desktop/FolderLock.h"
#include "desktop/Folders.h"
#include "desktop/Locale.h"
#include "desktop/Player.h"
#include "desktop/SharePoster.h"
#include "desktop/WindowHost.h"
#include "desktop/gallery/Gallery.h"
#include "platform/package/Log.h"

#include <cstdio>

namespace {

void listGallery(std::FILE* stream)
{
    for (const auto& [name, entry] : gallery::Entry::all())
        std::fprintf(stream, "%-20s %s\n", name.c_str(), entry->description.c_str());
}

} // namespace

int main(int count, char** arguments)
{
    desktop::Folders::ensureHome();
    const auto options = desktop::Options::read(count, arguments);
    if (!options)
        return desktop::Player::wrongUsage;
    if (options->gallery && options->gallery->empty()) {
        listGallery(stdout);
        return 0;
    }
    if (options->gallery) {
        const auto entry = gallery::Entry::all().find(*options->gallery);
        if (entry == gallery::Entry::all().end()) {
            std::fprintf(stderr, "The gallery has no entry %s. It has:\n", options->gallery->c_str());
            listGallery(stderr);
            return desktop::Player::wrongUsage;
        }
        zu::setFirstScene(entry->second->make);
    }
    desktop::Locale::ensureUtf8();
    // This local outlives the Player made below, so the lock object exists until `run` has
    // returned. A temporary would be gone before the player starts.
    const desktop::FolderLock folder(options->host.writableFolder);
    if (const std::string& refusal = folder.refusal(); !refusal.empty()) {
        pelio2d::logError("%s", refusal.c_str());
        if (!options->headless)
            desktop::WindowHost::showMessage(refusal);
        return desktop::Player::failure;
    }
    desktop::installSharePoster();
    return desktop::Player(*options).run();
}
