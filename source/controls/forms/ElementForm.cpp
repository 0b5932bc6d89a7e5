/*
 * Gathers the values of the controls below the form into one dictionary, which becomes the
 * parameters of the "submit" event.
 */
#include "controls/forms/ElementForm.h"

#include "controls/forms/ElementFormControl.h"

namespace Folio::Controls {

using namespace Core;

void ElementForm::Submit(const String& name, const String& submit_value)
{
    Dictionary values;
    values.Set(name.Empty() ? "submit" : name, submit_value);

    ElementList candidates;
    for (const char* tag : {"input", "textarea", "select", "dataselect"})
        GetElementsByTagName(candidates, tag);

    for (Element* candidate : candidates) {
        auto* control = dynamic_cast<ElementFormControl*>(candidate);
        if (!control || control->IsDisabled() || !control->IsSubmitted() || control->GetName().Empty())
            continue;
        // The submit value is in the dictionary already, so a control of the same name is appended
        // to it: "a" and then "b" give "a, b".
        const Variant* earlier = values.Get(control->GetName());
        values.Set(control->GetName(),
                   earlier ? earlier->Get<String>() + ", " + control->GetValue() : control->GetValue());
    }
    DispatchEvent("submit", values);
}

} // namespace Folio::Controls
