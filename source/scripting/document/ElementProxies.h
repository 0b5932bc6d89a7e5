/*
 * Three views of an element that scripts hold in place of the element itself, each built around a
 * KeptObject. That handle keeps the element's script object alive for as long as the view exists,
 * and Traverse reports it to the collector. The lengths are asked from the element at each call,
 * so they follow its present state and are not a snapshot.
 */
#pragma once

#include "document/elements/Element.h"
#include "scripting/document/KeptObject.h"

namespace Folio::Core::Python {

/// What scripts see as an element's "style": its properties as attributes, with "_" for "-".
class ElementStyleProxy {
public:
    explicit ElementStyleProxy(Element* element) : element(element) {}
    static void InitialisePythonInterface();
    int Traverse(visitproc visit, void* arg) const { return element.Traverse(visit, arg); }

private:
    static String GetAttribute(const ElementStyleProxy& proxy, const String& name);
    static void SetAttribute(const ElementStyleProxy& proxy, const String& name, const String& value);

    // KeptObject turns an element without a script object into null, and Len goes straight through
    // the pointer, so a view needs an element that has one.
    KeptObject<Element> element;
};

/// An element's "child_nodes".
class ElementChildrenProxy {
public:
    explicit ElementChildrenProxy(Element* element) : element(element) {}
    static void InitialisePythonInterface();
    int Traverse(visitproc visit, void* arg) const { return element.Traverse(visit, arg); }

private:
    static int Len(const ElementChildrenProxy& proxy) { return proxy.element->GetNumChildren(); }
    static Element* GetItem(const ElementChildrenProxy& proxy, int index);

    KeptObject<Element> element;
};

/// An element's "attributes".
class ElementAttributeProxy {
public:
    /// One of them, as it was when it was read.
    struct AttributeProxy {
        String name;
        String value;
    };

    explicit ElementAttributeProxy(Element* element) : element(element) {}
    static void InitialisePythonInterface();
    int Traverse(visitproc visit, void* arg) const { return element.Traverse(visit, arg); }

private:
    static int Len(const ElementAttributeProxy& proxy) { return proxy.element->GetNumAttributes(); }
    static AttributeProxy GetItem(const ElementAttributeProxy& proxy, int index);

    KeptObject<Element> element;
};

} // namespace Folio::Core::Python
