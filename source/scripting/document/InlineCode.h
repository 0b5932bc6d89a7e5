#pragma once

#include "document/values/String.h"

namespace Folio::Core::Python {

/// The text of a function without arguments that runs the code of an event attribute: statements separated by ";", each
/// on a line of its own. A ";" inside a string of the code separates nothing.
String WriteEventFunction(const String& name, const String& code);

} // namespace Folio::Core::Python
