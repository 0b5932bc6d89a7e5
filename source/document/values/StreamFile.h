#pragma once

#include "document/values/Stream.h"
#include "document/values/Types.h"

namespace Folio::Core {

/// A file that is read through the host's file interface. A closed one is empty.
class StreamFile : public Stream {
public:
    StreamFile() = default;
    StreamFile(const StreamFile&) = delete;
    ~StreamFile() override;

    /// False, with a warning, when the file can't be opened. "|" in the path stands for ":".
    bool Open(const String& path);

    void Close() override;
    std::size_t Length() const override { return length; }
    std::size_t Tell() const override;
    bool Seek(long offset, int origin) const override;
    using Stream::Read;
    std::size_t Read(void* buffer, std::size_t bytes) const override;
    using Stream::Write;
    std::size_t Write(const void* buffer, std::size_t bytes) override;
    std::size_t Truncate(std::size_t length) override;
    bool IsReadReady() override { return Tell() < Length(); }
    bool IsWriteReady() override { return false; }

protected:
    std::size_t GetLength();

private:
    FileHandle file_handle = 0;
    std::size_t length = 0;
};

} // namespace Folio::Core
