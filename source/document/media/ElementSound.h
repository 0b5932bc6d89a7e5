#pragma once

#include "document/elements/Element.h"
#include "document/media/MediaInterface.h"

#include <memory>

namespace Folio::Core {

/// The tag "sound": one sound, which scripts drive through attributes.
///
/// "playing" starts, pauses and resumes the file "src"; "repeat" and "sync" count when it starts; "volume" times
/// "multiplier", "lowPassFilter" and "highPassFilter" act on the sound that is there. When it ends by itself, "playing"
/// becomes 0 and the page hears "end".
class ElementSound : public Element {
public:
    explicit ElementSound(const String& tag);
    ~ElementSound() noexcept(false) override;

protected:
    void OnAttributeChange(const AttributeNameList& changed_attributes) override;
    void OnDetach() override;
    void OnOrphan() override;

private:
    static constexpr int NONE = -1;

    void Play();
    void Stop();
    void Finish();
    void ChangeSource();
    void ChangeFilter(const char* attribute, MediaInterface::Filter filter, double hertz);
    bool IsOn(const String& attribute) const { return GetAttribute<int>(attribute, 0) != 0; }
    float GetVolume() const { return GetAttribute<float>("volume", 1) * GetAttribute<float>("multiplier", 1); }

    String source;
    int sound = NONE;
    std::shared_ptr<void> app_context; // where the end of a sound is worked off
    /// Dies with the sound that it was made for. Whoever brings the news of its end looks here first: the news may come
    /// after the sound was stopped, or even after the element is gone.
    std::shared_ptr<ElementSound*> playing_sound;
};

} // namespace Folio::Core
