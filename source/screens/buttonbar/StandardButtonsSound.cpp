/*
 * Makes the mute toggles and the mute hint and keeps the toggles in step with the music. A tap
 * runs buttonMuteCallback, which calls the caller's callback and then mutes or unmutes the music,
 * unless the audio type rules that out. The static methods reach the bars of running scenes
 * through instances, so toggles in several bars show the same state. The hint is a separate item
 * that opens a dialog.
 */
#include "core/Report.h"
#include "device/KLocalytics.h"
#include "platform/engine/scene/Sprite.h"
#include "screens/buttonbar/MuteToggle.h"
#include "screens/buttonbar/Pulse.h"
#include "screens/buttonbar/StandardButtons.h"
#include "sound/MusicMute.h"
#include "sound/VolumeKeys.h"
#include "ui/dialogs/NoSoundWarningDialog.h"
#include "ui/widgets/Mirroring.h"

namespace zu {

using namespace pelio2d;

namespace {

// Must match the order in which makeMuteToggle passes the states: mute first, mute-x second.
constexpr int onState = 0, mutedState = 1;

MenuItem* toggleState(const std::string& frame)
{
    return SpriteMenuItem::create(Sprite::createWithFrameName(frame + ".png"),
                                  Sprite::createWithFrameName(frame + "-hover.png"),
                                  Sprite::create("images/mute/mute-disable.png"), {});
}

void explainSilence(Object*)
{
    if (NoSoundWarningDialog* dialog = NoSoundWarningDialog::create())
        dialog->open();
    KLocalytics::screenFlow("Sound Dialog");
    KLocalytics::tagEvent("Sound Dialog Open");
}

} // namespace

MenuItem* StandardButtons::makeMuteToggle(SenderCallback callback)
{
    MuteToggle* toggle =
        MuteToggle::createWithTarget(this, &StandardButtons::buttonMuteCallback, toggleState("buttons/mute"),
                                     toggleState("buttons/mute-x"), nullptr);
    toggle->setCallback(std::move(callback));
    toggle->setSelectedIndex(isMusicMuted() ? mutedState : onState);
    // Without a volume to switch to it does nothing.
    toggle->setEnabled(storedVolume(keys::musicVolume) != 0 || UserDefaults::getFloat(keys::musicVolumeAtMute) != 0);
    return toggle;
}

void StandardButtons::buttonMuteCallback(Object* sender)
{
    constexpr int standardEngine = 1;
    auto& toggle = dynamic_cast<MuteToggle&>(*sender);
    // The tap has already switched the toggle, so index 1 means that the music is to be muted.
    // Read before call, because the callback may change the index, for example through
    // setToggleStateIndex.
    const bool mutes = toggle.selectedIndex() == mutedState;
    toggle.call(sender);
    if (Shared::getAudioType() == standardEngine)
        return logLine("This audio engine cannot pause: switch the music off and on in the button's callback");
    setMusicMuted(mutes);
    logLine("StandardButtons:soundEnabled=%i", !isMusicMuted());
}

void StandardButtons::setMuteButtonVertical()
{
    muteVertical = true;
    placeLowerMute();
}

void StandardButtons::setMuteButtonRightCornerDown()
{
    muteRightCornerDown = true;
    placeLowerMute();
}

// The two setters above need the lower toggle in the bar, or it is reported as missing. A bar
// without a menu stays silent.
void StandardButtons::placeLowerMute()
{
    if (MenuItem* toggle = button(STANDARD_BUTTON_MUTE_BOTTOM))
        placeButton(toggle, STANDARD_BUTTON_MUTE_BOTTOM);
    else if (menu)
        ZU_REPORT("Mute toggle not added or not of the MuteToggle type.");
}

// The cast gives null for a missing button, so a bar may have one toggle, both or none.
void StandardButtons::setToggleStateIndex(int index)
{
    for (const int id : {STANDARD_BUTTON_MUTE, STANDARD_BUTTON_MUTE_BOTTOM})
        if (auto* toggle = dynamic_cast<MuteToggle*>(button(id)))
            toggle->setSelectedIndex(index);
}

void StandardButtons::refreshAllMuteButtons()
{
    for (StandardButtons* bar : instances)
        bar->setToggleStateIndex(isMusicMuted() ? mutedState : onState);
}

void StandardButtons::enableAllMutes(bool enabled)
{
    logLine("instances size=%i", int(instances.size()));
    // A bar without the upper toggle falls to the lower id, and with neither the call does
    // nothing.
    for (StandardButtons* bar : instances)
        bar->setButtonEnabled(bar->button(STANDARD_BUTTON_MUTE) ? STANDARD_BUTTON_MUTE : STANDARD_BUTTON_MUTE_BOTTOM,
                              enabled);
}

void StandardButtons::addMuteHint()
{
    constexpr auto file = "contextmenu/mute_button.png";
    MenuItem* hint = MenuItemSpriteInOut::create(Sprite::create(file), Sprite::create(file), explainSilence);
    // A negative scale turns it by half a turn, so that the speaker faces the other way.
    hint->setScale(ltrOrRtl(1, -1));
    // Three pulses, then five seconds of rest. They go around the hint's own scale, so that a
    // mirrored -1 is not turned back to 1; that scale therefore has to be set first.
    hint->runAction(
        RepeatForever::create(Sequence::create({Repeat::create(pulseAround(hint->getScale()), 3), Delay::create(5)})));
    hint->setVisible(false);
    addItem(hint, STANDARD_BUTTON_MUTE_HINT);
}

void StandardButtons::muteCallback(bool visible)
{
    setButtonVisible(STANDARD_BUTTON_MUTE_HINT, visible);
}

} // namespace zu
