#pragma once

#include "platform/audio/SoundFile.h"

struct mpg123_handle_struct;

namespace audio {

/// An MP3 file, read to the end of its data.
///
/// Many of them don't tell their length. The library for all other files guesses it from the first piece and plays
/// nothing beyond, which cuts a voice that becomes quieter, and so gets smaller pieces, later on.
class Mp3File : public SoundFile {
public:
    /// Null when it is none.
    static std::unique_ptr<SoundFile> open(std::unique_ptr<pelio2d::Asset> asset);
    ~Mp3File() override;

    int64_t countFrames() override;
    int read(float* into, int frames) override;
    void rewind() override;

private:
    explicit Mp3File(std::unique_ptr<pelio2d::Asset> asset);
    bool begin();

    const std::unique_ptr<pelio2d::Asset> _asset;
    mpg123_handle_struct* const _decoder;
};

} // namespace audio
