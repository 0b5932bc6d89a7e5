#pragma once

#include "animation/blocks/Block.h"

namespace KBF {

/// Steps from child to child of a group whose header has just been read.
///
/// The reader stays inside the child that the walk has reached. A child that runs out of its group, a group that runs
/// out of the one around it, and groups nested without end throw.
class GroupWalk {
public:
    /// The last child has been passed.
    bool eob() const { return _ended; }
    /// Of the child that the walk has reached.
    const Header& getHead() const { return _child; }

protected:
    GroupWalk(FileReader& reader, const Header& group);
    ~GroupWalk();
    GroupWalk(const GroupWalk&) = delete;
    GroupWalk& operator=(const GroupWalk&) = delete;

    void readHeader();
    /// Goes to the next child, whatever of this one was read.
    void advance();
    void leave();

    FileReader& _reader;

private:
    uint32_t _outerEnd, _groupEnd, _next;
    Header _child;
    bool _ended = false;
};

} // namespace KBF
