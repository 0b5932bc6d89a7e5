/*
 * Limits the reader to the child being walked by moving its end, and puts the outer end back when
 * the walk is destroyed.
 */
#include "animation/blocks/GroupWalk.h"

#include "animation/blocks/Exception.h"

namespace KBF {

namespace {

/// Drawings nest a few levels. The program's stack must hold as many.
constexpr unsigned deepest = 128;

} // namespace

GroupWalk::GroupWalk(FileReader& reader, const Header& group) : _reader(reader), _outerEnd(reader._end)
{
    // Throws before the reader is changed, since the destructor doesn't run after that. The size
    // check also keeps the sum below from wrapping.
    if (group.size > reader.left() || reader._depth >= deepest)
        throw Exception(Exception::Damaged);
    _groupEnd = _next = reader.tellg() + group.size;
    reader._end = _groupEnd;
    ++reader._depth;
}

GroupWalk::~GroupWalk()
{
    _reader._end = _outerEnd;
    --_reader._depth;
}

void GroupWalk::readHeader()
{
    // The last child had narrowed the end; its successor may use the rest of the group.
    _reader._end = _groupEnd;
    _ended = _reader.tellg() == _groupEnd;
    if (_ended)
        return;
    _child.read(_reader);
    if (_child.size > _reader.left())
        throw Exception(Exception::Damaged);
    _next = _reader._end = _reader.tellg() + _child.size;
}

void GroupWalk::advance()
{
    if (_ended)
        return;
    _reader.seekg(_next);
    readHeader();
}

void GroupWalk::leave()
{
    _reader.seekg(_groupEnd);
    _ended = true;
}

} // namespace KBF
