#pragma once

#include "document/values/String.h"
#include "scripting/document/ElementWrapper.h"

#include <boost/python/class.hpp>

#include <map>

namespace Folio::Core::Python {

/// The script classes of elements by their names. The module keeps them.
extern std::map<String, PyObject*> class_definitions;

/// Registers a script class of elements that scripts can make from a tag, and remembers it.
template <typename T, typename Base, typename Held = ElementWrapper<T>>
auto RegisterElementClass(const char* name)
{
    boost::python::class_<T, Held, boost::python::bases<Base>, boost::noncopyable> definition(
        name, boost::python::init<String>());
    class_definitions[name] = definition.ptr();
    return definition;
}

/// The script object of a new element, whose reference for its maker goes with the call. None for null.
boost::python::object TakeNewElement(Element* element);

/// Puts the script classes into the module, and later in the place of the engine's own elements.
class ElementInterface {
public:
    static void InitialisePythonInterface();
    static void InitialiseFolioInterface();

private:
    static void RegisterElement();
    static void RegisterDocument();
    static void RegisterText();
    static void RegisterMedia();
};

} // namespace Folio::Core::Python
