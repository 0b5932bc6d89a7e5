#pragma once

#include <memory>
#include <string>
#include <vector>

/// Mixes all sounds of the program.
///
/// The GL thread decides what is to be heard and writes it down as a `MixPlan`, a list that never changes once it is
/// handed over. The mixing thread plays whatever plan is the newest. So neither waits for the other, and sounds that
/// enter with the same plan begin on the same sample.
namespace audio {

class Bank;
class Channel;
class Event;
class MixPlanPlayer;
class Output;
class Reader;
class Recording;
class Sound;

struct OpenOptions {
    bool loop = false;
    /// Returns at once and opens on a worker; `Sound::state` tells how far it is.
    bool background = false;
    /// For files that do not tell how long they are, or lie about it.
    bool exactLength = false;
};

struct MixerSettings {
    enum class Clock {
        /// Of the sound device, or of a silent one in its place.
        Device,
        /// Of the frames: whoever runs them calls `step`, and nothing happens on other threads.
        Frames
    };
    Clock clock = Clock::Device;
    /// A WAV file that receives what is heard; empty: none.
    std::string recording;
};

/// All operations belong to the GL thread.
class Mixer {
public:
    static constexpr int rate = 48000;

    /// Used before `start`, it starts with the default settings.
    static Mixer& shared();

    /// Never fails: without a device it logs, and goes on in silence. What played before ends.
    void start(MixerSettings settings = {});
    void stop();

    /// Once a frame; more often does no harm. Begins the channels played since the last one, all on the same sample,
    /// and delivers the end reports.
    void update();
    /// Lets so much time pass by the clock of the frames; with another clock it does nothing.
    void step(double seconds);
    /// In the background everything stands still.
    void suspend();
    void resume();

    /// "assets/...", "file:///android_asset/..." or a path on disk. Null, after a log line, for a missing file, also
    /// with `background`, and for one that cannot be read.
    std::shared_ptr<Sound> open(const std::string& path, OpenOptions options = {});
    /// Not paused. What is set before the next update counts from the first sample on. A sound that is still being
    /// opened begins as soon as it can. The channel plays on when nobody holds it.
    std::shared_ptr<Channel> play(std::shared_ptr<Sound> sound);

    bool loadBank(const std::string& path);
    /// Events that loop have no other end than this.
    void unloadBanks();
    /// Null when no bank has it.
    std::shared_ptr<Event> event(const std::string& path);

private:
    Mixer();
    ~Mixer();

    void startOnce();
    void writePlan();
    /// Mixing thread.
    void mix(float* into, int frames);

    std::unique_ptr<MixPlanPlayer> _player;
    std::unique_ptr<Recording> _recording;
    std::unique_ptr<Reader> _reader;
    /// Null by the clock of the frames.
    std::unique_ptr<Output> _output;
    std::vector<std::shared_ptr<Channel>> _channels;
    std::vector<std::unique_ptr<Bank>> _banks;
    bool _suspended = false;
    /// By the clock of the frames: samples that are due.
    double _due = 0;
};

} // namespace audio
