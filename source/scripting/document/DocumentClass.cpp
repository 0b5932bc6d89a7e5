/*
 * Registers the script classes of pages and text nodes. Members that suit scripts are bound
 * directly; small functions adapt the others by filling in an argument, handing over a new element
 * or converting between wide text and UTF-8.
 */
#include "document/elements/Context.h"
#include "document/text/ElementTextDefault.h"
#include "scripting/document/Converters.h"
#include "scripting/document/ElementDocumentWrapper.h"
#include "scripting/document/ElementInterface.h"

namespace python = boost::python;

namespace Folio::Core::Python {
namespace {

void Show(ElementDocument& document)
{
    document.Show(ElementDocument::FOCUS);
}

// The engine's maker is a template argument, so each instance is a plain function that
// Boost.Python can bind, and the new element's reference passes through TakeNewElement.
template <Element* (ElementDocument::*create)(const String&)>
python::object Create(ElementDocument& document, const String& text)
{
    return TakeNewElement((document.*create)(text));
}

String GetText(const ElementText& element)
{
    String text;
    return element.GetText().ToUTF8(text);
}

void SetText(ElementText& element, const String& text)
{
    element.SetText(WString(text));
}

} // namespace

void ElementInterface::RegisterDocument()
{
    // The two forms of Show differ in their number of arguments: without one the page is shown
    // with FOCUS, otherwise with the script's own flags.
    RegisterElementClass<ElementDocument, Element, ElementDocumentWrapper>("Document")
        .def("PullToFront", &ElementDocument::PullToFront)
        .def("PushToBack", &ElementDocument::PushToBack)
        .def("Show", &Show)
        .def("Show", &ElementDocument::Show)
        .def("Hide", &ElementDocument::Hide)
        .def("Close", &ElementDocument::Close)
        .def("CreateElement", &Create<&ElementDocument::CreateElement>)
        .def("CreateTextNode", &Create<&ElementDocument::CreateTextNode>)
        .def("GuardDirty", &ElementDocument::GuardDirty)
        .add_property(
            "title",
            python::make_function(&ElementDocument::GetTitle, python::return_value_policy<python::return_by_value>()),
            &ElementDocument::SetTitle)
        .add_property("context", python::make_function(&ElementDocument::GetContext, ScriptObjectResult()));
}

void ElementInterface::RegisterText()
{
    // A base must be registered before the class that names it. Scripts can't make this one; it
    // links Text to Element.
    python::class_<ElementText, python::bases<Element>, boost::noncopyable>("IElementText", python::no_init);
    RegisterElementClass<ElementTextDefault, ElementText>("Text").add_property("text", &GetText, &SetText);
}

} // namespace Folio::Core::Python
