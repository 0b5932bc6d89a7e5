/*
 * Reads, writes and copies a tree of blocks. Reading goes from the top down: a header's type
 * chooses the class in getBlockByHeader, and a group reads its children through a
 * BlockGroupIterator. Writing needs the sizes first, so serialize calls getSize, which adds them
 * up from the leaves and stores them in the headers. The size of a group or data block leaves out
 * its own header.
 */
#include "animation/blocks/Block.h"

#include "animation/blocks/BlockGroupIterator.h"
#include "animation/blocks/DataProvider.h"
#include "animation/blocks/SHA256.h"

namespace KBF {

void Header::read(FileReader& reader)
{
    DataProvider::read(reader, size);
    DataProvider::read(reader, type);
    DataProvider::read(reader, id);
}

void Header::write(std::ostream& stream) const
{
    DataProvider::write(stream, size);
    DataProvider::write(stream, type);
    DataProvider::write(stream, id);
}

std::unique_ptr<Block> Block::copy() const
{
    auto block = std::make_unique<Block>();
    block->_header = _header;
    return block;
}

void Block::serialize(std::ostream& stream)
{
    _header.write(stream);
}

void Block::deserialize(FileReader& reader, bool readHeader)
{
    if (readHeader)
        _header.read(reader);
}

// Appends size bytes and returns the start of the new part, which is sure to stay valid only until
// the data grows again.
unsigned char* BlockData::addData(uint32_t size)
{
    size_t before = _data.size();
    _data.resize(before + size);
    return _data.data() + before;
}

std::unique_ptr<Block> BlockData::copy() const
{
    auto block = std::make_unique<BlockData>();
    block->_header = _header;
    block->_data = _data;
    return block;
}

void BlockData::setHeader(const Header& header)
{
    Block::setHeader(header);
    resize(header.size);
}

uint32_t BlockData::getSize()
{
    return _header.size = uint32_t(_data.size());
}

void BlockData::serialize(std::ostream& stream)
{
    getSize();
    Block::serialize(stream);
    DataProvider::write(stream, _data.data(), _header.size);
}

void BlockData::deserialize(FileReader& reader, bool readHeader)
{
    Block::deserialize(reader, readHeader);
    _data = DataProvider::readList<unsigned char>(reader, _header.size);
}

void BlockGroup::copyTo(BlockGroup& group) const
{
    group._header = _header;
    group._header.size = 0;
    for (const auto& block : _blocks)
        group.addBlock(block->copy());
}

std::unique_ptr<Block> BlockGroup::copy() const
{
    auto group = std::make_unique<BlockGroup>();
    copyTo(*group);
    return group;
}

uint32_t BlockGroup::getSize()
{
    _header.size = 0;
    // Two data blocks of 10 and 6 bytes give 16 plus two headers.
    for (const auto& block : _blocks)
        _header.size += Header::storedSize + block->getSize();
    return _header.size;
}

void BlockGroup::serialize(std::ostream& stream)
{
    getSize();
    _header.write(stream);
    serializeBlocks(stream);
}

void BlockGroup::serializeBlocks(std::ostream& stream)
{
    for (const auto& block : _blocks)
        block->serialize(stream);
}

void BlockGroup::deserialize(FileReader& reader, bool readHeader)
{
    Block::deserialize(reader, readHeader);
    for (BlockGroupIterator child(reader, *this); !child.eob(); ++child)
        child->deserialize(reader, false);
}

void BlockMappedGroup::readMap(FileReader& reader)
{
    readHash(reader);
    uint32_t count;
    DataProvider::read(reader, count);
    _map = DataProvider::readList<uint32_t>(reader, count);
    // The map's offsets count from here, behind the map itself.
    _dataStart = reader.tellg();
    // Type 5 has a hash in front: the stored one goes to _readHash, the one calculated from the
    // map to _hash.
    if (_header.type == 5)
        _hash = SHA256()(_map.data(), count * sizeof(uint32_t));
}

void BlockMappedGroup::writeMap(std::ostream& stream)
{
    writeHash(stream);
    DataProvider::write(stream, uint32_t(_map.size()));
    DataProvider::write(stream, _map.data(), uint32_t(_map.size()));
}

void BlockMappedGroup::readHash(FileReader& reader)
{
    if (_header.type != 5)
        return;
    // SHA-256 gives 32 bytes, written as two hexadecimal digits each.
    _readHash.resize(64);
    DataProvider::read(reader, _readHash.data(), 64);
}

void BlockMappedGroup::writeHash(std::ostream& stream)
{
    if (_header.type != 5)
        return;
    _hash = SHA256()(_map.data(), uint32_t(_map.size() * sizeof(uint32_t)));
    DataProvider::write(stream, _hash.data(), 64);
}

bool BlockMappedGroup::seekTo(FileReader& reader, uint32_t index)
{
    // An index past the end leaves the reader where it is. With 5 entries and index 2, 3 blocks
    // are left.
    if (index >= _map.size())
        return false;
    reader.seekg(_dataStart + _map[index]);
    _blocksLeft = uint32_t(_map.size()) - index;
    return true;
}

std::unique_ptr<Block> BlockMappedGroup::copy() const
{
    auto group = std::make_unique<BlockMappedGroup>();
    copyTo(*group);
    // _dataStart and the hashes describe the place read from, so they aren't copied; the map is
    // made anew from the copied blocks.
    group->rebuildMap();
    return group;
}

uint32_t BlockMappedGroup::getSize()
{
    BlockGroup::getSize();
    // With three blocks, type 5 adds 4 + 12 + 64 = 80 bytes to the plain group's size, and type 2
    // only 16.
    return _header.size += 4 + 4 * uint32_t(_blocks.size()) + (_header.type == 5 ? 64 : 0);
}

void BlockMappedGroup::rebuildMap()
{
    _map.clear();
    uint32_t offset = 0;
    for (const auto& block : _blocks) {
        // Offsets lead to a child's header: with children of 10 and 6 bytes they are 0 and 10 plus
        // one header.
        _map.push_back(offset);
        offset += Header::storedSize + block->getSize();
    }
}

void BlockMappedGroup::serialize(std::ostream& stream)
{
    // Comes first, because blocks may have changed since the map was read, and getSize counts the
    // blocks while writeMap writes the map.
    rebuildMap();
    getSize();
    _header.write(stream);
    writeMap(stream);
    serializeBlocks(stream);
}

void BlockNamedGroup::readName(FileReader& reader)
{
    _name = DataProvider::readText(reader);
}

void BlockNamedGroup::writeName(std::ostream& stream)
{
    DataProvider::write(stream, uint16_t(_name.size()));
    DataProvider::write(stream, _name.data(), uint16_t(_name.size()));
}

std::unique_ptr<Block> BlockNamedGroup::copy() const
{
    auto group = std::make_unique<BlockNamedGroup>();
    copyTo(*group);
    group->_name = _name;
    return group;
}

uint32_t BlockNamedGroup::getSize()
{
    BlockGroup::getSize();
    // Cast as in writeName, so the size agrees with the bytes written.
    return _header.size += 2 + uint16_t(_name.size());
}

void BlockNamedGroup::serialize(std::ostream& stream)
{
    getSize();
    _header.write(stream);
    writeName(stream);
    serializeBlocks(stream);
}

// Types 2 and 5 share a class, which looks at the type again for its hash. An unknown type gives
// null, so the caller has to check.
std::unique_ptr<Block> BlockProvider::getBlockByHeader(const Header& header)
{
    std::unique_ptr<Block> block;
    switch (header.type) {
    case 1:
        block = std::make_unique<BlockGroup>();
        break;
    case 2:
    case 5:
        block = std::make_unique<BlockMappedGroup>();
        break;
    case 3:
        block = std::make_unique<BlockNamedGroup>();
        break;
    case 4:
        block = std::make_unique<BlockData>();
        break;
    default:
        return nullptr;
    }
    block->setHeader(header);
    return block;
}

} // namespace KBF
