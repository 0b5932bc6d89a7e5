#pragma once

#include <atomic>
#include <cstdint>
#include <memory>
#include <string>
#include <vector>

namespace audio {

/// A whole sound in memory.
struct Samples {
    int channels;
    /// Interleaved.
    std::vector<float> values;

    int64_t frames() const { return int64_t(values.size()) / channels; }
};

/// The frames of a file on their way to the mixing thread, in the order in which they are played.
///
/// It begins at one place and goes one way. To play from another place, make another source; the one before plays on
/// until that one is ready.
class Source {
public:
    virtual ~Source() = default;

    // --- The reader's thread

    virtual void open() = 0;
    enum class Buffer { Finished, Full, HasRoom };
    /// Decodes a little more of the file into the buffer, and answers how that stands. Finished: nothing more will
    /// come.
    virtual Buffer feed() { return Buffer::Finished; }

    /// Whether its first frames are there. Thread-safe.
    bool isReady() const { return _ready; }

    // --- Mixing thread

    /// Fewer frames than asked for at the end, or when the disk was too slow.
    virtual int read(float* into, int frames) = 0;
    virtual bool hasEnded() const = 0;
    /// 1 or 2.
    int channels() const { return _channels; }

    /// The frame that is played next. Thread-safe.
    int64_t position() const { return _position; }

protected:
    Source(int channels, int64_t position) : _channels(channels), _position(position) {}

    std::atomic<bool> _ready{false};
    int _channels;
    std::atomic<int64_t> _position;
};

/// Reads from memory, in both directions.
class MemorySource : public Source {
public:
    /// Without samples, `open` fetches them from the file.
    MemorySource(std::shared_ptr<const Samples> samples, std::string path, int channels, bool loop, int64_t frame,
                 bool backwards);

    void open() override;
    int read(float* into, int frames) override;
    bool hasEnded() const override { return _at < 0 || _at >= _samples->frames(); }

private:
    std::shared_ptr<const Samples> _samples;
    const std::string _path;
    const bool _loop, _backwards;
    int64_t _at;
};

} // namespace audio
