#pragma once

#include "document/elements/Plugin.h"

namespace Folio::Controls::Python {

/// The plug-in of the script module `_foliocontrols`. When the document engine starts, it registers the form controls
/// and then has their elements made by the module's script classes.
class Module : public Core::Plugin {
public:
    static Module& Shared();

    void OnInitialise() override;
};

} // namespace Folio::Controls::Python
