#pragma once

#include "platform/audio/Source.h"
#include "platform/package/Asset.h"

#include <memory>
#include <string>

struct sf_private_tag;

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
    ~SoundFile();

    int rate() const { return _rate; }
    /// 1 or 2.
    int channels() const { return _channels; }
    /// As the file tells it; `countFrames` decodes it all, and goes back to the beginning.
    int64_t frames() const { return _frames; }
    int64_t countFrames();

    /// Interleaved. Fewer than asked for only at the end.
    int read(float* into, int frames);
    void rewind();
    /// From the present place on.
    std::shared_ptr<const Samples> readAll();

private:
    SoundFile(std::unique_ptr<pelio2d::Asset> asset) : _asset(std::move(asset)) {}

    std::unique_ptr<pelio2d::Asset> _asset;
    sf_private_tag* _decoder = nullptr;
    int _rate = 0, _channels = 0;
    int64_t _frames = 0;
};

} // namespace audio
