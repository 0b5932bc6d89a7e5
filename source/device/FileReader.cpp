/*
 * Reads from a plain file if the path opens as one, or else from a package asset. At most one of
 * the two is held, and the other methods choose by whether `file` is set. For an asset, the place
 * and the length are tracked here. Reading and seeking need a reader that has opened.
 */
#include "device/FileReader.h"

#include "platform/package/Log.h"
#include "platform/package/Package.h"

#include <algorithm>

namespace zu {

bool FileReader::open(const std::string& path)
{
    close();
    file.reset(std::fopen(path.c_str(), "rbe"));
    if (file) {
        pelio2d::logLine("Opened %s as file", path.c_str());
        return true;
    }
    pelio2d::logLine("Trying to open %s as asset", path.c_str());
    asset = pelio2d::Package::open(path);
    position = 0;
    length = asset ? int32_t(asset->length()) : 0;
    return opened();
}

void FileReader::close()
{
    file.reset();
    asset.reset();
}

int32_t FileReader::read(void* buffer, uint32_t count)
{
    if (file)
        return int32_t(std::fread(buffer, 1, count, file.get()));
    const auto taken = int32_t(std::max<int64_t>(0, asset->read(buffer, count)));
    position += taken;
    return taken;
}

void FileReader::seekg(uint32_t offset, int origin)
{
    // Large values wrap to negative ones: 4294967292 becomes -4, four bytes back.
    const auto distance = int32_t(offset);
    const int from = origin == 0 ? SEEK_SET : origin == 1 ? SEEK_CUR : SEEK_END;
    if (file)
        std::fseek(file.get(), distance, from);
    else if (const auto place = asset->seek(distance, from); place >= 0)
        position = int32_t(place);
}

void FileReader::seekToEnd()
{
    seekg(0, SEEK_END);
}

int32_t FileReader::tellg() const
{
    return file ? int32_t(std::ftell(file.get())) : position;
}

bool FileReader::eof() const
{
    // A plain file reports its end after a read has run into it, an asset as soon as its last byte
    // is read.
    return file ? std::feof(file.get()) != 0 : position >= length;
}

} // namespace zu
