/*
 * Measures an open file by seeking to its end, then puts the read position back.
 */
#include "document/values/FileInterface.h"

#include <cstdio>

namespace Folio::Core {

std::size_t FileInterface::Length(FileHandle file)
{
    const std::size_t position = Tell(file);
    Seek(file, 0, SEEK_END);
    const std::size_t length = Tell(file);
    Seek(file, static_cast<long>(position), SEEK_SET);
    return length;
}

} // namespace Folio::Core
