/*
 * Builds the convenience operations of a stream on the few primitives that a derived class
 * supplies: Read, Write, Seek, Tell, Length and Truncate. Copies between streams pass through a
 * small stack buffer, and reads into a text go straight into its storage. Peek and PushBack move
 * the shared position and then put it back, so they need a stream that can seek.
 */
#include "document/values/Stream.h"

#include <algorithm>
#include <cstdio>

namespace Folio::Core {

void Stream::Close()
{
    stream_mode = 0;
}

bool Stream::IsEOS() const
{
    return Tell() >= Length();
}

std::size_t Stream::Read(Stream* target, std::size_t bytes) const
{
    char buffer[1024];
    std::size_t total = 0;
    while (total < bytes) {
        // Asking for 2500 bytes takes rounds of 1024, 1024 and 452; a source that runs dry ends
        // the loop earlier.
        const std::size_t count = Read(buffer, std::min(sizeof(buffer), bytes - total));
        if (count == 0)
            break;
        target->Write(buffer, count);
        total += count;
    }
    return total;
}

std::size_t Stream::Read(String& target, std::size_t bytes) const
{
    const String::size_type length = target.Length();
    // A text can't hold more, whatever the caller hopes for.
    bytes = std::min<std::size_t>(bytes, String::npos / 2 - std::min(length, String::npos / 2));
    if (bytes == 0 || !target.Reserve(length + bytes))
        return 0;
    // The text is lengthened first so that the read has real characters to fill, then cut back to
    // what arrived.
    target.Resize(static_cast<String::size_type>(length + bytes));
    const std::size_t count = Read(&target[length], bytes);
    target.Resize(static_cast<String::size_type>(length + count));
    return count;
}

std::size_t Stream::Peek(void* buffer, std::size_t bytes) const
{
    const std::size_t position = Tell();
    const std::size_t count = Read(buffer, bytes);
    Seek(static_cast<long>(position), SEEK_SET);
    return count;
}

std::size_t Stream::Write(const Stream* source, std::size_t bytes)
{
    return source->Read(this, bytes);
}

std::size_t Stream::Write(const char* text)
{
    return Write(text, String::GetLength(text));
}

std::size_t Stream::Write(const String& text)
{
    return Write(text.CString(), text.Length());
}

std::size_t Stream::PushFront(const void* buffer, std::size_t bytes)
{
    FOLIO_ERRORMSG("No generic way to PushFront to a stream.");
    return 0;
}

std::size_t Stream::PushBack(const void* buffer, std::size_t bytes)
{
    const std::size_t position = Tell();
    Seek(0, SEEK_END);
    const std::size_t count = Write(buffer, bytes);
    Seek(static_cast<long>(position), SEEK_SET);
    return count;
}

std::size_t Stream::PopFront(std::size_t bytes)
{
    FOLIO_ERRORMSG("No generic way to PopFront from a stream.");
    return 0;
}

std::size_t Stream::PopBack(std::size_t bytes)
{
    // Popping 10 bytes from a stream of 4 truncates to 0 instead of wrapping below it.
    return Truncate(Length() - std::min(bytes, Length()));
}

void Stream::SetStreamDetails(const URL& source_url, int mode)
{
    url = source_url;
    stream_mode = mode;
}

void Stream::OnReferenceDeactivate()
{
    // Must come before the delete: here the virtual call still reaches the derived class's Close.
    Close();
    delete this;
}

} // namespace Folio::Core
