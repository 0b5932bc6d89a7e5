/*
 * Lists a group's children without making blocks: takes in the offsets or the name first, then
 * leaves the reader behind the first child's header.
 */
#include "animation/blocks/BlockHeaderGroupIterator.h"

#include "animation/blocks/DataProvider.h"

namespace KBF {

BlockHeaderGroupIterator::BlockHeaderGroupIterator(FileReader& reader, const Header& group) : GroupWalk(reader, group)
{
    if (group.type == 5)
        DataProvider::skipg(reader, 64);
    if (group.isMapped()) {
        uint32_t count;
        DataProvider::read(reader, count);
        _map = DataProvider::readList<uint32_t>(reader, count);
    } else if (group.isNamed()) {
        _name = DataProvider::readText(reader);
    }
    readHeader();
}

BlockHeaderGroupIterator& BlockHeaderGroupIterator::operator++()
{
    advance();
    return *this;
}

void BlockHeaderGroupIterator::unsafeInc()
{
    // Doesn't seek, so payload left unread would be taken for the next header.
    if (!eob())
        readHeader();
}

} // namespace KBF
