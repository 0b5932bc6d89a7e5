/*
 * Decodes MP3 data to float samples with mpg123, which fetches its bytes from the Asset through
 * two callbacks. open hands out the object only if begin could set up the decoder and find a
 * format; read, countFrames and rewind then all work on that one decoder and its position.
 */
#include "platform/audio/Mp3File.h"

#include <mpg123.h>

namespace audio {

using pelio2d::Asset;

Mp3File::Mp3File(std::unique_ptr<Asset> asset) : _asset(std::move(asset)), _decoder(mpg123_new(nullptr, nullptr)) {}

Mp3File::~Mp3File()
{
    // This runs before the members are destroyed, so the decoder is gone before the Asset that it
    // reads from.
    mpg123_delete(_decoder);
}

std::unique_ptr<SoundFile> Mp3File::open(std::unique_ptr<Asset> asset)
{
    std::unique_ptr<Mp3File> file(new Mp3File(std::move(asset)));
    return file->begin() ? std::move(file) : nullptr;
}

bool Mp3File::begin()
{
    const auto read = [](void* asset, void* into, size_t count) -> ssize_t {
        return static_cast<Asset*>(asset)->read(into, count);
    };
    const auto seek = [](void* asset, off_t offset, int origin) -> off_t {
        return static_cast<Asset*>(asset)->seek(offset, origin);
    };
    // Where pieces of another rate or width follow, the sound ends.
    constexpr long flags = MPG123_FORCE_FLOAT | MPG123_NO_FRANKENSTEIN | MPG123_QUIET;
    long rate = 0;
    int encoding = 0;
    // The order counts: flags and callbacks must be in place before the handle is opened, and the
    // format is known only after that. The chain ends at the first failure, so a missing asset is
    // never read.
    const bool isOpen = _asset && mpg123_param(_decoder, MPG123_ADD_FLAGS, flags, 0) == MPG123_OK &&
                        mpg123_replace_reader_handle(_decoder, read, seek, nullptr) == MPG123_OK &&
                        mpg123_open_handle(_decoder, _asset.get()) == MPG123_OK &&
                        mpg123_getformat(_decoder, &rate, &_channels, &encoding) == MPG123_OK;
    _rate = int(rate);
    // Without a scan this may be an estimate; countFrames goes through the whole file first.
    _frames = mpg123_length(_decoder);
    return isOpen;
}

int64_t Mp3File::countFrames()
{
    mpg123_scan(_decoder);
    return mpg123_length(_decoder);
}

int Mp3File::read(float* into, int frames)
{
    const size_t frameSize = sizeof(float) * size_t(_channels), wanted = size_t(frames) * frameSize;
    size_t done = 0;
    int result = MPG123_OK;
    // MPG123_NEW_FORMAT is an announcement and no failure, so reading goes on after it. Any other
    // result, such as the end of the data, stops the loop, and what was decoded until then still
    // counts.
    while (done < wanted && (result == MPG123_OK || result == MPG123_NEW_FORMAT)) {
        size_t count = 0;
        result = mpg123_read(_decoder, reinterpret_cast<unsigned char*>(into) + done, wanted - done, &count);
        done += count;
    }
    return int(done / frameSize);
}

void Mp3File::rewind()
{
    mpg123_seek(_decoder, 0, SEEK_SET);
}

} // namespace audio
