/*
 * Walks the children of a group and turns the present one into a block on demand. The constructor
 * first reads the offsets or the name that stand before the first child, so the reader must be
 * just behind the group's header.
 */
#include "animation/blocks/BlockGroupIterator.h"

#include "animation/blocks/Exception.h"

namespace KBF {

BlockGroupIterator::BlockGroupIterator(FileReader& reader, BlockGroup& group)
    : GroupWalk(reader, group.getHead()), _group(group)
{
    // A file's root may say that it is a plain group, and then has no offsets.
    const Header& header = group.getHead();
    if (auto* mapped = dynamic_cast<BlockMappedGroup*>(&group); mapped && header.isMapped())
        mapped->readMap(reader);
    else if (auto* named = dynamic_cast<BlockNamedGroup*>(&group); named && header.isNamed())
        named->readName(reader);
    readHeader();
}

Block& BlockGroupIterator::getBlock()
{
    if (!_block) {
        std::unique_ptr<Block> made = BlockProvider::getBlockByHeader(getHead());
        if (!made)
            throw Exception(Exception::UnknownType);
        // Kept for the next call, so that asking twice adds one child. Taken before the move,
        // which empties `made`.
        _block = made.get();
        _group.addBlock(std::move(made));
    }
    return *_block;
}

BlockGroupIterator& BlockGroupIterator::operator++()
{
    advance();
    _block = nullptr;
    return *this;
}

void BlockGroupIterator::readHeader()
{
    GroupWalk::readHeader();
    _block = nullptr;
}

} // namespace KBF
