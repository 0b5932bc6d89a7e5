/*
 * Implements the small objects through which scripts reach an element's style, children and
 * attributes. They copy nothing beforehand: each access asks the element anew, so changes show at
 * once. Scripts can't construct them but get them from an element's properties, and each class is
 * shown to the collector because a proxy refers to its element.
 */
#include "scripting/document/ElementProxies.h"

#include "scripting/document/Collector.h"
#include "scripting/document/Converters.h"

#include <boost/python/class.hpp>

namespace python = boost::python;

namespace Folio::Core::Python {
namespace {

// Script names can't contain hyphens, so style.font_size stands for the property "font-size".
String GetPropertyName(const String& name)
{
    return name.Replace("_", "-");
}

/// Negative indexes count from the end.
int CheckIndex(int index, int count)
{
    // With 3 items, -1 becomes 2, while -4 becomes -1 and fails. With none, any index fails.
    const int place = index < 0 ? index + count : index;
    // The error must be an IndexError: these classes define no __iter__, so a Python for loop
    // counts up from 0 until it gets one.
    if (place < 0 || place >= count)
        Throw(PyExc_IndexError, "Index out of range");
    return place;
}

} // namespace

void ElementStyleProxy::InitialisePythonInterface()
{
    python::class_<ElementStyleProxy> definition("styleproxy", python::no_init);
    // Python calls __getattr__ only for names that ordinary lookup doesn't find, but __setattr__
    // for every assignment.
    definition.def("__getattr__", &ElementStyleProxy::GetAttribute)
        .def("__setattr__", &ElementStyleProxy::SetAttribute);
    ShowToCollector<ElementStyleProxy, &ElementStyleProxy::Traverse>(definition.ptr());
}

String ElementStyleProxy::GetAttribute(const ElementStyleProxy& proxy, const String& name)
{
    if (const Property* property = proxy.element->GetProperty(GetPropertyName(name)))
        return property->ToString();
    Throw(PyExc_KeyError, String(128, "Invalid style property %s", name.CString()).CString());
}

void ElementStyleProxy::SetAttribute(const ElementStyleProxy& proxy, const String& name, const String& value)
{
    proxy.element->SetProperty(GetPropertyName(name), value);
}

void ElementChildrenProxy::InitialisePythonInterface()
{
    python::class_<ElementChildrenProxy> definition("childrenproxy", python::no_init);
    definition.def("__len__", &ElementChildrenProxy::Len)
        .def("__getitem__", &ElementChildrenProxy::GetItem, ScriptObjectResult());
    ShowToCollector<ElementChildrenProxy, &ElementChildrenProxy::Traverse>(definition.ptr());
}

Element* ElementChildrenProxy::GetItem(const ElementChildrenProxy& proxy, int index)
{
    return proxy.element->GetChild(CheckIndex(index, Len(proxy)));
}

void ElementAttributeProxy::InitialisePythonInterface()
{
    // By default, Boost.Python returns members of class type as references into their owner, which
    // needs a registered class. Copying uses the ordinary converters instead.
    const auto by_value = python::return_value_policy<python::return_by_value>();
    python::class_<AttributeProxy>("AttributeProxy", python::no_init)
        .add_property("name", python::make_getter(&AttributeProxy::name, by_value))
        .add_property("value", python::make_getter(&AttributeProxy::value, by_value));
    python::class_<ElementAttributeProxy> definition("ElementAttributesProxy", python::no_init);
    definition.def("__len__", &ElementAttributeProxy::Len).def("__getitem__", &ElementAttributeProxy::GetItem);
    ShowToCollector<ElementAttributeProxy, &ElementAttributeProxy::Traverse>(definition.ptr());
}

ElementAttributeProxy::AttributeProxy ElementAttributeProxy::GetItem(const ElementAttributeProxy& proxy, int index)
{
    AttributeProxy attribute;
    int position = 0;
    // Attributes can only be reached in sequence, so index 2 takes three steps, with i at 2, 1 and
    // 0. Each step overwrites name and value, and the last one leaves those asked for. The index
    // is checked before the first step.
    for (int i = CheckIndex(index, Len(proxy)); i >= 0; --i)
        proxy.element->IterateAttributes(position, attribute.name, attribute.value);
    return attribute;
}

} // namespace Folio::Core::Python
