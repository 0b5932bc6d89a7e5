/*
 * Registers the script classes for elements and then puts them in the place of the engine's
 * instancers. The first step fills class_definitions by instancer type; the second looks up each
 * registered tag there, so it must come later.
 */
#include "scripting/document/ElementInterface.h"

#include "document/elements/ElementDocument.h"
#include "document/elements/ElementHandle.h"
#include "document/elements/Factory.h"
#include "document/render/ElementImage.h"
#include "document/values/Assert.h"
#include "scripting/document/Collector.h"
#include "scripting/document/ElementInstancer.h"
#include "scripting/document/ElementProxies.h"
#include "scripting/document/KeptObject.h"
#include "scripting/document/VectorInterface.h"

#include <boost/python/enum.hpp>
#include <boost/python/to_python_converter.hpp>

namespace python = boost::python;

namespace Folio::Core::Python {

std::map<std::type_index, PyObject*> class_definitions;

namespace {

using KeptElements = std::vector<KeptObject<Element>>;

// A visitor that returns anything but 0 wants to stop, and its result must be passed on unchanged.
int TraverseElements(const KeptElements& elements, visitproc visit, void* arg)
{
    for (const KeptObject<Element>& element : elements) {
        if (const int stop = element.Traverse(visit, arg))
            return stop;
    }
    return 0;
}

// An item of a list reaches scripts as the element's own script object. The converter must return
// a new reference, hence the incref.
struct KeptElementConverter {
    static PyObject* convert(const KeptObject<Element>& element)
    {
        return python::incref(element.GetScriptObject().ptr());
    }
};

} // namespace

void ElementInterface::InitialisePythonInterface()
{
    ElementStyleProxy::InitialisePythonInterface();
    ElementChildrenProxy::InitialisePythonInterface();
    ElementAttributeProxy::InitialisePythonInterface();
    python::to_python_converter<KeptObject<Element>, KeptElementConverter>();
    ShowToCollector<KeptElements, &TraverseElements>(
        VectorInterface<KeptObject<Element>, Element*>("ElementList").GetClass());
    python::enum_<ElementDocument::FocusFlags>("focus")
        .value("NONE", ElementDocument::NONE)
        .value("FOCUS", ElementDocument::FOCUS)
        .value("MODAL", ElementDocument::MODAL);

    // Comes before the other element classes, because Boost.Python needs a base registered before
    // the classes derived from it.
    RegisterElement();
    RegisterDocument();
    RegisterText();
    RegisterElementClass<ElementImage, Element>("Image");
    RegisterMedia();
    RegisterElementClass<ElementHandle, Element>("Handle");
}

void ElementInterface::InitialiseFolioInterface()
{
    for (const String& tag : Factory::GetElementTags()) {
        const Core::ElementInstancer& instancer = *Factory::GetElementInstancer(tag);
        // This tag already makes script elements, perhaps of a class that a script registered, and
        // must keep it.
        if (dynamic_cast<const ElementInstancer*>(&instancer))
            continue;
        // The type is that of the actual instancer: a tag served by
        // ElementInstancerGeneric<ElementImage> finds the class "Image".
        const auto definition = class_definitions.find(typeid(instancer));
        const bool is_known = definition != class_definitions.end();
        FOLIO_ASSERTMSG(is_known, (tag + " has no script class: call RegisterElementClass").CString());
        // A null class is known but not installed, so the engine goes on making those elements
        // itself.
        if (is_known && definition->second)
            ElementInstancer::Register(tag, definition->second);
    }
}

} // namespace Folio::Core::Python
