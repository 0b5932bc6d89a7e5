#pragma once

#include <typeinfo>

namespace Folio::Core {

/// The compiler's name of the object's dynamic type, for log lines.
template <class T>
const char* GetTypeName(const T& object)
{
    return typeid(object).name();
}

} // namespace Folio::Core
