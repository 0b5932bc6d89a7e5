/*
 * Keeps one sound of the host in step with the attributes of the element. Play asks the host for a
 * sound and makes a token, playing_sound, to go with it; the news of the end passes through
 * ScheduleCallback to Finish only while that token is alive. Stop and Finish both drop the token
 * and the sound number, so the next Play starts with a new pair.
 */
#include "document/media/ElementSound.h"

#include "document/elements/Core.h"
#include "document/render/RenderInterface.h"
#include "document/style/StyleNames.h"
#include "document/values/Log.h"

namespace Folio::Core {

namespace {

RenderInterface::AppContext PresentHost()
{
    RenderInterface* const host = GetRenderInterface();
    return host ? host->GetAppContext() : nullptr;
}

} // namespace

ElementSound::ElementSound(const String& tag) : Element(tag), app_context(PresentHost()) {}

ElementSound::~ElementSound() noexcept(false)
{
    Stop();
}

void ElementSound::OnAttributeChange(const AttributeNameList& changed_attributes)
{
    if (detached)
        return;
    Element::OnAttributeChange(changed_attributes);
    const auto changed = [&](const char* name) { return changed_attributes.count(name) > 0; };
    MediaInterface& host = MediaInterface::Get();

    if (changed("src"))
        ChangeSource();
    if (changed("playing")) {
        // If "src" changed as well, ChangeSource may have started the sound already, and this
        // merely resumes it.
        if (sound != NONE)
            IsOn("playing") ? host.ResumeSound(sound) : host.PauseSound(sound);
        else if (IsOn("playing"))
            Play();
    }
    if (sound == NONE)
        return;
    if (changed("volume") || changed("multiplier"))
        host.SetSoundVolume(sound, GetVolume());
    if (changed("lowPassFilter"))
        ChangeFilter("lowPassFilter", MediaInterface::Filter::LowPass, 1250);
    if (changed("highPassFilter"))
        ChangeFilter("highPassFilter", MediaInterface::Filter::HighPass, 2000);
}

void ElementSound::OnDetach()
{
    Stop();
}

void ElementSound::OnOrphan()
{
    Element::OnOrphan();
    Stop();
}

void ElementSound::ChangeSource()
{
    Stop();
    source = GetAttribute<String>("src", "");
    if (IsOn("playing"))
        Play();
}

void ElementSound::ChangeFilter(const char* attribute, MediaInterface::Filter filter, double hertz)
{
    if (IsOn(attribute))
        MediaInterface::Get().AddSoundFilter(sound, filter, hertz);
    else
        MediaInterface::Get().RemoveSoundFilters(sound);
}

void ElementSound::Play()
{
    if (!source.Empty()) {
        // An element that a script made between two frames had no host yet.
        if (!app_context)
            app_context = PresentHost();
        playing_sound = std::make_shared<ElementSound*>(this);
        const std::weak_ptr<ElementSound*> waiting = playing_sound;
        const auto finish = [waiting] {
            if (const auto still_playing = waiting.lock())
                (*still_playing)->Finish();
        };
        const auto on_end = [waiting, finish, host = app_context] {
            // The token is checked here and once more in finish, because the sound may be stopped
            // between the scheduling and the call.
            if (host && !waiting.expired())
                Core::GetRenderInterface()->ScheduleCallback(host, finish);
        };
        sound = MediaInterface::Get().PlaySound({source, IsOn("repeat"), GetVolume(), IsOn("sync")}, on_end);
        if (sound != NONE)
            return;
        playing_sound.reset();
        Log::Message(Log::Warning, "Element '%s' can't play audio '%s'.", GetAddress().CString(), source.CString());
    }
    // Reached with an empty source as well as after a refusal, so "playing" does not stay on
    // without a sound.
    SetAttribute("playing", "0");
}

void ElementSound::Stop()
{
    // The token goes first, so an end reported while the host stops the sound is ignored.
    playing_sound.reset();
    if (sound != NONE)
        MediaInterface::Get().StopSound(sound);
    sound = NONE;
}

void ElementSound::Finish()
{
    // Both are cleared before the attribute and the event, so a listener that sets "playing" again
    // starts a new sound instead of resuming the ended one.
    playing_sound.reset();
    sound = NONE;
    SetAttribute("playing", "0");
    DispatchEvent(END, Dictionary());
}

} // namespace Folio::Core
