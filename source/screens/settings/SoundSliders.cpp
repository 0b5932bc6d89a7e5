/*
 * Two sliders pass whole percentages on to the sound controller, one for the music and one for the
 * effects. Both are built by initWith, which lays out the title and the icon from the minus button
 * and then sets the starting value. From there changes arrive in onChange, which stores the volume
 * and recolours the icon. The music slider also keeps the mute state in step.
 */
#include "screens/settings/SoundSliders.h"

#include "core/Utilities.h"
#include "platform/package/UserDefaults.h"
#include "screens/buttonbar/StandardButtons.h"
#include "screens/settings/SettingsParts.h"
#include "sound/MusicMute.h"
#include "sound/SoundsController.h"
#include "ui/widgets/Mirroring.h"

namespace zu {

using namespace pelio2d;

namespace {

constexpr auto noteGlyph = "\uF001", loudGlyph = "\uF028", silentGlyph = "\uF026";

SoundsController& sounds()
{
    return *SoundsController::shared();
}

} // namespace

int volumePercent(float volume)
{
    // As a float 0.53 is a little less, and would lose a percent at every visit to the settings.
    constexpr float roundingError = 0.001f;
    // Zero, negative volumes and NaN fail the comparison and give 0. A volume of 1.4 is capped and
    // gives 100.
    return volume > 0 ? int(std::min(volume, 1.f) * 100 + roundingError) : 0;
}

bool SoundSlider::initWith(const Kind& kind, float volume)
{
    if (!(isPhone() ? initPhone(true) : init(true)))
        return false;
    setName(std::string(kind.name) + "-slider");
    Label* title = makeLabel(tr[kind.titleKey], getFont(fonts::bodyBold), phoneOrTablet(35, 16), colours::text);
    placeAnchored(*this, title, mirroredAnchor({0, 0.5f}),
                  minusButton->getPosition() - mirrored({phoneOrTablet(200.f, 100.f), 0}));

    icon = makeGlyph(kind.glyph, phoneOrTablet(50, 25), colours::teal);
    placeAnchored(*this, icon.get(), mirroredAnchor({1, 0.5f}), title->getPosition() - mirrored({kind.iconGap, 0}));
    // The negative scale flips the icon about its anchor, so it first moves by its own width to
    // cover the same area.
    if (kind.mirrorsIcon && Shared::isRtlActive()) {
        icon->setPositionX(icon->getPositionX() + icon->getBoundingBox().size.width);
        icon->setScaleX(-icon->getScaleX());
    }

    // The listener comes before setValue, so that the starting volume already runs onChange. The
    // icon must exist by then, since onChange colours it.
    setOnValueChangedListener([this](int percent) { onChange(percent); });
    setValue(volumePercent(volume));
    setOnMinusListener([this](Object* sender) { onMinusTapped(sender); });
    setOnPlusListener([this](Object* sender) { onPlusTapped(sender); });
    sliderName = kind.name;
    return true;
}

void SoundSlider::lightIcon(bool on)
{
    icon->setFillColor(ByteColour(on ? colours::teal : colours::text));
}

MuteSlider* MuteSlider::create()
{
    return createAndInit<MuteSlider>();
}

bool MuteSlider::init()
{
    // Muted music starts at 0 and ends in onZero, which leaves it muted. A stored volume above 0
    // would unmute it as soon as the settings open.
    return initWith({"mute", "LABEL_SETTINGS_MUSIC_2", noteGlyph, phoneOrTablet(26.f, 13.f), false},
                    isMusicMuted() ? 0 : sounds().getBackgroundMusicVolume());
}

bool MuteSlider::onTouchBegan(Touch& touch, Event& event)
{
    volumeBeforeDrag = unmutedMusicVolume();
    return SoundSlider::onTouchBegan(touch, event);
}

void MuteSlider::onChange(int percent)
{
    if (percent == 0)
        return onZero();
    lightIcon(true);
    sounds().setBackgroundMusicVolume(percent / 100.f, true);
    if (isMusicMuted())
        setMuted(false);
    StandardButtons::enableAllMutes(true);
}

void MuteSlider::onZero()
{
    lightIcon(false);
    // Muted a second time, the scripts would take the silence for the volume to come back to.
    if (isMusicMuted())
        return;
    // In a drag from 60 through 30 to 0, onChange has stored 0.3 on the way, so the 0.6 from the
    // start of the touch is used.
    const float volume = isDragged() ? volumeBeforeDrag : unmutedMusicVolume();
    setMuted(true);
    if (isMusicMuted())
        UserDefaults::setFloat(keys::musicVolumeAtMute, volume);
}

void MuteSlider::setMuted(bool muted)
{
    if (Shared::MuteManager* scripts = Shared::getMuteManager())
        muted ? scripts->mute() : scripts->unmute();
    else
        setMusicMuted(muted);
}

VolumeSlider* VolumeSlider::create()
{
    return createAndInit<VolumeSlider>();
}

bool VolumeSlider::init()
{
    return initWith({"volume", "LABEL_SETTINGS_SOUNDS_2", loudGlyph, phoneOrTablet(20.f, 10.f), true},
                    sounds().getEffectsVolume());
}

void VolumeSlider::onChange(int percent)
{
    // Effects have no mute state here: 0 is stored like any other volume.
    sounds().setEffectsVolume(percent / 100.f, true);
    icon->setString(std::string(percent ? loudGlyph : silentGlyph));
    lightIcon(percent != 0);
}

} // namespace zu
