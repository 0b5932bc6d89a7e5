#pragma once

#include "platform/audio/SoundFile.h"

namespace audio {

/// Reads a long file a little ahead of what is heard: half a second, however long the file is.
///
/// The reader's thread writes into a ring and the mixing thread takes from it; each counts its own frames, so they need
/// no lock.
class Stream : public Source {
public:
    Stream(std::string path, int channels, bool loop, int64_t frame);
    /// Goes on with a file that is open and at its beginning.
    Stream(std::unique_ptr<SoundFile> file, bool loop);

    void open() override;
    Buffer feed() override;
    int read(float* into, int frames) override;
    bool hasEnded() const override;

private:
    void makeRing();
    void endRound();

    const std::string _path;
    const bool _loop;
    std::unique_ptr<SoundFile> _file;
    std::vector<float> _ring;
    int64_t _capacity = 0;

    /// Frames that still have to be passed before the first one that is wanted, and those passed in this round.
    int64_t _unwanted = 0, _passed = 0;
    /// The frames of the file, once its end has been seen.
    std::atomic<int64_t> _length{INT64_MAX};
    std::atomic<int64_t> _written{0}, _taken{0};
    std::atomic<bool> _finished{false};
};

} // namespace audio
