#pragma once

#include "platform/audio/Source.h"
#include "platform/package/Asset.h"

#include <memory>
#include <string>

namespace audio {

/// An open sound file that is being decoded.
///
/// Compressed files are only ever read forwards: a jump into the middle would begin with wrong samples, because each
/// piece builds on those before it.
class SoundFile {
public:
    /// The file itself, by the paths that `Mixer::open` takes; null when it is missing.
    static std::unique_ptr<pelio2d::Asset> find(const std::string& path);
    /// Null, after a log line, when it is missing or cannot be decoded.
    static std::unique_ptr<SoundFile> open(const std::string& path);
    virtual ~SoundFile() = default;

    int rate() const { return _rate; }
    /// 1 or 2.
    int channels() const { return _channels; }
    /// As the file tells it; `countFrames` looks through it all, and goes back to the beginning.
    int64_t frames() const { return _frames; }
    virtual int64_t countFrames();

    /// Interleaved. Fewer than asked for only at the end.
    virtual int read(float* into, int frames) = 0;
    virtual void rewind() = 0;
    /// From the present place on.
    std::shared_ptr<const Samples> readAll();

protected:
    int _rate = 0, _channels = 0;
    int64_t _frames = 0;
};

} // namespace audio
