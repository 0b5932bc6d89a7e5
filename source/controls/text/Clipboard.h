#pragma once

#include "document/values/WString.h"

namespace Folio::Controls {

/// The clipboard that all text fields share. It belongs to the process and is not connected to the platform's.
class Clipboard {
public:
    static Core::WString Get() { return text; }
    static void Set(const Core::WString& new_text) { text = new_text; }

private:
    static inline Core::WString text;
};

} // namespace Folio::Controls
