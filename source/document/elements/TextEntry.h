#pragma once

#include "document/values/String.h"

namespace Folio::Core {

/// The side of an element that a keyboard edits in place: a text with a cursor. Attributes say more of it: the `type`
/// "password", the `subtype` "email".
class TextEntry {
public:
    virtual String GetValue() const = 0;
    /// Where typed text goes, in UTF-16 units.
    virtual int GetCursorIndex() const = 0;
    /// Whether Enter types a line break.
    virtual bool HasSeveralLines() const { return false; }

protected:
    ~TextEntry() = default;
};

} // namespace Folio::Core
