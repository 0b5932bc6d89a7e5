#pragma once

#include "document/values/FileInterface.h"

namespace Folio::Core {

/// Files of the C library, for hosts that install no interface of their own.
class FileInterfaceDefault : public FileInterface {
public:
    FileHandle Open(const String& path) override;
    void Close(FileHandle file) override;
    std::size_t Read(void* buffer, std::size_t size, FileHandle file) override;
    bool Seek(FileHandle file, long offset, int origin) override;
    std::size_t Tell(FileHandle file) override;
};

} // namespace Folio::Core
