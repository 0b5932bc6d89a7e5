#include "scripting/document/ElementInterface.h"

#include "document/elements/ElementDocument.h"
#include "document/elements/ElementHandle.h"
#include "document/render/ElementImage.h"
#include "scripting/document/Collector.h"
#include "scripting/document/ElementInstancer.h"
#include "scripting/document/ElementProxies.h"
#include "scripting/document/KeptObject.h"
#include "scripting/document/VectorInterface.h"

#include <boost/python/enum.hpp>
#include <boost/python/to_python_converter.hpp>

namespace python = boost::python;

namespace Folio::Core::Python {

std::map<String, PyObject*> class_definitions;

namespace {

using KeptElements = std::vector<KeptObject<Element>>;

int TraverseElements(const KeptElements& elements, visitproc visit, void* arg)
{
    for (const KeptObject<Element>& element : elements) {
        if (const int stop = element.Traverse(visit, arg))
            return stop;
    }
    return 0;
}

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

    RegisterElement();
    RegisterDocument();
    RegisterText();
    RegisterElementClass<ElementImage, Element>("Image");
    RegisterMedia();
    RegisterElementClass<ElementHandle, Element>("Handle");
}

void ElementInterface::InitialiseFolioInterface()
{
    static constexpr const char* classes_of_tags[][2] = {
        {"*", "Element"},     {"#text", "Text"},
        {"body", "Document"}, {"handle", "Handle"},
        {"img", "Image"},     {"dud", "Dud"},
        {"camera", "Camera"}, {"sound", "Sound"},
        {"spine", "Spine"},   {"spinetrack", "SpineTrack"},
        {"pelio", "Pelio"},
    };
    for (const auto& [tag, class_name] : classes_of_tags)
        ElementInstancer::Register(tag, class_definitions.at(class_name));
}

} // namespace Folio::Core::Python
