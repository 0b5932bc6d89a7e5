/*
 * Strips a single-line value of every character that IsCharacterValid refuses: a tab between two
 * letters vanishes without a space in its place.
 */
#include "controls/text/WidgetTextInputs.h"

#include <algorithm>
#include <iterator>

namespace Folio::Controls {

using namespace Core;

WString WidgetTextInputSingleLine::Sanitise(const WString& value) const
{
    std::vector<word> valid;
    std::copy_if(value.CString(), value.CString() + value.Length(), std::back_inserter(valid),
                 [this](word character) { return IsCharacterValid(character); });
    return WString(valid.data(), valid.data() + valid.size());
}

} // namespace Folio::Controls
