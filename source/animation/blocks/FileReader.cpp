/*
 * Serves reads from a buffered piece of the file, so that many small reads cost few calls to the
 * source. `open` tries the path as a plain file and then in the package. `read` cuts a request at
 * the end of the block being walked; `fetch` copies from the piece and refills it where the
 * position has left it.
 */
#include "animation/blocks/FileReader.h"

#include "platform/package/Log.h"
#include "platform/package/Package.h"

#include <algorithm>
#include <cstring>
#include <fcntl.h>
#include <limits>
#include <sys/stat.h>
#include <unistd.h>

namespace KBF {

using pelio2d::Asset;
using pelio2d::logError;
using pelio2d::logLine;

namespace {

std::unique_ptr<Asset> openPlainFile(const std::string& path)
{
    // Without O_NONBLOCK, opening a pipe would wait for a writer.
    int descriptor = ::open(path.c_str(), O_RDONLY | O_CLOEXEC | O_NONBLOCK);
    if (descriptor < 0)
        return nullptr;
    // Folders open too, and pipes never end.
    struct stat status;
    if (fstat(descriptor, &status) == 0 && S_ISREG(status.st_mode))
        return std::make_unique<Asset>(descriptor, status.st_size);
    ::close(descriptor);
    return nullptr;
}

} // namespace

bool FileReader::open(const std::string& path)
{
    close();
    logLine("A_FileReader::open %s", path.c_str());
    _source = openPlainFile(path);
    if (!_source) {
        logLine("B_FileReader::open %s", path.c_str());
        _source = pelio2d::Package::open(path);
    }
    if (!_source) {
        logError("FileReader::open false2");
        return false;
    }
    _end = uint32_t(std::clamp<int64_t>(_source->length(), 0, std::numeric_limits<uint32_t>::max()));
    return true;
}

void FileReader::close()
{
    _source = nullptr;
    _position = _end = _pieceStart = _pieceEnd = 0;
    _depth = 0;
}

bool FileReader::read(void* buffer, uint32_t length)
{
    // With 10 bytes left and 16 wanted, 10 are fetched, 6 are zeroed, the position moves by 16 and
    // the answer is false. A closed reader has 0 left, so `fetch` doesn't touch the missing
    // source.
    uint32_t there = std::min(length, left());
    bool whole = fetch(buffer, there) && there == length;
    if (there < length)
        std::memset(static_cast<unsigned char*>(buffer) + there, 0, length - there);
    _position += length;
    return whole;
}

bool FileReader::fetch(void* buffer, uint32_t length)
{
    auto* to = static_cast<unsigned char*>(buffer);
    for (uint32_t from = _position; length;) {
        // A request may span pieces: 8 bytes at 16380, with the piece from 0 to 16384, take 4 here
        // and then load a piece from 16384.
        if (from >= _pieceStart && from < _pieceEnd) {
            uint32_t count = std::min(length, _pieceEnd - from);
            std::memcpy(to, &_piece[from - _pieceStart], count);
            to += count;
            from += count;
            length -= count;
            continue;
        }
        int64_t got = _source->seek(from, SEEK_SET) == from ? _source->read(_piece.data(), _piece.size()) : 0;
        if (got <= 0) {
            std::memset(to, 0, length);
            return false;
        }
        _pieceStart = from;
        _pieceEnd = from + uint32_t(got);
    }
    return true;
}

} // namespace KBF
