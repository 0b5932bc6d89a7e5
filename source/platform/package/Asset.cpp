/*
 * Wraps an owned descriptor for reading and seeking; the length stays as given at construction.
 */
#include "platform/package/Asset.h"

#include <unistd.h>

namespace pelio2d {

Asset::Asset(int descriptor, int64_t length) : descriptor(descriptor), size(length) {}

Asset::~Asset()
{
    ::close(descriptor);
}

int64_t Asset::read(void* buffer, size_t count)
{
    // One call may deliver fewer bytes than asked for, so callers loop.
    return ::read(descriptor, buffer, count);
}

int64_t Asset::seek(int64_t offset, int origin)
{
    constexpr int origins[] = {SEEK_SET, SEEK_CUR, SEEK_END};
    if (origin < 0 || origin > 2)
        return -1;
    return ::lseek(descriptor, offset, origins[origin]);
}

} // namespace pelio2d
