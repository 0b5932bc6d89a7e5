#pragma once

namespace Folio::Controls::Python {

/// Puts the script classes of the controls into the module, and later in the place of the controls' own instancers.
class ElementInterface {
public:
    static void InitialisePythonInterface();
    static void InitialiseFolioInterface();
};

} // namespace Folio::Controls::Python
