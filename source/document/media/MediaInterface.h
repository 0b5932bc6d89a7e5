#pragma once

#include "document/values/String.h"
#include "document/values/Vector2.h"

#include <functional>

namespace pelio2d {
class Node;
}

namespace Folio::Core {

/// What media elements ask of their host beside drawing: its sounds, and the life of the nodes that it lends to pages.
///
/// This class is the host that has neither, so documents without one are silent. Main thread.
class MediaInterface {
public:
    virtual ~MediaInterface() = default;

    /// The interface stays the caller's; null goes back to silence.
    static void Install(MediaInterface* media_interface);
    static MediaInterface& Get();

    // Nodes. One that a page shows is held, and enters the scene although it has no parent there.

    virtual void HoldNode(pelio2d::Node*) {}
    virtual void DropNode(pelio2d::Node*) {}
    virtual void EnterNode(pelio2d::Node*) {}
    virtual void LeaveNode(pelio2d::Node*) {}
    virtual Vector2f GetNodeSize(const pelio2d::Node*) { return {0, 0}; }

    // Sounds, each known by its id

    struct Sound {
        String source;
        bool repeated;
        float volume;
        /// Held back, to begin together with others.
        bool synchronised;
    };
    /// -1 when it can't be played. The function hears of the end that the sound finds by itself.
    virtual int PlaySound(const Sound&, std::function<void()>) { return -1; }
    virtual void StopSound(int) {}
    virtual void PauseSound(int) {}
    virtual void ResumeSound(int) {}
    virtual void SetSoundVolume(int, float) {}

    enum class Filter { LowPass, HighPass };
    /// Beside those that the sound has already.
    virtual void AddSoundFilter(int, Filter, double /* hertz */) {}
    virtual void RemoveSoundFilters(int) {}
};

} // namespace Folio::Core
