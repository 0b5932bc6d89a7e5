#pragma once

#include "document/values/String.h"
#include "pages/RML.h"
#include "platform/skeleton/Skeleton.h"

#include <functional>
#include <map>
#include <optional>
#include <string>
#include <string_view>

namespace Folio::Core {
class Element;
}

/// One skeleton of a document, with the playback state of its tracks. It carries out the commands of the "spine" and
/// "spinetrack" elements; `MediaCommands.h` says what their data is.
///
/// No script runs while the skeleton advances: completions are noted, and reported by `runCallbacks`. Callbacks and tap
/// listeners may destroy the instance, which then reports nothing more.
class RML::SpineInstance : public pelio2d::Object {
public:
    explicit SpineInstance(skeleton::Skeleton* skeleton) : skeleton(skeleton) {}

    /// The rectangle for "rect", valid until the next one; otherwise null. Raises `std::invalid_argument` for an
    /// unknown command or animation.
    void* command(std::string_view name, void* data);
    /// The caller holds the GIL.
    void runCallbacks();
    /// Forgets the element and all callbacks.
    void disconnect();

    const pelio2d::Ref<skeleton::Skeleton> skeleton;

private:
    struct Track {
        bool playing = false, loop = false, reverse = false;
        std::string animation;
        std::function<void()> callback;
        bool completed = false;
        /// Something changed while it was stopped, so "play" starts afresh instead of resuming.
        bool restart = false;
        std::string interposed;
    };
    enum class Transition { Cut, Mix };

    void expectAnimation(const Folio::Core::String& name) const;
    void play(int number);
    void stop(int number);
    void applyChange(int number, Transition transition);
    void start(int number);
    void interposeTrack(int number, const std::string& animation);
    void spineCallback(int number);
    void setMixes(const std::string& list);
    void spineClick(pelio2d::Vec2 point);
    std::optional<pelio2d::Rect> getSpineRect(const std::string& name) const;

    std::map<int, Track> tracks;
    Folio::Core::Element* element = nullptr;
};
