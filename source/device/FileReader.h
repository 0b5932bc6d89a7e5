#pragma once

#include "platform/package/Asset.h"

#include <cstdint>
#include <cstdio>
#include <memory>
#include <string>

namespace zu {

/// Reads one file, wherever it lies: a plain file on the device, or else a file of the package.
///
/// Names in the package are relative to its asset folder, so a full path loses its leading "assets/" first. A reader
/// serves one file; when it did not open, `open` may be tried again. Use it on one thread at a time.
class FileReader {
public:
    /// Opens; ask `opened` whether it did.
    explicit FileReader(const std::string& path) { open(path); }

    bool open(const std::string& path);
    bool opened() const { return file || asset; }
    void close();

    /// The number of bytes read; 0 at the end and after an error.
    int32_t read(void* buffer, uint32_t count);
    /// Origin 0 is the start, 1 the present place, another the end. The offset may hold a negative number.
    void seekg(uint32_t offset, int origin);
    void seekToEnd();
    int32_t tellg() const;
    bool eof() const;

private:
    struct Close {
        void operator()(std::FILE* file) const { std::fclose(file); }
    };
    std::unique_ptr<std::FILE, Close> file;

    std::unique_ptr<pelio2d::Asset> asset;
    int32_t position = 0;
    int32_t length = 0;
};

} // namespace zu
