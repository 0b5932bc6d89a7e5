/*
 * Opens sound files from the package or the file system and decodes them into interleaved floats.
 * `open` gets the bytes from `find`, lets libsndfile recognise the format, and prefers `Mp3File`
 * for MPEG data. `countFrames` and `readAll` build on the virtual `read` and go on until it
 * returns 0; only the first then goes back to the beginning.
 */
#include "platform/audio/SoundFile.h"

#include "platform/audio/Mp3File.h"
#include "platform/package/Log.h"
#include "platform/package/Package.h"

#include <algorithm>
#include <fcntl.h>
#include <sndfile.h>
#include <sys/stat.h>
#include <unistd.h>

namespace audio {

using pelio2d::Asset;
using pelio2d::logError;

namespace {

constexpr int blockFrames = 4096;

Asset& assetOf(void* user)
{
    return *static_cast<Asset*>(user);
}

// The decoder reads through the package, which on a phone has no files of its own.
SF_VIRTUAL_IO assetReader{
    [](void* user) -> sf_count_t { return assetOf(user).length(); },
    [](sf_count_t offset, int origin, void* user) -> sf_count_t { return assetOf(user).seek(offset, origin); },
    [](void* into, sf_count_t count, void* user) -> sf_count_t {
        // A failed read becomes 0 bytes, which the decoder takes for the end of the file.
        return std::max<int64_t>(assetOf(user).read(into, count), 0);
    },
    nullptr,
    [](void* user) -> sf_count_t { return assetOf(user).seek(0, SEEK_CUR); },
};

class DecodedFile : public SoundFile {
public:
    DecodedFile(std::unique_ptr<Asset> asset, SF_INFO& facts)
        : _asset(std::move(asset)), _decoder(sf_open_virtual(&assetReader, SFM_READ, &facts, _asset.get()))
    {
        _rate = facts.samplerate;
        _channels = facts.channels;
        _frames = facts.frames;
    }
    ~DecodedFile() override { sf_close(_decoder); }

    bool isOpen() const { return _decoder; }
    int read(float* into, int frames) override { return int(sf_readf_float(_decoder, into, frames)); }
    void rewind() override { sf_seek(_decoder, 0, SEEK_SET); }

private:
    // Declared before the decoder, which already needs it while it is being constructed.
    const std::unique_ptr<Asset> _asset;
    SNDFILE* const _decoder;
};

} // namespace

std::unique_ptr<Asset> SoundFile::find(const std::string& path)
{
    // The prefix is cut off: `assets/click.wav` is looked up in the package as `click.wav`.
    for (const std::string& package : {std::string("assets/"), std::string("file:///android_asset/")})
        if (path.compare(0, package.size(), package) == 0)
            return pelio2d::Package::open(path.substr(package.size()));

    const int descriptor = ::open(path.c_str(), O_RDONLY | O_CLOEXEC);
    if (descriptor < 0)
        return nullptr;
    struct stat facts;
    // A directory can be opened for reading too, so only regular files pass.
    const bool isFile = ::fstat(descriptor, &facts) == 0 && S_ISREG(facts.st_mode);
    auto asset = std::make_unique<Asset>(descriptor, facts.st_size);
    return isFile ? std::move(asset) : nullptr;
}

std::unique_ptr<SoundFile> SoundFile::open(const std::string& path)
{
    auto asset = find(path);
    if (!asset) {
        logError("There is no sound %s", path.c_str());
        return nullptr;
    }
    SF_INFO facts{};
    auto file = std::make_unique<DecodedFile>(std::move(asset), facts);
    if (!file->isOpen() || facts.channels > 2) {
        logError("The sound %s cannot be played: %s", path.c_str(),
                 file->isOpen() ? "it has more than two channels" : sf_strerror(nullptr));
        return nullptr;
    }
    // The first asset now belongs to `file`, so the MP3 decoder gets one of its own. When that
    // yields nothing, libsndfile's decoder is used.
    if ((facts.format & SF_FORMAT_TYPEMASK) == SF_FORMAT_MPEG)
        if (auto mp3 = Mp3File::open(find(path)))
            return mp3;
    return file;
}

int64_t SoundFile::countFrames()
{
    std::vector<float> unheard(size_t(blockFrames) * _channels);
    int64_t count = 0;
    while (int frames = read(unheard.data(), blockFrames))
        count += frames;
    rewind();
    return count;
}

std::shared_ptr<const Samples> SoundFile::readAll()
{
    auto samples = std::make_shared<Samples>(Samples{_channels, {}});
    std::vector<float>& values = samples->values;
    // A damaged file may claim any length.
    constexpr int64_t mostReserved = 1 << 18;
    // The extra block leaves space for the last read, the one that returns 0. For 10000 frames in
    // mono, 14096 values are reserved, and the reads give 4096, 4096, 1808 and 0 frames without a
    // reallocation.
    values.reserve(size_t(std::clamp<int64_t>(_frames, 0, mostReserved) + blockFrames) * _channels);
    for (int frames = 1; frames;) {
        const size_t before = values.size();
        values.resize(before + size_t(blockFrames) * _channels);
        frames = read(&values[before], blockFrames);
        values.resize(before + size_t(frames) * _channels);
    }
    values.shrink_to_fit();
    return samples;
}

} // namespace audio
