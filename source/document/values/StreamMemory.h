#pragma once

#include "document/values/Stream.h"

namespace Folio::Core {

/// Bytes in memory: its own, which grow, or the caller's, which don't and must outlive the stream.
/// Reading and writing share one position.
class StreamMemory : public Stream {
public:
    StreamMemory() : StreamMemory(256) {}
    explicit StreamMemory(std::size_t initial_capacity);
    /// Borrows the bytes.
    StreamMemory(const void* borrowed, std::size_t size);
    StreamMemory(const StreamMemory& other);
    StreamMemory& operator=(const StreamMemory& other);
    ~StreamMemory() override;

    bool IsEOS() const override { return cursor >= used; }
    std::size_t Length() const override { return used; }
    std::size_t Tell() const override { return cursor; }
    /// From the end, the offset counts backwards.
    bool Seek(long offset, int origin) const override;
    using Stream::Read;
    std::size_t Read(void* buffer, std::size_t bytes) const override;
    std::size_t Peek(void* buffer, std::size_t bytes) const override;
    using Stream::Write;
    std::size_t Write(const void* buffer, std::size_t bytes) override;
    /// Answers the bytes removed.
    std::size_t Truncate(std::size_t length) override;
    std::size_t PushFront(const void* buffer, std::size_t bytes) override;
    std::size_t PopFront(std::size_t bytes) override;
    bool IsReadReady() override { return !IsEOS(); }
    bool IsWriteReady() override { return true; }

    const char* RawStream() const { return buffer; }
    void Erase(std::size_t offset, std::size_t bytes);
    void SetSourceURL(const URL& url);

private:
    bool MakeRoom(std::size_t needed, std::size_t growth);
    bool Reallocate(std::size_t extra);

    char* buffer;
    mutable std::size_t cursor = 0;
    std::size_t capacity;
    std::size_t used = 0;
    bool owns_buffer;
};

} // namespace Folio::Core
