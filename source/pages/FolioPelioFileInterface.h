#pragma once

#include "document/values/FileInterface.h"

/// Files of documents, along the search paths. A handle is a pointer to its reader.
class FolioPelioFileInterface : public Folio::Core::FileInterface {
public:
    Folio::Core::FileHandle Open(const Folio::Core::String& path) override;
    void Close(Folio::Core::FileHandle file) override;
    size_t Read(void* buffer, size_t size, Folio::Core::FileHandle file) override;
    /// True, even when the place was not reached.
    bool Seek(Folio::Core::FileHandle file, long offset, int origin) override;
    size_t Tell(Folio::Core::FileHandle file) override;
};
