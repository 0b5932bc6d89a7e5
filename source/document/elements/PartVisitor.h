#pragma once

#include <functional>

namespace Folio::Core {

class Element;

/// Gets the elements that a control, a scroll bar or another part of the engine has made for itself and holds.
using PartVisitor = std::function<void(const Element&)>;

} // namespace Folio::Core
