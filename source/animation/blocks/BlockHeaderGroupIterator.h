#pragma once

#include "animation/blocks/GroupWalk.h"

#include <string>
#include <vector>

namespace KBF {

/// Walks the children of a group by their headers alone, and makes no blocks.
class BlockHeaderGroupIterator : public GroupWalk {
public:
    BlockHeaderGroupIterator(FileReader& reader, const Header& group);

    const Header& operator*() const { return getHead(); }
    const Header* operator->() const { return &getHead(); }

    BlockHeaderGroupIterator& operator++();
    void operator++(int) { ++*this; }
    /// For callers that have read exactly the payload.
    void unsafeInc();
    /// Goes to the end of the group.
    void skip() { leave(); }
    void readHeader() { GroupWalk::readHeader(); }

    /// Empty but in mapped groups.
    const std::vector<uint32_t>& getMap() const { return _map; }
    /// Empty but in named groups.
    const std::string& getName() const { return _name; }

private:
    std::vector<uint32_t> _map;
    std::string _name;
};

} // namespace KBF
