#pragma once

#include "screens/settings/Slider.h"

namespace zu {

/// A volume from 0 to 1 as a whole percentage, rounded down.
int volumePercent(float volume);

/// A slider with a title and an icon, which starts at a stored volume and stores every change at once.
class SoundSlider : public Slider {
public:
    virtual void onChange(int percent) = 0;
    void onMinusTapped(pelio2d::Object*) { playClick(); }
    void onPlusTapped(pelio2d::Object*) { playClick(); }

protected:
    struct Kind {
        const char *name, *titleKey, *glyph;
        float iconGap;
        /// Whether the icon turns over in right-to-left languages.
        bool mirrorsIcon;
    };

    /// Runs `onChange` with the volume.
    bool initWith(const Kind& kind, float volume);
    void lightIcon(bool on);

    pelio2d::Ref<Label> icon;
};

/// The volume of the music. It mutes at 0 and unmutes above. After a drag to 0 the volume from before the drag comes
/// back, since the steps on the way were never wished.
class MuteSlider : public SoundSlider {
public:
    static MuteSlider* create();
    using SoundSlider::init;
    bool init() override;
    void onChange(int percent) override;
    void onZero();
    bool onTouchBegan(pelio2d::Touch& touch, pelio2d::Event& event) override;

private:
    /// Through the scripts, where they have a mute manager.
    static void setMuted(bool muted);

    float volumeBeforeDrag = 0;
};

/// The volume of the effects.
class VolumeSlider : public SoundSlider {
public:
    static VolumeSlider* create();
    using SoundSlider::init;
    bool init() override;
    void onChange(int percent) override;
};

} // namespace zu
