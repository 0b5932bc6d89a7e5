/*
 * Registers the form controls with the document engine: a style property, an instancer for each
 * tag, and node handlers for the tags that need their own parsing. A flag makes repeated calls do
 * nothing. A plugin registered along with them clears the flag when the engine shuts down, so that
 * the next `Initialise` registers everything again.
 */
#include "controls/Controls.h"

#include "controls/ElementTabSet.h"
#include "controls/XMLNodeHandlers.h"
#include "controls/data/ElementDataGrid.h"
#include "controls/data/ElementDataGridCell.h"
#include "controls/data/ElementDataGridExpandButton.h"
#include "controls/data/ElementDataGridRow.h"
#include "controls/forms/ElementForm.h"
#include "controls/forms/ElementFormControlDataSelect.h"
#include "controls/forms/ElementFormControlInput.h"
#include "controls/forms/ElementFormControlTextArea.h"
#include "controls/text/ElementTextSelection.h"
#include "document/elements/Core.h"
#include "document/elements/ElementInstancer.h"
#include "document/elements/Factory.h"
#include "document/elements/Plugin.h"
#include "document/elements/XMLParser.h"
#include "document/style/PropertyDefinition.h"
#include "document/style/StyleSheetSpecification.h"

namespace Folio::Controls {

using namespace Core;

namespace {

bool initialised = false;

/// The engine forgets everything that was registered when it shuts down.
class ControlsPlugin final : public Plugin {
public:
    // The basic class of events is enough to be told of the shutdown.
    int GetEventClasses() override { return EVT_BASIC; }
    void OnShutdown() override
    {
        initialised = false;
        // Nothing may touch the plugin after this, so it stands last.
        delete this;
    }
};

template <typename ElementClass>
void RegisterInstancer(const char* name)
{
    // The reference that came with `new` is released at the end of the statement; from then on the
    // instancer lives by the factory's own.
    Factory::RegisterElementInstancer(name, Adopt(new ElementInstancerGeneric<ElementClass>).Get());
}

void RegisterElementInstancers()
{
    RegisterInstancer<ElementForm>("form");
    RegisterInstancer<ElementFormControlInput>("input");
    RegisterInstancer<ElementFormControlDataSelect>("dataselect");
    RegisterInstancer<ElementFormControlSelect>("select");
    RegisterInstancer<ElementFormControlTextArea>("textarea");
    // A name that begins with # is no valid XML tag, which leaves such elements to code; the cells
    // and rows of the grid are named the same way.
    RegisterInstancer<ElementTextSelection>("#selection");
    RegisterInstancer<ElementTabSet>("tabset");
    RegisterInstancer<ElementDataGrid>("datagrid");
    RegisterInstancer<ElementDataGridExpandButton>("datagridexpand");
    RegisterInstancer<ElementDataGridCell>("#folioctl_datagridcell");
    RegisterInstancer<ElementDataGridRow>("#folioctl_datagridrow");
}

// These three tags have an instancer too: the handler deals with the markup, the instancer makes
// the element. Forms, inputs and selects get no handler here.
void RegisterXMLNodeHandlers()
{
    XMLParser::RegisterNodeHandler("datagrid", Adopt(new XMLNodeHandlerDataGrid).Get());
    XMLParser::RegisterNodeHandler("tabset", Adopt(new XMLNodeHandlerTabSet).Get());
    XMLParser::RegisterNodeHandler("textarea", Adopt(new XMLNodeHandlerTextArea).Get());
}

} // namespace

void Initialise()
{
    // Registering again would put our instancers back over any that a script has set since.
    if (initialised)
        return;
    StyleSheetSpecification::RegisterProperty("min-rows", "0", false, false).AddParser("number");
    RegisterElementInstancers();
    RegisterXMLNodeHandlers();
    RegisterPlugin(new ControlsPlugin); // deletes itself
    // Set only after all the registrations, so that a call cut short by an exception does not
    // count as done.
    initialised = true;
}

} // namespace Folio::Controls
