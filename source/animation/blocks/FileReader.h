#pragma once

#include "platform/package/Asset.h"

#include <array>
#include <cstdint>
#include <memory>
#include <string>

namespace KBF {

/// Reads a plain file, else a file of the application package.
///
/// Everybody who reads one file shares its position, so walks through its blocks are strictly nested. Each walk
/// narrows the reader to the block that it is in: what a damaged file says about sizes can then lead nobody out of
/// that block, nor make anybody reserve more memory than the file is long.
class FileReader {
public:
    FileReader() = default;
    FileReader(const FileReader&) = delete;
    FileReader& operator=(const FileReader&) = delete;

    bool open(const std::string& path);
    void close();
    explicit operator bool() const { return _source != nullptr; }

    void seekg(uint32_t position) { _position = position; }
    uint32_t tellg() const { return _position; }
    /// The position moves by the whole length in any case. False when there was less to read: the rest is then zero.
    bool read(void* buffer, uint32_t length);

    /// Bytes from here to the end of the innermost block that is being walked, or of the file.
    uint32_t left() const { return _position < _end ? _end - _position : 0; }

private:
    friend class GroupWalk;

    bool fetch(void* buffer, uint32_t length);

    std::unique_ptr<pelio2d::Asset> _source;
    uint32_t _position = 0, _end = 0;
    /// Groups that are being walked, one inside the other.
    unsigned _depth = 0;
    /// A frame is read in many small steps: this is the piece of the file around them.
    std::array<unsigned char, 16384> _piece;
    uint32_t _pieceStart = 0, _pieceEnd = 0;
};

} // namespace KBF
