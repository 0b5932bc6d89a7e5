#pragma once

#include "document/elements/ElementInstancer.h"
#include "document/values/String.h"
#include "scripting/document/ElementWrapper.h"

#include <boost/python/class.hpp>

#include <map>
#include <typeindex>

namespace Folio::Core::Python {

/// The script classes of elements, each by the type of the engine's instancer whose place it takes. Null where scripts
/// never meet the elements. The modules keep the classes.
extern std::map<std::type_index, PyObject*> class_definitions;

/// Registers a script class of elements that scripts can make from a tag, and remembers it.
template <typename T, typename Base, typename Held = ElementWrapper<T>>
auto RegisterElementClass(const char* name)
{
    boost::python::class_<T, Held, boost::python::bases<Base>, boost::noncopyable> definition(
        name, boost::python::init<String>());
    class_definitions[typeid(ElementInstancerGeneric<T>)] = definition.ptr();
    return definition;
}

/// The script object of a new element, whose reference for its maker goes with the call. None for null.
boost::python::object TakeNewElement(Element* element);

/// Puts the script classes into the module, and later in the place of the engine's own elements.
class ElementInterface {
public:
    static void InitialisePythonInterface();
    /// For every tag that the engine has registered so far. One without a script class is a failed assertion.
    static void InitialiseFolioInterface();

private:
    static void RegisterElement();
    static void RegisterDocument();
    static void RegisterText();
    static void RegisterMedia();
};

} // namespace Folio::Core::Python
