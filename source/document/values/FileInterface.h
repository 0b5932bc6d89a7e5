#pragma once

#include "document/values/ReferenceCountable.h"
#include "document/values/Types.h"

#include <cstddef>

namespace Folio::Core {

/// How the engine reads files. Seek origins are those of the C library.
class FileInterface : public ReferenceCountable {
public:
    FileInterface() : ReferenceCountable(0) {}

    /// 0 when the file can't be opened.
    virtual FileHandle Open(const String& path) = 0;
    virtual void Close(FileHandle file) = 0;
    virtual std::size_t Read(void* buffer, std::size_t size, FileHandle file) = 0;
    virtual bool Seek(FileHandle file, long offset, int origin) = 0;
    virtual std::size_t Tell(FileHandle file) = 0;
    virtual std::size_t Length(FileHandle file);
    /// The engine let go of the object.
    virtual void Release() {}

protected:
    void OnReferenceDeactivate() override { Release(); }
};

/// The installed one, or null.
FileInterface* GetFileInterface();

} // namespace Folio::Core
