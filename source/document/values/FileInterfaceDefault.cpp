/*
 * Reads files through C library streams. The stream pointer itself travels as the FileHandle, so a
 * failed open, a null pointer, becomes the 0 that callers test for, and the other calls simply
 * cast it back.
 */
#include "document/values/FileInterfaceDefault.h"

#include <cstdio>
#include <sys/stat.h>

namespace Folio::Core {

namespace {

std::FILE* File(FileHandle handle)
{
    return reinterpret_cast<std::FILE*>(handle);
}

} // namespace

FileHandle FileInterfaceDefault::Open(const String& path)
{
    std::FILE* file = std::fopen(path.CString(), "rb");
    // The C library opens folders too, and tells a length of many terabytes for them.
    struct stat details;
    // Asks about the opened stream, not the path, so the answer concerns the very file that will
    // be read.
    if (file && fstat(fileno(file), &details) == 0 && S_ISDIR(details.st_mode)) {
        std::fclose(file);
        file = nullptr;
    }
    return reinterpret_cast<FileHandle>(file);
}

void FileInterfaceDefault::Close(FileHandle file)
{
    std::fclose(File(file));
}

std::size_t FileInterfaceDefault::Read(void* buffer, std::size_t size, FileHandle file)
{
    // Items of size 1 make the result a count of bytes.
    return std::fread(buffer, 1, size, File(file));
}

bool FileInterfaceDefault::Seek(FileHandle file, long offset, int origin)
{
    return std::fseek(File(file), offset, origin) == 0;
}

std::size_t FileInterfaceDefault::Tell(FileHandle file)
{
    return static_cast<std::size_t>(std::ftell(File(file)));
}

} // namespace Folio::Core
