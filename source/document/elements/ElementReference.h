/*
 * Holds one counted reference to an element for as long as the object lives, or none when it is
 * null. Taking a pointer or copying adds a reference, while moving hands over the existing one and
 * leaves the source null. Comparisons look at the address alone.
 */
#pragma once

#include <functional>

namespace Folio::Core {

class Element;

/// Counted reference to an element, compared by identity.
class ElementReference {
public:
    ElementReference(Element* element = nullptr);
    ElementReference(const ElementReference& other);
    ElementReference(ElementReference&& other) noexcept : element(other.element) { other.element = nullptr; }
    ~ElementReference() noexcept(false);

    ElementReference& operator=(Element* other);
    ElementReference& operator=(const ElementReference& other) { return *this = other.element; }

    explicit operator bool() const { return element != nullptr; }
    Element* operator*() const { return element; }
    Element* operator->() const { return element; }

    bool operator==(const ElementReference& other) const { return element == other.element; }
    bool operator!=(const ElementReference& other) const { return element != other.element; }
    bool operator==(const Element* other) const { return element == other; }
    bool operator!=(const Element* other) const { return element != other; }
    // std::less gives a total order even for unrelated pointers, which the built-in operator does
    // not promise.
    bool operator<(const ElementReference& other) const { return std::less<>()(element, other.element); }

private:
    Element* element;
};

} // namespace Folio::Core
