/*
 * Keeps a stream's bytes in one block with a single position for reading and writing. Operations
 * that add bytes first ask MakeRoom, which enlarges an owned block through Reallocate and refuses
 * for a borrowed one. The used size never exceeds the capacity, and bytes beyond it are not
 * readable.
 */
#include "document/values/StreamMemory.h"

#include <algorithm>
#include <cstdio>
#include <cstdlib>
#include <cstring>

namespace Folio::Core {

namespace {
constexpr std::size_t block_size = 256;
}

// At least one byte is requested because malloc may answer null for zero; the capacity still says
// 0.
StreamMemory::StreamMemory(std::size_t initial_capacity)
    : buffer(static_cast<char*>(std::malloc(std::max<std::size_t>(initial_capacity, 1)))),
      capacity(buffer ? initial_capacity : 0), owns_buffer(true)
{
    FOLIO_ASSERTMSG(buffer, "Could not allocate buffer for StreamMemory reader.");
}

// Nothing is written to borrowed bytes beyond what the caller asks for.
StreamMemory::StreamMemory(const void* borrowed, std::size_t size)
    : buffer(const_cast<char*>(static_cast<const char*>(borrowed))), capacity(size), used(size), owns_buffer(false)
{
}

// The null buffer and zero capacity make the assignment allocate a block of its own, even when the
// other stream borrows.
StreamMemory::StreamMemory(const StreamMemory& other) : Stream(other), buffer(nullptr), capacity(0), owns_buffer(true)
{
    *this = other;
}

StreamMemory& StreamMemory::operator=(const StreamMemory& other)
{
    if (this == &other || !MakeRoom(other.used, other.used + block_size))
        return *this;
    std::copy_n(other.buffer, other.used, buffer);
    used = other.used;
    cursor = other.cursor;
    return *this;
}

StreamMemory::~StreamMemory()
{
    if (owns_buffer)
        std::free(buffer);
}

bool StreamMemory::Seek(long offset, int origin) const
{
    const long length = static_cast<long>(used);
    const long position = static_cast<long>(cursor);
    // With 10 bytes used, an offset of 3 from the end leads to 7. An unknown origin becomes -1 and
    // fails the range check, while the position just behind the last byte is allowed.
    const long target = origin == SEEK_SET   ? offset
                        : origin == SEEK_CUR ? position + offset
                        : origin == SEEK_END ? length - offset
                                             : -1;
    if (target < 0 || target > length)
        return false;
    cursor = static_cast<std::size_t>(target);
    return true;
}

std::size_t StreamMemory::Read(void* target, std::size_t bytes) const
{
    const std::size_t count = Peek(target, bytes);
    cursor += count;
    return count;
}

std::size_t StreamMemory::Peek(void* target, std::size_t bytes) const
{
    // Erase leaves the position alone, so it can lie beyond the end; the IsEOS check keeps the
    // subtraction from wrapping.
    const std::size_t count = IsEOS() ? 0 : std::min(bytes, used - cursor);
    if (count > 0)
        std::memcpy(target, buffer + cursor, count);
    return count;
}

std::size_t StreamMemory::Write(const void* source, std::size_t bytes)
{
    if (bytes == 0 || !MakeRoom(cursor + bytes, bytes + block_size))
        return 0;
    std::memcpy(buffer + cursor, source, bytes);
    cursor += bytes;
    // Overwriting in the middle keeps the length: 10 bytes written at 20 of 100 leave 100 used.
    used = std::max(used, cursor);
    return bytes;
}

std::size_t StreamMemory::Truncate(std::size_t length)
{
    if (used < length)
        return 0;
    const std::size_t removed = used - length;
    used = cursor = length;
    return removed;
}

std::size_t StreamMemory::PushFront(const void* source, std::size_t bytes)
{
    if (bytes == 0 || !MakeRoom(used + bytes, bytes + block_size))
        return 0;
    // The old and new places overlap, hence memmove. The position moves along below and stays on
    // the same byte.
    std::memmove(buffer + bytes, buffer, used);
    std::memcpy(buffer, source, bytes);
    used += bytes;
    cursor += bytes;
    return bytes;
}

std::size_t StreamMemory::PopFront(std::size_t bytes)
{
    Erase(0, bytes);
    cursor -= std::min(cursor, bytes);
    return bytes;
}

void StreamMemory::Erase(std::size_t offset, std::size_t bytes)
{
    FOLIO_ASSERT(offset <= used);
    if (offset >= used)
        return;
    bytes = std::min(bytes, used - offset);
    // Erasing 3 bytes at 2 from 10 moves the last 5 down from 5 to 2.
    std::memmove(buffer + offset, buffer + offset + bytes, used - offset - bytes);
    used -= bytes;
}

void StreamMemory::SetSourceURL(const URL& url)
{
    SetStreamDetails(url, owns_buffer ? ModeRead | ModeWrite : ModeRead);
}

bool StreamMemory::MakeRoom(std::size_t needed, std::size_t growth)
{
    // The growth is added to the capacity, not a new total: writing 10 bytes at 250 of 256 needs
    // 260 and grows the block to 522.
    return needed <= capacity || Reallocate(growth);
}

bool StreamMemory::Reallocate(std::size_t extra)
{
    FOLIO_ASSERT(owns_buffer);
    if (!owns_buffer)
        return false;
    // The block may move, which invalidates pointers from RawStream. On failure the old block
    // stays valid, as the buffer is replaced only after the check.
    void* block = std::realloc(buffer, capacity + extra);
    FOLIO_ASSERTMSG(block, "Could not allocate buffer for StreamMemory reader.");
    if (!block)
        return false;
    buffer = static_cast<char*>(block);
    capacity += extra;
    return true;
}

} // namespace Folio::Core
