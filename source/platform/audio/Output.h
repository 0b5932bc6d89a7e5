#pragma once

#include <functional>
#include <memory>

namespace audio {

/// Asks for the next sound whenever it needs some, on a thread of its own. It runs from its making to its destruction.
class Output {
public:
    /// Fills interleaved stereo frames.
    using Fill = std::function<void(float* into, int frames)>;

    /// The sound device; without one, after a log line, a clock that lets the sound pass unheard.
    static std::unique_ptr<Output> open(Fill fill);
    virtual ~Output() = default;

    /// After the call nothing more is asked for until it runs again.
    virtual void setRunning(bool running) = 0;
};

} // namespace audio
