/*
 * Reads a file by passing each request with its handle to the host's file interface. A handle of 0
 * means closed, and then reads, seeks and Tell answer 0 or false without asking the host. Writing
 * and truncating are refused.
 */
#include "document/values/StreamFile.h"

#include "document/values/FileInterface.h"
#include "document/values/Log.h"

namespace Folio::Core {

StreamFile::~StreamFile()
{
    StreamFile::Close();
}

bool StreamFile::Open(const String& path)
{
    // The URL gets "|" where the host gets ":", so "C:/a" is recorded as "C|/a" but opened as
    // "C:/a".
    SetStreamDetails(URL(path.Replace(":", "|")), ModeRead);
    StreamFile::Close();

    const String file_path = path.Replace("|", ":");
    FileInterface* files = GetFileInterface();
    file_handle = files ? files->Open(file_path) : 0;
    if (!file_handle) {
        Log::Message(Log::Warning, "Unable to open file %s.", file_path.CString());
        return false;
    }
    GetLength();
    return true;
}

void StreamFile::Close()
{
    if (file_handle)
        GetFileInterface()->Close(file_handle);
    // Clearing the handle lets the destructor close again after the last release already did.
    file_handle = 0;
    length = 0;
}

std::size_t StreamFile::Tell() const
{
    return file_handle ? GetFileInterface()->Tell(file_handle) : 0;
}

bool StreamFile::Seek(long offset, int origin) const
{
    return file_handle && GetFileInterface()->Seek(file_handle, offset, origin);
}

std::size_t StreamFile::Read(void* buffer, std::size_t bytes) const
{
    return file_handle ? GetFileInterface()->Read(buffer, bytes, file_handle) : 0;
}

std::size_t StreamFile::Write(const void* buffer, std::size_t bytes)
{
    FOLIO_ERROR;
    return 0;
}

std::size_t StreamFile::Truncate(std::size_t new_length)
{
    FOLIO_ERROR;
    return 0;
}

std::size_t StreamFile::GetLength()
{
    // Remembered once per Open, so Length() needs no call to the host.
    return length = GetFileInterface()->Length(file_handle);
}

} // namespace Folio::Core
