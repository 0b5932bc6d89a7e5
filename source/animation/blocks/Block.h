#pragma once

#include "animation/blocks/FileReader.h"

#include <cstdint>
#include <memory>
#include <ostream>
#include <string>
#include <vector>

/// Block files: a prelude of two words, then one root block, which is a mapped group.
///
/// Every block is a header of 6 bytes and its payload. All numbers are little-endian, without gaps.
///
///     u32 payload size    what follows the header, children included
///     u8  type
///     u8  id              chosen by the format that is built on this one
///
///     type 1  group           the children
///     type 2  mapped group    u32 count; count u32 offsets; the children. An offset counts from the first child.
///     type 3  named group     u16 length; the name; the children
///     type 4  data            raw bytes
///     type 5  mapped group    64 hexadecimal digits, the SHA-256 of the offsets; then as type 2
namespace KBF {

struct Header {
    uint32_t size = 0;
    uint8_t type = 0;
    uint8_t id = 0;

    static constexpr uint32_t storedSize = 6;
    void read(FileReader& reader);
    void write(std::ostream& stream) const;
    bool isMapped() const { return type == 2 || type == 5; }
    bool isNamed() const { return type == 3; }
    bool isGroup() const { return type == 1 || isMapped() || isNamed(); }
};

class Serializable {
public:
    virtual void serialize(std::ostream& stream) {}
    virtual void deserialize(FileReader& reader, bool readHeader) {}

protected:
    ~Serializable() = default;
};

class Block : public Serializable {
public:
    Block() = default;
    Block(const Block&) = delete;
    Block& operator=(const Block&) = delete;
    virtual ~Block() = default;

    virtual std::unique_ptr<Block> copy() const;
    virtual void setHeader(const Header& header) { _header = header; }
    virtual Header& getHead() { return _header; }
    const Header& getHead() const { return _header; }
    /// Computes the payload size, from the innermost blocks outwards, and keeps it in the header.
    virtual uint32_t getSize() { return _header.size; }

    void serialize(std::ostream& stream) override;
    void deserialize(FileReader& reader, bool readHeader) override;

protected:
    explicit Block(uint8_t type) { _header.type = type; }

    Header _header;
};

class BlockData : public Block {
public:
    BlockData() : Block(4) {}

    void resize(uint32_t size) { _data.resize(size); }
    /// Grows by this many bytes, and answers the first of them.
    unsigned char* addData(uint32_t size);
    /// Null when there is none.
    unsigned char* getData() { return _data.empty() ? nullptr : _data.data(); }

    std::unique_ptr<Block> copy() const override;
    void setHeader(const Header& header) override;
    uint32_t getSize() override;
    void serialize(std::ostream& stream) override;
    void deserialize(FileReader& reader, bool readHeader) override;

private:
    std::vector<unsigned char> _data;
};

class BlockGroup : public Block {
public:
    using Blocks = std::vector<std::unique_ptr<Block>>;

    BlockGroup() : Block(1) {}

    void addBlock(std::unique_ptr<Block> block) { _blocks.push_back(std::move(block)); }
    virtual const Blocks& getBlocks() const { return _blocks; }
    virtual void clear() { _blocks.clear(); }

    std::unique_ptr<Block> copy() const override;
    uint32_t getSize() override;
    void serialize(std::ostream& stream) override;
    void deserialize(FileReader& reader, bool readHeader) override;

protected:
    explicit BlockGroup(uint8_t type) : Block(type) {}
    void copyTo(BlockGroup& group) const;
    void serializeBlocks(std::ostream& stream);

    Blocks _blocks;
};

class BlockMappedGroup : public BlockGroup {
public:
    BlockMappedGroup() : BlockGroup(2) {}

    virtual void readMap(FileReader& reader);
    virtual void writeMap(std::ostream& stream);
    virtual void readHash(FileReader& reader);
    virtual void writeHash(std::ostream& stream);
    /// Goes to the header of that child. False without a move when there is none.
    virtual bool seekTo(FileReader& reader, uint32_t index);
    virtual const std::vector<uint32_t>& getMap() const { return _map; }
    /// Children from the one sought last to the end.
    virtual uint32_t getBlocksLeft() const { return _blocksLeft; }
    /// Computed from the offsets, and read from the file. Nobody compares them unasked.
    virtual const std::string& getHash() const { return _hash; }
    virtual const std::string& getReadedHash() const { return _readHash; }

    std::unique_ptr<Block> copy() const override;
    uint32_t getSize() override;
    void serialize(std::ostream& stream) override;

private:
    void rebuildMap();

    std::vector<uint32_t> _map;
    uint32_t _dataStart = 0, _blocksLeft = 0;
    std::string _readHash, _hash;
};

class BlockNamedGroup : public BlockGroup {
public:
    BlockNamedGroup() : BlockGroup(3) {}

    virtual void setName(const std::string& name) { _name = name; }
    virtual const std::string& getName() const { return _name; }
    virtual void readName(FileReader& reader);
    virtual void writeName(std::ostream& stream);

    std::unique_ptr<Block> copy() const override;
    uint32_t getSize() override;
    void serialize(std::ostream& stream) override;

private:
    std::string _name;
};

struct BlockProvider {
    /// Null for a type that no child has.
    static std::unique_ptr<Block> getBlockByHeader(const Header& header);
};

} // namespace KBF
