#pragma once

#include "document/elements/ElementReference.h"
#include "document/elements/EventListener.h"
#include "document/elements/PartVisitor.h"
#include "document/values/Vector2.h"

#include <memory>

namespace Folio::Core {

class Element;
class WidgetSliderScroll;

/// The scroll bars of one element, and the corner between them.
///
/// Bars are ordinary elements outside the document tree, made when a layout first needs them
/// and only hidden afterwards. Their looks come from the page's style sheets alone: without
/// rules for their tags they have no size. A bar that moves sends "scrollchange", which sets
/// the owner's scroll offset, which puts the bar where it already is: there it settles.
/// A page's script can reach them and take them away. What it took stays away.
class ElementScroll : public EventListener {
public:
    enum Orientation { VERTICAL = 0, HORIZONTAL = 1 };

    explicit ElementScroll(Element* element);
    ElementScroll(const ElementScroll&) = delete;
    ElementScroll& operator=(const ElementScroll&) = delete;
    ~ElementScroll() noexcept override;

    /// Repeats the steps of an arrow that is held down.
    void Update();

    /// Shows a bar and measures its thickness against the element's width.
    void EnableScrollbar(Orientation orientation, float element_width);
    void DisableScrollbar(Orientation orientation);
    /// Moves the bar to the element's scroll offset.
    void UpdateScrollbar(Orientation orientation);

    Element* GetScrollbar(Orientation orientation) const { return *scrollbars[orientation].element; }
    /// Thickness of the bar, 0 while it is off.
    float GetScrollbarSize(Orientation orientation) const
    {
        return IsShown(orientation) ? scrollbars[orientation].size : 0;
    }

    /// Sizes and places the bars after the element was laid out.
    void FormatScrollbars();

    void VisitParts(const PartVisitor& visit) const;
    void ProcessEvent(Event& event) override;
    bool IsEnginePart() const override { return true; }

private:
    struct Scrollbar {
        Scrollbar();
        ~Scrollbar() noexcept;

        ElementReference element;
        std::unique_ptr<WidgetSliderScroll> widget;
        bool enabled = false;
        float size = 0;
    };

    /// Whether the owner still has that bar or corner.
    bool Has(const ElementReference& part) const;
    bool IsShown(Orientation orientation) const
    {
        return scrollbars[orientation].enabled && Has(scrollbars[orientation].element);
    }
    void CreateScrollbar(Orientation orientation);
    void CreateCorner();
    Vector2f GetBlockOfBar(Orientation orientation, const Vector2f& block) const;
    void FormatScrollbar(Orientation orientation, const Vector2f& containing_block);
    void FormatCorner(const Vector2f& containing_block);
    /// How far the element can scroll, and how much of that it has scrolled.
    float GetScrollRange(Orientation orientation) const;
    float GetScrolledFraction(Orientation orientation) const;

    Element* element;
    Scrollbar scrollbars[2];
    ElementReference corner;
};

} // namespace Folio::Core
