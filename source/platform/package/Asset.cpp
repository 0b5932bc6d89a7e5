#include "platform/package/Asset.h"

#include <unistd.h>

namespace pelio2d {

Asset::Asset(int descriptor, int64_t length) : _descriptor(descriptor), _length(length) {}

Asset::~Asset()
{
    ::close(_descriptor);
}

int64_t Asset::read(void* buffer, size_t count)
{
    return ::read(_descriptor, buffer, count);
}

int64_t Asset::seek(int64_t offset, int origin)
{
    constexpr int origins[] = {SEEK_SET, SEEK_CUR, SEEK_END};
    if (origin < 0 || origin > 2)
        return -1;
    return ::lseek(_descriptor, offset, origins[origin]);
}

} // namespace pelio2d
