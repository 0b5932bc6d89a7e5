#pragma once

#include "document/values/Types.h"

namespace Folio::Core {

class Element;

/// What is wrong with a media element, for the log that the author of its page reads: one warning for each mistake,
/// however often a script or a frame repeats it.
class Mistakes {
public:
    explicit Mistakes(const Element& element) : element(element) {}

    void Add(const String& mistake);
    /// Attributes come before the element is in a page, which the warning names. So its updates call this.
    void Report();

private:
    const Element& element;
    StringList mistakes;
    size_t reported = 0;
};

} // namespace Folio::Core
