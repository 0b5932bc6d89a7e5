/*
 * Opens a block file and reads or writes its tree, with itself as the root. `loadHeader`, `load`
 * and `save` open the file when it is closed; an open one goes on from where it stands, without
 * rewinding. `close` therefore belongs between one pass and the next.
 */
#include "animation/blocks/Dao.h"

#include "animation/blocks/DataProvider.h"

namespace KBF {

bool Dao::open(uint8_t mode)
{
    if (mode == MODE_WRITE) {
        _stream.open(_name, std::ios::binary | std::ios::trunc);
        if (!_stream)
            return false;
        DataProvider::write(_stream, _prelude, 2);
    } else {
        if (!_reader.open(_name))
            return false;
        _reader.read(_prelude, sizeof(_prelude));
    }
    return _isOpen = true;
}

void Dao::close()
{
    _isOpen = false;
    if (_stream.is_open())
        _stream.close();
    _reader.close();
}

bool Dao::loadHeader()
{
    if (!_isOpen && !open(MODE_READ))
        return false;
    if (_reader.left() < Header::storedSize)
        return false;
    _header.read(_reader);
    return true;
}

bool Dao::load()
{
    if (!_isOpen && !open(MODE_READ))
        return false;
    // Expects the root's header at the reader's position, which `loadHeader` would have passed
    // already.
    deserialize(_reader, true);
    return true;
}

bool Dao::save()
{
    if (!_isOpen && !open(MODE_WRITE))
        return false;
    serialize(_stream);
    // A full disk shows only when the last bytes leave.
    _stream.flush();
    return _stream.good();
}

Block* Dao::getBlockById(uint8_t type, uint8_t id)
{
    for (const auto& block : getBlocks())
        if (block->getHead().type == type && block->getHead().id == id)
            return block.get();

    std::unique_ptr<Block> made = createBlockByType(type);
    if (!made)
        return nullptr;
    made->getHead().id = id;
    addBlock(std::move(made));
    return getBlocks().back().get();
}

std::unique_ptr<Block> Dao::createBlockByType(uint8_t type)
{
    // Type 0 is made here and doesn't go to the provider.
    if (type == 0)
        return std::make_unique<Block>();
    Header header;
    header.type = type;
    return BlockProvider::getBlockByHeader(header);
}

bool Dao::verifyHash() const
{
    // Without a computed digest the answer is false, so two empty texts don't pass for a match.
    return !getHash().empty() && getHash() == getReadedHash();
}

} // namespace KBF
