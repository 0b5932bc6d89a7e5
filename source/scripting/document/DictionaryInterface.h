#pragma once

#include "document/values/Dictionary.h"

#include <boost/python/object.hpp>

#include <vector>

namespace Folio::Core::Python {

/// The script objects of everything that the values point to. The engine's own dictionaries only carry pointers, which
/// scripts may look at when the engine has long forgotten them.
std::vector<boost::python::object> KeepObjects(const Dictionary& dictionary);

/// Registers the class "Dictionary".
class DictionaryInterface {
public:
    DictionaryInterface();
};

} // namespace Folio::Core::Python
