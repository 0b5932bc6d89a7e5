#pragma once

#include "document/values/SharedReference.h"
#include "document/values/String.h"
#include "document/values/Types.h"

#include <map>
#include <memory>
#include <optional>
#include <vector>

namespace Folio::Core {

class Decorator;
class Element;

/// The decorators of one element, drawn over its background and border.
///
/// A definition may name a decorator several times, for different pseudo-classes. All of them are loaded with the
/// definition, and the pseudo-classes that are active when the element is drawn only choose among them.
///
/// What a decorator keeps for the element is made when it is first drawn: it depends on the layout, which is not known
/// yet when the definition changes, and must not be asked for there.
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
    /// Whether the definition names any, active or not.
    bool HasDecorators() const { return loaded && !loaded->decorators.empty(); }
    /// Nothing to draw until the next change.
    bool IsEmpty() const { return !decorators_dirty && (!loaded || loaded->active_decorators.empty()); }
    void RenderDecorators();

    /// Walks everything loaded, from index 0 until false.
    bool IterateDecorators(int& index, PseudoClassList& pseudo_classes, String& name, Decorator*& decorator,
                           uintptr_t& decorator_data);

private:
    /// The decorator, and what it made for this element.
    struct DecoratorHandle {
        SharedReference<Decorator> decorator;
        std::optional<uintptr_t> decorator_data;
    };
    struct Choice {
        PseudoClassList pseudo_classes; // none for the plain state
        size_t index;
    };
    struct Loaded {
        std::vector<DecoratorHandle> decorators;
        std::vector<size_t> active_decorators;         // in the order of drawing
        std::map<String, std::vector<Choice>> choices; // the most specific first
    };

    size_t LoadDecorator(Decorator* decorator);
    uintptr_t GetData(DecoratorHandle& handle);
    void ReleaseDecorators();
    void UpdateActiveDecorators();

    Element* element;
    /// Made with the first decorator, which most elements never get.
    std::unique_ptr<Loaded> loaded;
    bool decorators_dirty = false;
};

} // namespace Folio::Core
