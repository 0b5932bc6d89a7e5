/*
 * Lets the document engine read through asset readers, whose addresses serve as its file handles.
 * Apart from `Close`, the calls on a handle use the reader without a test, so they need one that
 * `Open` gave and `Close` has not yet taken.
 */
#include "pages/FolioPelioFileInterface.h"

#include "pages/Assets.h"

using Folio::Core::FileHandle;
using Folio::Core::String;

namespace {

zu::FileReader* reader(FileHandle file)
{
    return reinterpret_cast<zu::FileReader*>(file);
}

} // namespace

FileHandle FolioPelioFileInterface::Open(const String& path)
{
    // The handle now owns the reader, until `Close` deletes it. Zero stands for a file that can't
    // be opened.
    return reinterpret_cast<FileHandle>(openAsset(path.CString()).release());
}

void FolioPelioFileInterface::Close(FileHandle file)
{
    delete reader(file);
}

size_t FolioPelioFileInterface::Read(void* buffer, size_t size, FileHandle file)
{
    return reader(file)->read(buffer, uint32_t(size));
}

bool FolioPelioFileInterface::Seek(FileHandle file, long offset, int origin)
{
    reader(file)->seekg(uint32_t(offset), origin);
    return true;
}

size_t FolioPelioFileInterface::Tell(FileHandle file)
{
    return reader(file)->tellg();
}
