#pragma once

#include "animation/AnimSet.h"
#include "animation/Exception.h"
#include "animation/VisibilitySet.h"
#include "animation/blocks/Dao.h"
#include "animation/blocks/DataProvider.h"
#include "animation/math/Matrices.h"

#include <map>
#include <string>
#include <vector>

namespace DUD {

struct TextureDef {
    uint16_t width = 0, height = 0;
    /// Red, green, blue and alpha, from the first row on.
    std::vector<unsigned char> pixels;
};

/// A triangle strip, in twentieths of a pixel with y down.
struct PolygonDef {
    std::vector<sVec2> points;
};

struct FileHeader {
    uint16_t reserved0 = 0;
    uint16_t frameCount = 0;
    /// The stage, in pixels.
    uint16_t width = 0, height = 0;
    uint16_t framesPerSecond = 0;
    uint16_t reserved5 = 0;
};
static_assert(sizeof(FileHeader) == 12);

/// One animation file: a block file whose top-level blocks say by their id what they hold.
///
///     0 data     FileHeader
///     1 mapped   textures: u16 width, u16 height, width * height * 4 bytes
///     2 data     main palette: r, g, b, a; multiplied by alpha while it is read
///     3 mapped   polygons: u32 count, count points of s16 x, s16 y
///     4 mapped   frames, which the processor interprets
///     5 data     matrices of 16 floats
///     6 group    frame sets: name, u16 count, count ranges of u16 first, u16 last
///     7 group    named palettes: name, colours as they are to the end of the block
///     8 group    layer sets: name, u16 count, count times name and u8 visible
///     9 data     2 floats of bounding size, then 2 floats of offset a frame; comes behind the header
///
/// A name is u16 length and its bytes; the first of two equal ones counts. The tables are read once. Of the frames only
/// the places are kept, and each is read when it is shown: a long film costs no more memory than a short one.
///
/// Whatever a file claims about itself is held against what it has; the getters throw for an index outside their
/// table.
class Dao : public KBF::Dao {
public:
    explicit Dao(const std::string& name) : KBF::Dao(name), _fileName(name) {}

    using KBF::Dao::open;
    /// True, or an exception.
    bool open();
    /// The reader then stands at the header of that frame's block. Past the last frame it takes that, with a warning.
    void seekToFrame(uint32_t frame);

    const FileHeader& getFileHeader() const { return _fileHeader; }
    const std::string& getFilename() const { return _fileName; }
    /// Null when the file has none.
    KBF::BlockMappedGroup* getFrames() const { return _frames; }

    const TextureDef& getTextureByIndex(uint32_t index) const { return at(_textures, index); }
    const PolygonDef& getPolygonByIndex(uint16_t index) const { return at(_polygons, index); }
    const RGBA& getColorByIndex(uint32_t index) const { return at(_palette, index); }
    const mat4& getMatrixByIndex(uint16_t index) const { return at(_matrices, index); }
    const vec2& getBoundingSize() const { return _boundingSize; }
    const vec2& getBoundingOffset(uint32_t frame) const { return _boundingOffsets.at(frame); }
    uint32_t getBoundingOffsetsCount() const { return uint32_t(_boundingOffsets.size()); }

    /// Of the colours that were read last.
    uint32_t getColorsCount() const { return _colorsCount; }
    /// The main palette for a name that is empty or unknown.
    RGBA* getColorDataByName(const std::string& name);
    /// How many colours lie behind this pointer. A caller's own palette counts as long as `getColorsCount` says.
    uint32_t lengthOfPalette(const RGBA* colours) const;
    /// Null for an unknown name.
    AnimSet* getAnimSetByName(const std::string& name);
    VisibilitySet* getVisibilitySetByName(const std::string& name);

    /// What a frame is read with. Throws at the end of the block.
    template <class Record>
    void read(Record& record)
    {
        KBF::DataProvider::read(getIStream(), record);
    }
    template <class Record>
    void read(Record* records, uint32_t count)
    {
        KBF::DataProvider::read(getIStream(), records, count);
    }

private:
    template <class Table>
    static const typename Table::value_type& at(const Table& table, uint32_t index)
    {
        if (index >= table.size())
            throw Exception(Exception::BadFrame);
        return table[index];
    }

    void readBlock(KBF::Block& block);
    void readTextures(KBF::Block& group);
    void readPalette(uint32_t size);
    void readPolygons(KBF::Block& group);
    void readAnimSets(KBF::Block& group);
    void readColorData(KBF::Block& group);
    void readVisibilitySets(KBF::Block& group);
    void readBounds();

    std::string _fileName;
    KBF::BlockMappedGroup* _frames = nullptr;
    FileHeader _fileHeader;
    vec2 _boundingSize;
    std::vector<vec2> _boundingOffsets;
    std::vector<RGBA> _palette;
    uint32_t _colorsCount = 0;
    std::vector<mat4> _matrices;
    std::vector<TextureDef> _textures;
    std::vector<PolygonDef> _polygons;
    std::map<std::string, AnimSet> _animSets;
    std::map<std::string, std::vector<RGBA>> _colorData;
    std::map<std::string, VisibilitySet> _visibilitySets;
};

} // namespace DUD
