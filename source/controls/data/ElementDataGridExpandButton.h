#pragma once

#include "document/elements/Element.h"

namespace Folio::Controls {

/// Expands and collapses the grid row that it stands in, and shows which by the class "expanded" or "collapsed".
class ElementDataGridExpandButton : public Core::Element {
public:
    explicit ElementDataGridExpandButton(const Core::String& tag);

    void ProcessEvent(Core::Event& event) override;

protected:
    /// Its row may be expanded already when a reloaded cell gets a new button, or by a script.
    void OnUpdate() override { ShowState(); }

private:
    void ShowState();
};

} // namespace Folio::Controls
