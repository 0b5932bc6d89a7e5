/*
 * Reads an animation file block by block into lists and answers questions about them. `open` walks
 * the outer blocks and `readBlock` hands each to the reader for its id; groups are walked by an
 * iterator of their own on the same stream. For the frames only the map is read at this time, and
 * `seekToFrame` later uses it to move the stream. The pointers that the lookups return lead into
 * this object's own containers, so they must not be used after it is gone.
 */
#include "animation/Dao.h"

#include "animation/blocks/BlockGroupIterator.h"
#include "platform/package/Files.h"
#include "platform/package/Log.h"

#include <algorithm>

namespace DUD {

using KBF::BlockGroupIterator;
using KBF::DataProvider;

namespace {

// The order is the file format: each name stands for its block's number, from `MetaData` as 0 to
// `Bounds` as 9. A new id may only be added at the end.
enum Id : uint8_t { MetaData, Textures, Colours, Polygons, Frames, Matrices, AnimSets, ColourData, LayerSets, Bounds };

void require(bool condition)
{
    if (!condition)
        throw Exception(Exception::Damaged);
}

KBF::BlockGroup& asGroup(KBF::Block& block)
{
    // The static cast checks nothing itself. The flag in the block's head has to vouch for the
    // type first, and a block without it counts as damaged.
    require(block.getHead().isGroup());
    return static_cast<KBF::BlockGroup&>(block);
}

KBF::BlockMappedGroup& asMapped(KBF::Block& block)
{
    require(block.getHead().isMapped());
    return static_cast<KBF::BlockMappedGroup&>(block);
}

} // namespace

bool Dao::open()
{
    std::string path = pelio2d::Files::readerPath(_fileName);
    pelio2d::logLine("myfilename:%s", path.c_str());
    setName(path);
    if (!loadHeader())
        throw Exception(Exception::CannotOpen);

    try {
        for (BlockGroupIterator block(getIStream(), *this); !block.eob(); ++block)
            readBlock(*block);
    } catch (const KBF::Exception& error) {
        // Damage found by the block reader becomes this namespace's exception, so callers see one
        // kind for it. Other errors of the reader pass through unchanged.
        if (error.getCode() == KBF::Exception::Damaged)
            throw Exception(Exception::Damaged);
        throw;
    }
    return true;
}

void Dao::readBlock(KBF::Block& block)
{
    const KBF::Header& header = block.getHead();
    // A block with an id not listed here matches no case and is passed over without an error.
    switch (header.id) {
    case MetaData:
        return read(_fileHeader);
    case Textures:
        return readTextures(block);
    case Colours:
        return readPalette(header.size);
    case Polygons:
        return readPolygons(block);
    case Frames:
        _frames = &asMapped(block);
        return _frames->readMap(getIStream());
    case Matrices:
        // The division rounds down, so bytes that do not fill a whole matrix are left unread.
        _matrices = DataProvider::readList<mat4>(getIStream(), header.size / sizeof(mat4));
        return;
    case AnimSets:
        return readAnimSets(block);
    case ColourData:
        return readColorData(block);
    case LayerSets:
        return readVisibilitySets(block);
    case Bounds:
        return readBounds();
    }
}

void Dao::readTextures(KBF::Block& block)
{
    KBF::BlockMappedGroup& group = asMapped(block);
    for (BlockGroupIterator child(getIStream(), group); !child.eob() && !group.getMap().empty(); ++child) {
        TextureDef texture;
        read(texture.width);
        read(texture.height);
        // The first factor makes the product 64 bits wide: 40,000 by 40,000 pixels take
        // 6,400,000,000 bytes, which would wrap in 32 bits. The size is compared with what the
        // stream has left before a list of that length is made.
        uint64_t size = uint64_t(4) * texture.width * texture.height;
        require(size <= getIStream().left());
        texture.pixels = DataProvider::readList<unsigned char>(getIStream(), uint32_t(size));
        _textures.push_back(std::move(texture));
    }
}

void Dao::readPalette(uint32_t size)
{
    _colorsCount = size / sizeof(RGBA);
    _palette = DataProvider::readList<RGBA>(getIStream(), _colorsCount);
    for (RGBA& colour : _palette) {
        // Colours are multiplied by their alpha once, on loading. A channel of 200 with an alpha
        // of 128 becomes 100, the fraction being cut off.
        double alpha = colour.a / 255.0;
        for (uint8_t* channel : {&colour.r, &colour.g, &colour.b})
            *channel = uint8_t(*channel * alpha);
    }
}

void Dao::readPolygons(KBF::Block& block)
{
    KBF::BlockMappedGroup& group = asMapped(block);
    for (BlockGroupIterator child(getIStream(), group); !child.eob() && !group.getMap().empty(); ++child) {
        uint32_t count;
        read(count);
        _polygons.push_back({DataProvider::readList<sVec2>(getIStream(), count)});
    }
}

void Dao::readAnimSets(KBF::Block& block)
{
    // A range takes 4 bytes in the file and may stand for 65,536 frames in memory.
    uint32_t allFrames = 0;
    for (BlockGroupIterator child(getIStream(), asGroup(block)); !child.eob(); ++child) {
        std::string name = DataProvider::readText(getIStream());
        AnimSet set;
        uint16_t count;
        for (read(count); count; --count) {
            uint16_t range[2];
            read(range, 2);
            set.addPart({range[0], range[1]});
        }
        // The sum cannot wrap. `addPart` holds one set to `longest`, and the total is checked
        // after each set, so it is at most twice that when compared.
        allFrames += set.getFramesCount();
        require(allFrames <= AnimSet::longest);
        _animSets.emplace(name, std::move(set));
    }
}

void Dao::readColorData(KBF::Block& block)
{
    for (BlockGroupIterator child(getIStream(), asGroup(block)); !child.eob(); ++child) {
        std::string name = DataProvider::readText(getIStream());
        // The file gives no count here; it follows from the bytes left after the name.
        // `_colorsCount` ends up as that of the palette read last, which `lengthOfPalette` falls
        // back on.
        _colorsCount = getIStream().left() / sizeof(RGBA);
        _colorData.emplace(name, DataProvider::readList<RGBA>(getIStream(), _colorsCount));
    }
}

void Dao::readVisibilitySets(KBF::Block& block)
{
    for (BlockGroupIterator child(getIStream(), asGroup(block)); !child.eob(); ++child) {
        std::string name = DataProvider::readText(getIStream());
        VisibilitySet set(name);
        uint16_t count;
        for (read(count); count; --count) {
            std::string layer = DataProvider::readText(getIStream());
            uint8_t visible;
            // Each layer is a name followed by one byte, and any value but 0 makes it visible.
            read(visible);
            set.setVisibility(layer, visible != 0);
        }
        _visibilitySets.emplace(name, std::move(set));
    }
}

void Dao::readBounds()
{
    read(_boundingSize);
    // The count comes from the file header, so the `MetaData` block has to be read before this
    // one. `Core::checkFile` refuses a file that ends up with fewer offsets than frames.
    _boundingOffsets = DataProvider::readList<vec2>(getIStream(), _fileHeader.frameCount);
}

void Dao::seekToFrame(uint32_t frame)
{
    uint32_t count = _fileHeader.frameCount;
    if (frame >= count)
        pelio2d::logWarning("DUD Warning: %d", Exception::Missing);
    // A frame past the end goes to the last one after the warning. `Core` relies on this when it
    // passes `AnimSet::noFrame`. A count of 0 is caught, as `count - 1` would wrap.
    if (_frames)
        _frames->seekTo(getIStream(), std::min(frame, count ? count - 1 : 0));
}

RGBA* Dao::getColorDataByName(const std::string& name)
{
    // An empty name and an unknown one both lead to the file's main palette, so the caller cannot
    // tell them apart.
    auto found = name.empty() ? _colorData.end() : _colorData.find(name);
    return (found == _colorData.end() ? _palette : found->second).data();
}

uint32_t Dao::lengthOfPalette(const RGBA* colours) const
{
    // Palettes are told apart by address, not by content. An array of the caller's own matches
    // none of them and is taken to have `_colorsCount` entries.
    if (colours == _palette.data())
        return uint32_t(_palette.size());
    for (auto& [name, palette] : _colorData)
        if (colours == palette.data())
            return uint32_t(palette.size());
    return _colorsCount;
}

AnimSet* Dao::getAnimSetByName(const std::string& name)
{
    auto found = _animSets.find(name);
    // Null is no error here: `Core` answers it with its default set, the whole file.
    return found == _animSets.end() ? nullptr : &found->second;
}

VisibilitySet* Dao::getVisibilitySetByName(const std::string& name)
{
    auto found = _visibilitySets.find(name);
    return found == _visibilitySets.end() ? nullptr : &found->second;
}

} // namespace DUD
