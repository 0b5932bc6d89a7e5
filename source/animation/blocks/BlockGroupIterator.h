#pragma once

#include "animation/blocks/GroupWalk.h"

namespace KBF {

/// Walks the children of a group, and makes a block of a child when somebody asks for it. The group then owns it.
class BlockGroupIterator : public GroupWalk {
public:
    BlockGroupIterator(FileReader& reader, BlockGroup& group);

    /// Its payload is not read yet. Throws for a type that no child has.
    Block& getBlock();
    Block& operator*() { return getBlock(); }
    Block* operator->() { return &getBlock(); }

    BlockGroupIterator& operator++();
    void operator++(int) { ++*this; }
    void readHeader();

private:
    BlockGroup& _group;
    Block* _block = nullptr;
};

} // namespace KBF
