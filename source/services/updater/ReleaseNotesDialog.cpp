/*
 * Announces a newer build to the parents and leads them to the store. checkUpdate compares build
 * numbers, notes the announced one and opens the dialog that create picks for the device. The
 * framed dialog must run its frame's init before initContent, which needs the body and the menu
 * and lays out picture, texts and button from one table of measures. The button goes through the
 * parental gate to the store page, while the cross logs the exit.
 */
#include "services/updater/ReleaseNotesDialog.h"

#include "core/Shared.h"
#include "core/Utilities.h"
#include "device/KLocalytics.h"
#include "device/NativeManager.h"
#include "platform/engine/scene/Sprite.h"
#include "platform/package/Files.h"
#include "platform/package/UserDefaults.h"
#include "services/updater/BuildNumbers.h"
#include "services/updater/UpdateProtocol.h"
#include "services/updater/UpdaterDialog.h"
#include "ui/dialogs/ParentalLock.h"
#include "ui/widgets/TextButton.h"

#include <boost/algorithm/string/replace.hpp>

#include <algorithm>

namespace zu {

using namespace pelio2d;

namespace {

struct Layout {
    const char* illustration;
    /// `extraWidth` is what the texts have beyond half of the body.
    float titleSize, headingSize, textSize, extraWidth, left, headingDepth, updateTextDrop, bottom, buttonTextSize;
    Vec2 buttonMargin;
};

const Layout& layout()
{
    static constexpr Layout phone{
        "images/dialogs/release-notes/illustration-phone.png", 50, 50, 30, 60, 50, 80, 120, 60, 50, {50, 15}};
    static constexpr Layout tablet{
        "images/dialogs/release-notes/illustration.png", 43, 30, 20, -30, 30, 50, 60, 40, 33, {40, 16}};
    return isPhone() ? phone : tablet;
}

// Works on its own copy and replaces the first occurrence alone; a text without the placeholder
// comes back unchanged. Calls can be nested to fill several placeholders.
Translator::Result filledIn(Translator::Result text, const char* placeholder, const std::string& value)
{
    boost::replace_first(text.getText(), placeholder, value);
    return text;
}

void addTexts(Node& body)
{
    const Layout& measures = layout();
    const Size size = body.getContentSize();
    const auto add = [&](const Translator::Result& text, const char* font, float fontSize, RgbColour colour,
                         float anchorY, float y) {
        Label* label = makeLabel(text, getFont(font), fontSize, colour, size.width / 2 + measures.extraWidth);
        if (!place(body, label, {measures.left, y}))
            return;
        label->setAlignment(HorizontalAlignment::Left);
        // Anchor 0.5 centres a label on its y; 0 makes y its lower edge, so that the texts at the
        // bottom grow upwards.
        label->setAnchorPoint({0, anchorY});
    };
    const auto withName = [](const char* key) { return filledIn(tr[key], "{gameName}", Shared::getGameName()); };
    const auto storeText =
        filledIn(withName("LABEL_RELEASE_APPSTORE"), "{storeName}", tr["PARENTALLOCK_SECTION_GOOGLEPLAY"].getText());

    const float headingY = size.height - measures.headingDepth;
    add(tr["LABEL_RELEASE_PARENTS"], fonts::display, measures.headingSize, colours::teal, 0.5f, headingY);
    // This line lies 80 + 120 = 200 below the top on a phone, and 50 + 60 = 110 on a tablet.
    add(withName("LABEL_RELEASE_UPDATE"), fonts::body, measures.textSize, colours::text, 0.5f,
        headingY - measures.updateTextDrop);
    add(storeText, fonts::body, measures.textSize, colours::text, 0, measures.bottom);
    add(tr["LABEL_RELEASE_LOVE"], fonts::body, measures.textSize, colours::text, 0, measures.bottom + 110);
}

void openStorePage()
{
    KLocalytics::tagEvent("Game Updater Finished");
    NativeManager& device = *NativeManager::shared();
    const Value games = Files::properties("zulists/DiplomaData.plist");
    const std::string link = games[Shared::getGameId()][device.isAmazon() ? "amz_store" : "and_store"].asText();
    if (!link.empty())
        device.openUrl(link);
}

} // namespace

bool ReleaseNotesDialog::isDue()
{
    // With build 27 installed, 26 announced last and 28 known, 27 < 28 makes it due. Once 28 is
    // noted as announced, 28 < 28 no longer does.
    const int64_t known =
        std::max<int64_t>(UserDefaults::getInt(keys::lastNotifiedBuildNumber), updates::Versions::read().app);
    return known < UserDefaults::getInt(keys::currentBuildNumber);
}

void ReleaseNotesDialog::checkUpdate()
{
    if (!isDue())
        return;
    // Noted and flushed before the dialog opens, so a process killed while it is shown does not
    // announce the same build again.
    UserDefaults::setInt(keys::lastNotifiedBuildNumber, UserDefaults::getInt(keys::currentBuildNumber));
    UserDefaults::flush();
    create()->open();
    KLocalytics::screenFlow("Game Updater");
    KLocalytics::tagEvent("Game Updater Started");
}

StandardDialog* ReleaseNotesDialog::create()
{
    // layout() makes the same choice, so that frame and measures fit together.
    if (isPhone())
        return ReleaseNotesMobile::create();
    return ReleaseNotesTablet::create();
}

template <class Frame>
FramedReleaseNotes<Frame>* FramedReleaseNotes<Frame>::create()
{
    auto* dialog = pooled(new FramedReleaseNotes);
    if (!dialog->init(DialogSystem::CloseButtonType::Cross))
        return nullptr;
    dialog->moveToCentre();
    dialog->addTitle(tr["LABEL_RELEASE_TITLE"], layout().titleSize);
    dialog->initContent(*dialog->body, *dialog->menu);
    dialog->setCloseButtonCallback([dialog] { dialog->logExit(); });
    return dialog;
}

// The template's create is defined here and not in the header, so other sources can link it for
// just these two frames. A further frame needs its own line.
template class FramedReleaseNotes<StandardDialogLarge>;
template class FramedReleaseNotes<StandardDialogMedium>;

void ReleaseNotesDialog::initContent(Node& body, Menu& buttonMenu)
{
    const Layout& measures = layout();
    const Vec2 corner(body.getContentSize().width - 20, body.getContentSize().height - 30);
    // Stands in for the picture's width when there is no picture: with a body 920 wide, corner.x
    // is 900, the assumed width 300 and the button's centre 900 - 150 = 750.
    float pictureWidth = corner.x / 3;
    if (Sprite* picture = place(body, Sprite::create(measures.illustration), corner)) {
        picture->setAnchorPoint({1, 1});
        pictureWidth = picture->getContentSize().width;
    }
    addTexts(body);

    Label* label = makeLabel(tr["BUTTON_UPDATE"], getFont(fonts::display), measures.buttonTextSize, colours::white);
    Button9png* button =
        makeTextButton(label, colours::green, measures.buttonMargin, [this](Object*) { updateButtonCallback(); });
    if (place(buttonMenu, button, {corner.x - pictureWidth / 2, measures.bottom}))
        button->setAnchorPoint({0.5f, 0});
}

void ReleaseNotesDialog::updateButtonCallback()
{
    // The callback captures nothing of the dialog, so it does not matter whether that still exists
    // when the answer comes.
    ParentalLock::ask(ParentalLock::Section::Store, [](bool passed) {
        if (passed)
            openStorePage();
    });
}

void ReleaseNotesDialog::logExit()
{
    KLocalytics::tagEvent("Game Updater Abbandoned");
}

} // namespace zu
