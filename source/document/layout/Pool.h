#pragma once

#include <cstddef>
#include <memory>
#include <new>
#include <vector>

// A node that waits for its next use is out of bounds: without these marks the address sanitizer
// would see only the pool's blocks, and miss the use of what was given back.
#ifdef __SANITIZE_ADDRESS__
#include <sanitizer/asan_interface.h>
#else
#define ASAN_POISON_MEMORY_REGION(address, size) ((void)(address), (void)(size))
#define ASAN_UNPOISON_MEMORY_REGION(address, size) ((void)(address), (void)(size))
#endif

namespace Folio::Core {

/// Memory for many small objects of one size that come and go together.
///
/// Nodes are made in blocks, a freed node is the next one handed out (it is still in the
/// processor's cache), and memory goes back to the system only with the pool itself.
/// The pool runs no constructors and no destructors: it deals in raw storage.
template <std::size_t NodeSize>
class Pool {
public:
    explicit Pool(std::size_t nodes_per_block) : nodes_per_block(nodes_per_block) { AddBlock(); }
    Pool(const Pool&) = delete;
    Pool& operator=(const Pool&) = delete;

    void* Allocate()
    {
        if (!first_free)
            AddBlock();
        Node* node = first_free;
        ASAN_UNPOISON_MEMORY_REGION(node, sizeof(Node));
        first_free = node->next_free;
        return node;
    }

    void Deallocate(void* storage)
    {
        Node* node = static_cast<Node*>(storage);
        node->next_free = first_free;
        first_free = node;
        ASAN_POISON_MEMORY_REGION(node, sizeof(Node));
    }

private:
    union Node {
        Node* next_free;
        alignas(std::max_align_t) std::byte storage[NodeSize];
    };

    void AddBlock()
    {
        blocks.emplace_back(new Node[nodes_per_block]);
        for (std::size_t i = nodes_per_block; i-- > 0;) {
            blocks.back()[i].next_free = first_free;
            first_free = &blocks.back()[i];
            ASAN_POISON_MEMORY_REGION(first_free, sizeof(Node));
        }
    }

    std::size_t nodes_per_block;
    std::vector<std::unique_ptr<Node[]>> blocks;
    Node* first_free = nullptr;
};

} // namespace Folio::Core
