#pragma once

#include "animation/blocks/FileReader.h"
#include "animation/shaders/GLPFile.h"

namespace DUD::GLP {

/// A shader program file as the animation player reads it.
class Dao : public GLPFile {
public:
    const std::string& getDxBytecode() const { return _directX; }

private:
    bool openBytes(const std::string& path) override { return _reader.open(path); }
    bool readBytes(void* buffer, uint32_t count) override { return _reader.read(buffer, count); }
    void closeBytes() override { _reader.close(); }

    KBF::FileReader _reader;
};

} // namespace DUD::GLP
