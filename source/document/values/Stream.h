#pragma once

#include "document/values/ReferenceCountable.h"
#include "document/values/URL.h"

#include <cstddef>

namespace Folio::Core {

/// A source or target of bytes. It starts with one reference, and the last release closes and deletes it, so streams
/// live on the heap.
class Stream : public ReferenceCountable {
public:
    /// Bits of the mode.
    enum Mode { ModeWrite = 1, ModeRead = 4 };

    Stream() : ReferenceCountable(1) {}
    Stream(const Stream& other) = default;

    int GetStreamMode() const { return stream_mode; }
    const URL& GetSourceURL() const { return url; }

    virtual void Close();
    virtual bool IsEOS() const;
    virtual std::size_t Length() const = 0;
    virtual std::size_t Tell() const = 0;
    /// Origins are those of the C library: 0 start, 1 current position, 2 end.
    virtual bool Seek(long offset, int origin) const = 0;

    /// Answers the bytes read.
    virtual std::size_t Read(void* buffer, std::size_t bytes) const = 0;
    virtual std::size_t Read(Stream* target, std::size_t bytes) const;
    /// Appends to the text.
    virtual std::size_t Read(String& target, std::size_t bytes) const;
    virtual std::size_t Peek(void* buffer, std::size_t bytes) const;

    /// Answers the bytes written.
    virtual std::size_t Write(const void* buffer, std::size_t bytes) = 0;
    virtual std::size_t Write(const Stream* source, std::size_t bytes);
    virtual std::size_t Write(const char* text);
    virtual std::size_t Write(const String& text);
    virtual std::size_t Truncate(std::size_t length) = 0;

    virtual std::size_t PushFront(const void* buffer, std::size_t bytes);
    virtual std::size_t PushBack(const void* buffer, std::size_t bytes);
    virtual std::size_t PopFront(std::size_t bytes);
    virtual std::size_t PopBack(std::size_t bytes);

    virtual bool IsReadReady() = 0;
    virtual bool IsWriteReady() = 0;

protected:
    void SetStreamDetails(const URL& source_url, int mode);
    void OnReferenceDeactivate() override;

private:
    URL url;
    int stream_mode = 0;
};

} // namespace Folio::Core
