#pragma once

#include "document/elements/Plugin.h"

namespace Folio::Core::Python {

/// The part of `_foliocore` that is told when the document engine starts, and then puts the script classes in the place
/// of the engine's own contexts, events and elements.
///
/// The engine forgets its plug-ins when it shuts down. Whoever starts it again registers this one again, not the
/// module.
class Module : public Plugin {
public:
    static Module& Shared();

    void OnInitialise() override;
};

} // namespace Folio::Core::Python
