#pragma once

#include "document/values/String.h"
#include "document/values/Types.h"

#include <map>
#include <vector>

namespace Folio::Core {

class Decorator;
class Element;

/// The decorators of one element, drawn over its background and border.
///
/// A definition may name a decorator several times, for different pseudo-classes. All of them are loaded with the
/// definition, and the pseudo-classes that are active when the element is drawn only choose among them.
class ElementDecoration {
public:
    explicit ElementDecoration(Element* element) : element(element) {}
    ~ElementDecoration() noexcept(false) { ReleaseDecorators(); }
    ElementDecoration(const ElementDecoration&) = delete;
    ElementDecoration& operator=(const ElementDecoration&) = delete;

    /// For a new definition or a new box. Always true.
    bool ReloadDecorators();
    /// For other pseudo-classes.
    void DirtyDecorators();
    /// Nothing to draw until the next change.
    bool IsEmpty() const { return !decorators_dirty && active_decorators.empty(); }
    void RenderDecorators();

    /// Walks everything loaded, from index 0 until false.
    bool IterateDecorators(int& index, PseudoClassList& pseudo_classes, String& name, Decorator*& decorator,
                           uintptr_t& decorator_data) const;

private:
    /// One reference on the decorator, and what it made for this element.
    struct DecoratorHandle {
        Decorator* decorator;
        uintptr_t decorator_data;
    };
    struct Choice {
        PseudoClassList pseudo_classes; // none for the plain state
        size_t index;
    };

    size_t LoadDecorator(Decorator* decorator);
    void ReleaseDecorators();
    void UpdateActiveDecorators();

    Element* element;
    std::vector<DecoratorHandle> decorators;
    std::vector<size_t> active_decorators;         // in the order of drawing
    std::map<String, std::vector<Choice>> choices; // the most specific first
    bool decorators_dirty = false;
};

} // namespace Folio::Core
