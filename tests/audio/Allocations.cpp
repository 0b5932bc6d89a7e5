/*
 * Replaces the global new and delete of the whole program so that allocationsOf can count how
 * often a piece of work calls new.
 */
#include "audio/Allocations.h"

#include <cstdlib>
#include <new>

namespace {

// One counter for each thread keeps allocations made elsewhere at the same time out of the result.
thread_local int allocations = 0;

} // namespace

int allocationsOf(const std::function<void()>& work)
{
    const int before = allocations;
    work();
    return allocations - before;
}

void* operator new(size_t size)
{
    allocations++;
    if (void* memory = std::malloc(size))
        return memory;
    throw std::bad_alloc();
}

void* operator new[](size_t size)
{
    // The single form does the counting, so an array counts once.
    return operator new(size);
}

void operator delete(void* memory) noexcept
{
    std::free(memory);
}

void operator delete[](void* memory) noexcept
{
    std::free(memory);
}

void operator delete(void* memory, size_t) noexcept
{
    std::free(memory);
}

void operator delete[](void* memory, size_t) noexcept
{
    std::free(memory);
}
