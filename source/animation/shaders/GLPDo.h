/*
 * Feeds the file parser from the engine's file reader, with a new reader for each opening; reading
 * and closing need that opening first.
 */
#pragma once

#include "animation/shaders/GLPFile.h"
#include "device/FileReader.h"

#include <memory>

/// A shader program file as the engine's nodes read it.
class GLPDo : public GLPFile {
private:
    bool openBytes(const std::string& path) override
    {
        _reader = std::make_unique<zu::FileReader>(path);
        return _reader->opened();
    }
    // A short read counts as failure.
    bool readBytes(void* buffer, uint32_t count) override { return _reader->read(buffer, count) == int(count); }
    void closeBytes() override { _reader->close(); }

    std::unique_ptr<zu::FileReader> _reader;
};
