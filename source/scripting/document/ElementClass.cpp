/*
 * Registers the script class of elements, from which the other element classes derive, and tells
 * Python's collector how elements refer to each other. Calls from scripts pass through small
 * adapters that convert arguments, supply flags or wrap results so that the script holds a
 * reference. Elements come back as their own script objects, lists as vectors of kept elements,
 * and styles, children and attributes as proxies. For the collector, Traverse reports what an
 * element holds and Clear empties its script listeners to break cycles.
 */
#include "document/elements/EventDispatcher.h"
#include "scripting/document/Collector.h"
#include "scripting/document/Converters.h"
#include "scripting/document/ElementDocumentWrapper.h"
#include "scripting/document/ElementInterface.h"
#include "scripting/document/ElementProxies.h"
#include "scripting/document/EventListener.h"

#include <boost/python/dict.hpp>
#include <boost/python/list.hpp>

namespace python = boost::python;

namespace Folio::Core::Python {
namespace {

using KeptElements = std::vector<KeptObject<Element>>;
// Boost.Python demands a policy for functions that return references; this one copies the result
// into a new script value.
const python::return_value_policy<python::return_by_value> by_value;

void AddEventListener(Element& element, const String& event, const python::object& listener, bool in_capture_phase)
{
    // Each call wraps the callable in a new listener, so adding the same function twice makes two
    // listeners.
    element.AddEventListener(event, new EventListener(listener.ptr()), in_capture_phase);
}
void AddBubbleListener(Element& element, const String& event, const python::object& listener)
{
    AddEventListener(element, event, listener, false);
}

// The whole dict is converted before the event is sent, so a bad entry raises an error and no
// listener runs. With {"x": 1, 2: "y"} the key 2 raises a KeyError, whether or not "x" was
// converted before it.
void DispatchEvent(Element& element, const String& event, const python::dict& values, bool interruptible)
{
    Dictionary parameters;
    const python::list keys = values.keys();
    for (python::ssize_t i = 0; i < python::len(keys); ++i) {
        const python::object key = keys[i];
        // The check must come before PyString_AS_STRING below, which reads the object's memory as
        // a byte string without checking its type. Unicode keys fail here too.
        if (!PyString_Check(key.ptr()))
            Throw(PyExc_KeyError, "Only string keys supported.");
        Variant value;
        // Indexing a dict gives a Boost.Python proxy. Turning it into an object fetches the value
        // and holds a reference until the conversion is over.
        if (!Utilities::ConvertToVariant(value, python::object(values[key]).ptr()))
            Throw(PyExc_ValueError, "Unable to convert parameter value.");
        parameters.Set(PyString_AS_STRING(key.ptr()), value);
    }
    element.DispatchEvent(event, parameters, interruptible);
}

String GetAttribute(const Element& element, const String& name)
{
    return element.GetAttribute<String>(name, "");
}
void SetAttribute(Element& element, const String& name, const String& value)
{
    element.SetAttribute(name, value);
}

// The search to run is a template argument, so that both kinds of lookup share this body.
template <void (Element::*find)(ElementList&, const String&)>
KeptElements FindElements(Element& element, const String& name)
{
    ElementList found;
    (element.*find)(found, name);
    // Makes a kept element from each one found, in the same order. The script's list thus holds
    // its elements even when they leave the page later.
    return KeptElements(found.begin(), found.end());
}

void AppendChild(Element& element, Element& child)
{
    element.AppendChild(&child);
}

// A clone comes with a reference for its maker, as a created element does, and must go through
// TakeNewElement for that reference to be given up.
python::object Clone(Element& element)
{
    return TakeNewElement(element.Clone());
}

String GetAddress(const Element& element)
{
    return element.GetAddress();
}

// Turns one engine call with a flag into two functions without arguments, LockLayout and
// UnlockLayout in scripts.
template <bool lock>
void LockLayout(Element& element)
{
    element.LockLayout(lock);
}

// Getter for the style, children and attributes properties. Each read makes a new proxy on the
// same element, so two reads give different script objects that show the same state.
template <typename Proxy>
Proxy MakeProxy(Element& element)
{
    return Proxy(&element);
}

// Collects first and lets the callers act afterwards, so that the walk through the dispatcher is
// over before a listener is visited or cleared.
std::vector<EventListener*> GetScriptListeners(const Element& element)
{
    std::vector<EventListener*> listeners;
    element.GetEventDispatcher()->ForEachListener([&](Core::EventListener* listener) {
        // Listeners written in C++ share the dispatcher but aren't of the script type. The cast
        // gives null for them and they are left out.
        if (auto* script_listener = dynamic_cast<EventListener*>(listener))
            listeners.push_back(script_listener);
    });
    return listeners;
}

// A parent holds one reference to each child, and an element its listeners.
int Traverse(const Element& element, visitproc visit, void* arg)
{
    // Py_VISIT returns from this function at once when the visitor gives anything but 0, and skips
    // null. Reporting a reference that isn't held, or one twice, would make the collector miscount
    // and take living objects for garbage.
    for (int i = 0; i < element.GetNumChildren(true); ++i)
        Py_VISIT(static_cast<PyObject*>(element.GetChild(i)->GetScriptObject()));
    for (const EventListener* listener : GetScriptListeners(element)) {
        if (const int stop = listener->Traverse(visit, arg))
            return stop;
    }
    // A page also owns the namespace of its scripts, where functions and "document" often lead
    // back to the page. Without this step such a cycle would never be found.
    const auto* document = dynamic_cast<const ElementDocumentWrapper*>(&element);
    return document ? document->Traverse(visit, arg) : 0;
}

// The collector calls this on members of an unreachable cycle. An object that holds no element has
// nothing to clear, and children stay attached: only the listeners are asked to let go.
int Clear(PyObject* self)
{
    if (const Element* element = GetHeld<Element>(self)) {
        for (EventListener* listener : GetScriptListeners(*element))
            listener->Clear();
    }
    return 0;
}

// Properties take no call policy of their own, so the getter is wrapped with one here. A missing
// parent, child or sibling thus reads as None.
template <typename Function>
python::object ReturnElement(Function function)
{
    return python::make_function(function, ScriptObjectResult());
}

} // namespace

// The owner that Adopt returns lives to the end of the statement. The script object therefore has
// its own reference before the maker's is dropped; the other way round, a new element could die in
// between.
python::object TakeNewElement(Element* element)
{
    return MakeObject(Adopt(element).Get());
}

void ElementInterface::RegisterElement()
{
    python::class_<Element, ElementWrapper<Element>, boost::noncopyable> definition("Element", python::init<String>());
    // AddEventListener takes three or four arguments after the element is counted out: name and
    // listener, with or without the capture flag. The cast at inner_rml picks the overload of
    // GetInnerRML that returns the text.
    definition.def("AddEventListener", &AddEventListener)
        .def("AddEventListener", &AddBubbleListener)
        .def("RemoveAllEventListeners", &Element::RemoveAllEventListeners)
        .def("AppendChild", &AppendChild)
        .def("AppendRML", &Element::AppendRML)
        .def("Blur", &Element::Blur)
        .def("Click", &Element::Click)
        .def("DispatchEvent", &DispatchEvent)
        .def("Focus", &Element::Focus)
        .def("GetAttribute", &GetAttribute)
        .def("GetElementById", &Element::GetElementById, ScriptObjectResult())
        .def("GetElementsByTagName", &FindElements<&Element::GetElementsByTagName>)
        .def("GetElementsByClassName", &FindElements<&Element::GetElementsByClassName>)
        .def("HasAttribute", &Element::HasAttribute)
        .def("HasChildNodes", &Element::HasChildNodes)
        .def("IsPseudoClassSet", &Element::IsPseudoClassSet)
        .def("InsertBefore", &Element::InsertBefore)
        .def("RemoveAttribute", &Element::RemoveAttribute)
        .def("RemoveChild", &Element::RemoveChild)
        .def("ReplaceChild", &Element::ReplaceChild)
        .def("ScrollIntoView", &Element::ScrollIntoView)
        .def("SetAttribute", &SetAttribute)
        .def("SetPseudoClass", &Element::SetPseudoClass)
        .def("SetClass", &Element::SetClass)
        .def("IsClassSet", &Element::IsClassSet)
        .def("Clone", &Clone)
        .add_property("absolute_left", &Element::GetAbsoluteLeft)
        .add_property("absolute_top", &Element::GetAbsoluteTop)
        .add_property("address", &GetAddress)
        .add_property("attributes", &MakeProxy<ElementAttributeProxy>)
        .add_property("child_nodes", &MakeProxy<ElementChildrenProxy>)
        .add_property("class_name", &Element::GetClassNames, &Element::SetClassNames)
        .add_property("client_left", &Element::GetClientLeft)
        .add_property("client_height", &Element::GetClientHeight)
        .add_property("client_top", &Element::GetClientTop)
        .add_property("client_width", &Element::GetClientWidth)
        .add_property("first_child", ReturnElement(&Element::GetFirstChild))
        .add_property("id", python::make_function(&Element::GetId, by_value), &Element::SetId)
        .add_property("inner_rml", static_cast<String (Element::*)() const>(&Element::GetInnerRML),
                      &Element::SetInnerRML)
        .add_property("last_child", ReturnElement(&Element::GetLastChild))
        .add_property("next_sibling", ReturnElement(&Element::GetNextSibling))
        .add_property("offset_height", &Element::GetOffsetHeight)
        .add_property("offset_left", &Element::GetOffsetLeft)
        .add_property("offset_parent", ReturnElement(&Element::GetOffsetParent))
        .add_property("offset_top", &Element::GetOffsetTop)
        .add_property("offset_width", &Element::GetOffsetWidth)
        .add_property("owner_document", ReturnElement(&Element::GetOwnerDocument))
        .add_property("parent_node", ReturnElement(&Element::GetParentNode))
        .add_property("previous_sibling", ReturnElement(&Element::GetPreviousSibling))
        .add_property("scroll_height", &Element::GetScrollHeight)
        .add_property("scroll_left", &Element::GetScrollLeft, &Element::SetScrollLeft)
        .def("ForceScrollLeft", &Element::ForceScrollLeft)
        .def("ForceScrollTop", &Element::ForceScrollTop)
        .def("LockDirty", &Element::LockDirty)
        .def("UnlockDirty", &Element::UnlockDirty)
        .def("LockLayout", &LockLayout<true>)
        .def("UnlockLayout", &LockLayout<false>)
        .def("SetAffectedByChildren", &Element::SetAffectedByChildren)
        .def("IsAffectedByChildren", &Element::IsAffectedByChildren)
        .def("SetLayoutAffectedByChildren", &Element::SetLayoutAffectedByChildren)
        .def("IsLayoutAffectedByChildren", &Element::IsLayoutAffectedByChildren)
        .def("ForceLayout", &Element::ForceLayout)
        .def("LockFormat", &Element::LockFormat)
        .def("UnlockFormat", &Element::UnlockFormat)
        .def("IsFormatLocked", &Element::IsFormatLocked)
        .add_property("scroll_top", &Element::GetScrollTop, &Element::SetScrollTop)
        .add_property("scroll_width", &Element::GetScrollWidth)
        .add_property("style", &MakeProxy<ElementStyleProxy>)
        .add_property("tag_name", python::make_function(&Element::GetTagName, by_value));
    // RegisterElementClass does this for the derived classes, but it needs a base, which Element
    // lacks here. The key must be the exact instancer type, since InitialiseFolioInterface looks
    // it up by typeid.
    class_definitions[typeid(ElementInstancerGeneric<Element>)] = definition.ptr();
    ShowToCollector<Element, &Traverse>(definition.ptr(), &Clear);
}

} // namespace Folio::Core::Python
