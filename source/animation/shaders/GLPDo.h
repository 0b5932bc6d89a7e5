#pragma once

#include "animation/blocks/FileReader.h"
#include "animation/shaders/GLPFile.h"

/// A shader program file as the engine's nodes read it.
class GLPDo : public GLPFile {
private:
    bool openBytes(const std::string& path) override { return _reader.open(path); }
    bool readBytes(void* buffer, uint32_t count) override { return _reader.read(buffer, count); }
    void closeBytes() override { _reader.close(); }

    KBF::FileReader _reader;
};
