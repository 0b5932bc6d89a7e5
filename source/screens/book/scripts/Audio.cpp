/*
 * Passes the sound requests of scripts on to the shared sound controller, with checks and log
 * lines where a request needs them. A volume for one page hangs on a small node among that page's
 * children: when the node is destroyed the stored volume comes back, so no script has to undo it.
 * The mute switch goes through the functions of MusicMute instead of the controller.
 */
#include "screens/book/scripts/Audio.h"

#include "pages/RML.h"
#include "platform/package/Files.h"
#include "platform/package/Log.h"
#include "screens/book/scripts/ScriptCallback.h"
#include "sound/MusicMute.h"
#include "sound/SoundsController.h"

#include <algorithm>

using pelio2d::logLine;
using pelio2d::logWarning;

namespace pykavo {

namespace {

zu::SoundsController& sounds()
{
    return *zu::SoundsController::shared();
}

/// A part of the page that has set a volume of its own: with the page, the stored one comes back.
class PageVolume : public pelio2d::Node {
public:
    PageVolume() { latest = this; }
    ~PageVolume() override
    {
        // A later page has set its own volume by now, and restoring here would override it.
        if (latest != this)
            return;
        latest = nullptr;
        sounds().setBackgroundMusicVolume(sounds().getBackgroundMusicVolume(), false);
    }
    // Looks at the newest node only, so a page whose node was superseded gets a new one.
    static bool isOf(const Node& page) { return latest && latest->getParent() == &page; }

private:
    /// The next page may have set one before this page goes.
    inline static const PageVolume* latest = nullptr;
};

} // namespace

int Audio::playEffect(const std::string& path)
{
    constexpr int anyNumber = 128;
    return sounds().playEffect(path.c_str(), {}, anyNumber, false);
}

int Audio::playEffectThen(const std::string& path, const boost::python::object& callback, float volume)
{
    const ScriptCallback end(callback, "Audio.playEffect callback raised an exception:\n");
    // The lambda holds its own copy of the callback, since `end` is gone when this method returns.
    return sounds().playWithCallback(
        path.c_str(), [end] { end(); }, false, volume);
}

void Audio::pauseEffect(int id)
{
    sounds().pauseEffect(id);
}

void Audio::resumeEffect(int id)
{
    sounds().resumeEffect(id);
}

void Audio::stopEffect(int id)
{
    sounds().stopEffect(id);
}

void Audio::setEffectVolume(int id, float volume)
{
    sounds().setEffectVolume(id, volume);
}

void Audio::playMusic(const std::string& path, bool loop)
{
    // A missing file leaves the music that is playing untouched.
    if (pelio2d::Files::exists(path))
        sounds().playBackgroundMusic(path.c_str(), loop);
    else
        logWarning("No file found at %s. Possible missing file.", path.c_str());
}

void Audio::stopMusic()
{
    sounds().stopBackgroundMusic();
}

void Audio::setTemporaryMusicVolume(float volume)
{
    RML* page = RML::getCurrentNode();
    // Repeated calls on one page reuse its node and change just the volume. Without a current page
    // no node is added.
    if (page && !PageVolume::isOf(*page))
        page->addChild(pelio2d::pooled(new PageVolume));
    sounds().setBackgroundMusicVolume(volume, false);
}

void Audio::syncFlush()
{
    sounds().syncFlush();
}

bool Audio::isMusicPlaying() const
{
    return !zu::isMusicMuted();
}

void Audio::setMusicPlaying(bool on)
{
    logLine("setMusicPlaying:%i", on);
    zu::setMusicMuted(!on);
}

float Audio::getMusicVolume() const
{
    const float volume = sounds().getBackgroundMusicVolume();
    logLine("getMusicVolume:%f", volume);
    return volume;
}

void Audio::setMusicVolume(float volume)
{
    logLine("setMusicVolume:%f", volume);
    // 1.5 is stored as 1 and -0.2 as 0.
    sounds().setBackgroundMusicVolume(std::clamp(volume, 0.f, 1.f), true);
}

float Audio::getEffectsVolume() const
{
    return sounds().getEffectsVolume();
}

void Audio::setEffectsVolume(float volume)
{
    sounds().setEffectsVolume(volume, true);
}

} // namespace pykavo
