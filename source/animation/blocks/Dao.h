#pragma once

#include "animation/blocks/Block.h"

#include <fstream>

namespace KBF {

/// Reads and writes one block file ("data access object"). It is the file's root block itself.
///
/// Reading can be lazy: `loadHeader` leaves the reader just behind the root's header, from where a walk makes only
/// the blocks that somebody asks for. Made closed, with a name.
class Dao : public BlockMappedGroup {
public:
    static constexpr uint8_t MODE_READ = 0;
    static constexpr uint8_t MODE_WRITE = 1;

    explicit Dao(std::string name) : _name(std::move(name)) {}

    virtual bool open(uint8_t mode);
    virtual void close();
    virtual bool loadHeader();
    /// Reads the whole tree.
    virtual bool load();
    virtual bool save();
    virtual FileReader& getIStream() { return _reader; }
    virtual std::ofstream& getOStream() { return _stream; }
    /// For the next `open`.
    virtual void setName(const std::string& name) { _name = name; }
    /// The first block of the top level with this type and id, or a new one there. Null for an unknown type.
    virtual Block* getBlockById(uint8_t type, uint8_t id);
    virtual std::unique_ptr<Block> createBlockByType(uint8_t type);

    void addChunk(std::unique_ptr<Block> block) { addBlock(std::move(block)); }
    /// Whether the root's offsets have the digest that the file says.
    bool verifyHash() const;

private:
    bool _isOpen = false;
    std::string _name;
    FileReader _reader;
    std::ofstream _stream;
    uint32_t _prelude[2] = {10, 0};
};

} // namespace KBF
