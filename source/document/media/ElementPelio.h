#pragma once

#include "document/elements/Element.h"

namespace pelio2d {
class Node;
}

namespace Folio::Core {

/// The tag "pelio": shows a node of the engine's scene, which a script puts in, amid the document.
///
/// The node is held, and runs, until another one or null takes its place.
class ElementPelio : public Element {
public:
    explicit ElementPelio(const String& tag) : Element(tag) {}
    ~ElementPelio() noexcept(false) override;

    void SetNode(pelio2d::Node* new_node);
    pelio2d::Node* GetNode() const { return detached ? nullptr : node; }

    /// The node's, where the attributes "width" and "height" say nothing else.
    bool GetIntrinsicDimensions(Vector2f& dimensions) override;

protected:
    void OnRender() override;
    void OnDetach() override;

private:
    pelio2d::Node* node = nullptr;
};

} // namespace Folio::Core
