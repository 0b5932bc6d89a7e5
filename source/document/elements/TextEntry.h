#pragma once

#include "document/values/String.h"

namespace Folio::Core {

/// The side of an element that a keyboard edits in place: one line of text with a cursor. Attributes say more of it:
/// the `type` "password", the `subtype` "email".
class TextEntry {
public:
    virtual String GetValue() const = 0;
    /// Where typed text goes, in UTF-16 units.
    virtual int GetCursorIndex() const = 0;

protected:
    ~TextEntry() = default;
};

} // namespace Folio::Core
