/*
 * Connects the core to the sound classes: the core calls `SoundServices`, and the object installed
 * here passes the calls on to `SoundsController`. An audio type from 0 to 3 is the index of the
 * engine through which the controller then plays.
 */
#include "sound/SoundModule.h"

#include "core/Services.h"
#include "sound/FMODEngine.h"
#include "sound/SimpleEngine.h"
#include "sound/SoundsController.h"
#include "sound/StandardEngine.h"
#include "sound/WinEngine.h"

namespace zu {

namespace {

using SoundEngine::Abstract_SoundEngine;

class Sounds : public SoundServices {
    void useEngine(int audioType) override
    {
        static SoundEngine::WinEngine silence;
        // Functions, not pointers, so that an engine with a `getInstance` is first asked for when
        // its type is chosen.
        static constexpr Abstract_SoundEngine* (*engines[])() = {
            []() -> Abstract_SoundEngine* { return SoundEngine::SimpleEngine::getInstance(); },
            []() -> Abstract_SoundEngine* { return SoundEngine::StandardEngine::getInstance(); },
            []() -> Abstract_SoundEngine* { return &silence; },
            []() -> Abstract_SoundEngine* { return SoundEngine::FMODEngine::getInstance(); },
        };
        SoundsController::shared()->setAudioEngine(engines[audioType]());
    }
    void dropCachedSounds() override
    {
        SoundsController* sounds = SoundsController::shared();
        sounds->uncacheAllExcept(sounds->getMusicId());
    }
};

} // namespace

void installSound()
{
    static auto* sounds = new Sounds;
    SoundServices::install(sounds);
}

} // namespace zu
