#pragma once

#include "document/elements/ClipRegion.h"
#include "document/elements/Event.h"
#include "document/elements/EventDispatcher.h"
#include "document/elements/PartVisitor.h"
#include "document/layout/Box.h"
#include "document/layout/ElementScroll.h"
#include "document/layout/LayoutMemory.h"
#include "document/render/ElementBackground.h"
#include "document/render/ElementBorder.h"
#include "document/render/ElementDecoration.h"
#include "document/style/ElementStyle.h"
#include "document/style/Property.h"
#include "document/style/PropertyNameList.h"
#include "document/values/Dictionary.h"
#include "document/values/ScriptInterface.h"
#include "document/values/SharedReference.h"
#include "document/values/String.h"
#include "document/values/Types.h"
#include "document/values/Vector2.h"

#include <boost/container/small_vector.hpp>

#include <memory>
#include <optional>
#include <vector>

namespace Folio::Core {

class Context;
class Decorator;
class ElementDefinition;
class ElementDocument;
class ElementInstancer;
class ElementText;
class EventListener;
class FontFaceHandle;
class RenderInterface;
class StyleSheet;
class TransformState;

/// How far, in pixels, a finger moves before it scrolls. Negative: touches never scroll.
extern int scrollThreshold;

/// A node of a document: its tag, attributes, style, boxes, listeners and children.
///
/// Elements have a reference count. A parent holds one reference to each child; the instancer that made an element gets
/// it back when the last reference goes. A removed child still knows its former parent until that parent's next Update,
/// or outside every context until the next one of any context.
///
/// One rule keeps pointers to elements valid, although any handler of a page may remove any element at any time:
/// - Who keeps an element for longer than a call of the engine holds a reference (ElementReference).
/// - Within one call a plain pointer will do. What handlers remove meanwhile is released after the outermost call: see
///   DeferredRelease.
/// - The links inside a tree (parent, owner document, offset parent, focus child) are plain pointers to ancestors or
///   children. They are cleared when the tree that holds them comes apart, in ReleaseElements and DirtyStructure.
/// - A layout runs no handlers, so the tree stays as it is until all boxes are done: see EventDispatcher.
///
/// Children of the document come first, then those that are none of the page's business: scroll bars and other parts
/// of widgets.
///
/// Changes only mark what they make stale. Update, Render and the getters of positions and sizes bring it up to date,
/// so those getters may lay out the whole document first.
class Element : public ScriptInterface {
public:
    explicit Element(const String& tag);
    ~Element() noexcept(false) override;

    Element(const Element&) = delete;
    Element& operator=(const Element&) = delete;

    // Identity and classes

    const String& GetTagName() const { return tag_name; }
    const String& GetId() const { return id; }
    void SetId(const String& new_id);

    void SetClass(const String& class_name, bool activate);
    bool IsClassSet(const String& class_name) const;
    void SetClassNames(const String& class_names);
    String GetClassNames() const;

    void SetPseudoClass(const String& pseudo_class, bool activate);
    bool IsPseudoClassSet(const String& pseudo_class) const;
    bool ArePseudoClassesSet(const PseudoClassList& pseudo_classes) const;
    const PseudoClassList& GetActivePseudoClasses() const;

    virtual StyleSheet* GetStyleSheet() const;
    const ElementDefinition* GetDefinition();

    /// Names the element and its ancestors for messages: "span#id.class < div < body".
    String GetAddress(bool include_pseudo_classes = false) const;

    /// The first instancer stays.
    void SetInstancer(ElementInstancer* new_instancer);
    /// A copy with the same attributes and markup, without a parent; the caller owns its reference.
    Element* Clone();

    // Attributes

    template <typename T>
    void SetAttribute(const String& name, const T& value)
    {
        attributes.Set(name, value);
        OnAttributeChange({name});
    }
    template <typename T>
    T GetAttribute(const String& name, const T& default_value) const
    {
        return attributes.Get<T>(name, default_value);
    }
    const Variant* GetAttribute(const String& name) const { return attributes.Get(name); }
    bool HasAttribute(const String& name) const { return attributes.Get(name) != nullptr; }
    void RemoveAttribute(const String& name);
    /// Adds to the present ones.
    void SetAttributes(const Dictionary& new_attributes);
    const Dictionary& GetAttributes() const { return attributes; }
    int GetNumAttributes() const { return attributes.Size(); }
    template <typename T>
    bool IterateAttributes(int& index, String& name, T& value) const
    {
        return attributes.Iterate(index, name, value);
    }

    // Tree

    Element* GetParentNode() const { return parent; }
    virtual ElementDocument* GetOwnerDocument() const;
    Context* GetContext() const;
    RenderInterface* GetRenderInterface() const;

    Element* GetFirstChild() const;
    Element* GetLastChild() const;
    Element* GetNextSibling() const;
    Element* GetPreviousSibling() const;
    /// Any child, those outside the document included.
    Element* GetChild(int index) const
    {
        return index >= 0 && index < int(children.size()) ? children[index] : nullptr;
    }
    int GetNumChildren(bool include_non_dom_elements = false) const
    {
        return int(children.size()) - (include_non_dom_elements ? 0 : non_dom_child_count);
    }
    bool HasChildNodes() const { return GetNumChildren() > 0; }

    /// Refuses, with a message, an element that is this one or holds it.
    void AppendChild(Element* child, bool dom_element = true);
    void InsertBefore(Element* child, Element* adjacent_element);
    bool ReplaceChild(Element* inserted_element, Element* replaced_element);
    bool RemoveChild(Element* child);

    /// Also "#self", "#document" and "#parent".
    Element* GetElementById(const String& searched_id);
    void GetElementsByTagName(ElementList& elements, const String& tag);
    void GetElementsByClassName(ElementList& elements, const String& class_name);

    virtual void GetInnerRML(String& content) const;
    String GetInnerRML() const;
    /// Read as markup: text from outside goes through ElementDocument::CreateTextNode.
    void SetInnerRML(const String& rml);
    void AppendRML(const String& rml);

    EventDispatcher* GetEventDispatcher() const { return &event_dispatcher; }
    ElementStyle* GetStyle() const { return &style; }
    ElementBackground* GetElementBackground() const { return &background; }
    ElementBorder* GetElementBorder() const { return &border; }
    ElementDecoration* GetElementDecoration() const { return &decoration; }
    ElementScroll* GetElementScroll() const { return scroll ? &*scroll : nullptr; }
    bool IterateDecorators(int& index, PseudoClassList& pseudo_classes, String& name, Decorator*& decorator,
                           uintptr_t& decorator_data) const;

    // Properties

    bool SetProperty(const String& name, const String& value);
    bool SetProperty(const String& name, const Property& property);
    void RemoveProperty(const String& name);
    /// The computed value; null only for a name that nobody registered.
    const Property* GetProperty(const String& name) const { return style.GetProperty(name); }
    const Property* GetProperty(const StyleName& name) const { return style.GetProperty(name); }
    template <typename T>
    T GetProperty(const String& name) const
    {
        return ValueOf<T>(GetProperty(name));
    }
    template <typename T>
    T GetProperty(const StyleName& name) const
    {
        return ValueOf<T>(GetProperty(name));
    }
    /// The element's own value, from its inline style or its definition, or null.
    const Property* GetLocalProperty(const String& name) const { return style.GetLocalProperty(name); }
    const Property* GetLocalProperty(const StyleName& name) const { return style.GetLocalProperty(name); }
    float ResolveProperty(const String& name, float base_value) const;
    float ResolveProperty(const Property* property, float base_value) const;
    bool IterateProperties(int& index, PseudoClassList& pseudo_classes, String& name, const Property*& property);

    // Each out-parameter may be null.
    void GetBorderWidthProperties(const Property** top, const Property** bottom, const Property** left,
                                  const Property** right) const;
    void GetMarginProperties(const Property** top, const Property** bottom, const Property** left,
                             const Property** right) const;
    void GetPaddingProperties(const Property** top, const Property** bottom, const Property** left,
                              const Property** right) const;
    void GetDimensionProperties(const Property** width, const Property** height) const;
    void GetLocalDimensionProperties(const Property** width, const Property** height) const;
    void GetOverflow(int* overflow_x, int* overflow_y) const;

    // Positions in the keyword lists of the properties
    int GetPosition() const { return style.GetPosition(); }
    int GetFloat() const { return style.GetFloat(); }
    int GetClear() const { return style.GetClear(); }
    int GetDisplay() const { return style.GetDisplay(); }
    int GetWhitespace() const { return style.GetWhitespace(); }
    int GetTextAlign() const { return style.GetTextAlign(); }
    int GetDirection() const { return style.GetDirection(); }
    int GetTextTransform() const { return style.GetTextTransform(); }

    const Property* GetLineHeightProperty() const;
    const Property* GetVerticalAlignProperty() const;
    const Property* GetPerspective() const;
    const Property* GetPerspectiveOriginX() const;
    const Property* GetPerspectiveOriginY() const;
    const Property* GetTransform() const;
    const Property* GetTransformOriginX() const;
    const Property* GetTransformOriginY() const;
    const Property* GetTransformOriginZ() const;

    FontFaceHandle* GetFontFaceHandle() const { return font_face_handle; }

    // Update, rendering and layout

    void Update();
    void Render();
    /// Background, border or decorators have something new to show.
    void DirtyBox() { is_bare = false; }

    void UpdateLayout();
    virtual void DirtyLayout();
    virtual bool IsLayoutDirty() const;
    virtual void LockLayout(bool lock);
    virtual void DirtyFont();
    /// Lays this element out at once, in the present size of its parent.
    void ForceLayout();

    /// Between the two, appended children are only linked; the outermost UnlockDirty makes up for all of them.
    void LockDirty();
    void UnlockDirty();

    /// Whether a child that appears or vanishes makes the structure below this element stale.
    void SetAffectedByChildren(bool affected) { affected_by_children = affected; }
    bool IsAffectedByChildren() const { return affected_by_children; }
    /// Whether the size of the children matters to the layout outside.
    void SetLayoutAffectedByChildren(bool affected);
    bool IsLayoutAffectedByChildren() const { return layout_affected_by_children; }
    /// A locked element keeps its boxes and offsets whatever the layout does around it.
    void LockFormat() { format_locked = true; }
    void UnlockFormat()
    {
        format_locked = false;
        LayoutMemory::NoteChange(this);
    }
    bool IsFormatLocked() const { return format_locked; }

    /// Children came, went or vanished from sight: select again what depends on places among them. An open dirty guard
    /// of the document skips elements that had their turn. Forced, for a whole tree that leaves its place: everything
    /// below does the same, and forgets what it knew of the old place.
    void DirtyStructure(bool force = false);

    // Geometry

    void SetOffset(const Vector2f& offset, Element* new_offset_parent, bool fixed = false);
    Vector2f GetRelativeOffset(Box::Area area = Box::CONTENT);
    Vector2f GetAbsoluteOffset(Box::Area area = Box::CONTENT);
    float GetAbsoluteLeft() { return GetAbsoluteOffset(Box::BORDER).x; }
    float GetAbsoluteTop() { return GetAbsoluteOffset(Box::BORDER).y; }
    Element* GetOffsetParent() const { return offset_parent; }
    float GetOffsetLeft();
    float GetOffsetTop();
    float GetOffsetWidth();
    float GetOffsetHeight();

    void SetBox(const Box& box);
    void AddBox(const Box& box);
    /// A negative index gives the main box, one past the end the last.
    const Box& GetBox(int index = 0);
    int GetNumBoxes();

    void SetClientArea(Box::Area area) { client_area = area; }
    Box::Area GetClientArea() const { return client_area; }
    float GetClientLeft();
    float GetClientTop();
    float GetClientWidth();
    float GetClientHeight();

    void SetContentBox(const Vector2f& offset, const Vector2f& size);
    /// From then on the layout can't change the content box.
    void ForceContentBox(const Vector2f& offset, const Vector2f& size);

    float GetScrollLeft();
    float GetScrollTop();
    float GetScrollWidth();
    float GetScrollHeight();
    void SetScrollLeft(float left);
    void SetScrollTop(float top);
    /// Without limits, scroll bars and events.
    void ForceScrollLeft(float left);
    void ForceScrollTop(float top);
    void ScrollIntoView(bool align_with_top = true);

    /// The point lies in the element's own plane: see Project.
    virtual bool IsPointWithinElement(const Vector2f& point);
    bool IsVisible() const { return visible; }
    /// For the owner of a very long list. An element that is out of view keeps its place in the layout, but is neither
    /// drawn nor hit, and is updated only after children came or went below it.
    void SetOutOfView(bool is_out_of_view);
    float GetZIndex() const { return z_index; }
    /// The point of the element's plane that shows at a point of the screen.
    Vector2f Project(const Vector2f& point);

    void ForceLocalStackingContext();
    void DirtyStackingContext();
    bool IsClippingEnabled();
    int GetClippingIgnoreDepth();

    TransformState* GetTransformState() const { return transform_state.get(); }
    void DirtyTransformState(bool perspective, bool transform, bool parent_transform);
    void UpdateTransformState();
    /// Each out-parameter may be null.
    void GetEffectiveTransformState(TransformState** local_perspective, TransformState** perspective,
                                    TransformState** transform);

    /// This element as a text, or null. Layout asks every element, so this is quicker than a cast.
    virtual ElementText* AsText() { return nullptr; }
    virtual float GetBaseline() { return 0; }
    /// The size that a replaced element has by itself; false when it has none.
    virtual bool GetIntrinsicDimensions(Vector2f&) { return false; }

    // Events and focus

    void AddEventListener(const String& event, EventListener* listener, bool in_capture_phase = false);
    void RemoveEventListener(const String& event, EventListener* listener, bool in_capture_phase = false);
    void RemoveAllEventListeners(const String& event);
    /// True when nobody stopped the event.
    bool DispatchEvent(const String& event, const Dictionary& parameters, bool interruptible = false,
                       Event::StealAction on_steal = nullptr);
    /// The element's own answer to an event, at the target and while it bubbles.
    virtual void ProcessEvent(Event& event);

    bool Focus();
    void Blur();
    void Click();
    Element* GetFocusLeafNode();

    /// The host is about to go: let go of what belongs to it, and ignore what still calls back.
    void Detach();
    bool IsDetached() const { return detached; }

    void OnReferenceDeactivate() override;

protected:
    /// The elements that it was built with and holds, wherever they are now: a script may take them out.
    virtual void VisitParts(const PartVisitor& visit) const;
    virtual void OnUpdate() {}
    virtual void OnRender() {}
    virtual void OnLayout() {}
    virtual void OnDetach() {}
    /// This element or an ancestor was removed, has not come back, and lives on because somebody holds it.
    virtual void OnOrphan();
    virtual void OnAttributeChange(const AttributeNameList& changed_attributes);
    virtual void OnPropertyChange(const PropertyNameList& changed_properties);
    /// These two run on the child itself and on every ancestor.
    virtual void OnChildAdd(Element* child);
    virtual void OnChildRemove(Element* child);
    virtual void GetRML(String& content) const;

    bool detached = false;

private:
    friend class Context;
    friend class ElementDocument;
    friend class ElementStyle;
    friend class LayoutEngine;
    friend class LayoutInlineBox;
    friend class LayoutBlockBox;
    friend class LayoutMemory;
    friend class ElementScroll;
    friend class ElementUtilities;

    static void ReportInvalidProperty();
    template <typename T>
    static T ValueOf(const Property* property)
    {
        if (!property)
            return ReportInvalidProperty(), T();
        return property->Get<T>();
    }

    bool CanAdopt(const Element* child) const;
    using ConstElementList = boost::container::small_vector<const Element*, 8>;
    /// Adds the parts of this element, and of all below it, that a script has put elsewhere.
    void AddDisplacedParts(ConstElementList& trees) const;
    void AdoptChild(Element* child, size_t position, bool dom_element);
    static void LeaveParent(Element* child);
    /// Whether that one is this element or somewhere below it.
    bool Holds(const Element* descendant) const;
    /// False for one that was removed and still knows its former parent.
    bool IsAmongSiblings() const;
    /// -1 outside the document.
    int GetPlaceAmongSiblings() const;
    /// The next update reaches this element even when it or an ancestor is out of view.
    void RequestUpdate();
    void ReleaseElements(ElementList& elements);
    /// Takes care of the removed children of all elements that no context updates. They may hold each other.
    static void ReleaseStrandedElements();
    void ForgetFormerAncestors();

    void UpdateVisibility();
    void UpdateZIndex();
    void UpdateFont();

    void DirtyOffset();
    void UpdateOffset();
    /// The shift of "position: relative".
    Vector2f GetPositionOffset() const;
    void UpdateAbsolutePosition();
    void UpdateAbsoluteOffset();
    /// The element's own value for one of its sides, unless that is "auto".
    const Property* GetSetLength(const String& name) const;
    void OnBoxChange();
    void ScrollTo(Vector2f offset);
    /// To the end of the content at most.
    void LimitScrollOffset();

    void RenderBox();
    bool IsBoxInClipRegion();
    int GetStackingCategory();
    void BuildLocalStackingContext();
    void BuildStackingContext(ElementList& new_stacking_context);
    void DirtyClipping();
    void UpdateClipping();

    void UpdatePerspective(const Vector2f& position, const Vector2f& size);
    void UpdateTransform(const Vector2f& position, const Vector2f& size);
    void UpdateParentTransform();
    float ResolveOrigin(const Property* origin, float size) const;

    void ProcessPress(const Event& event);
    void ProcessWheel(Event& event);
    void ProcessTouchScroll(Event& event);

    // What every frame reads comes first and close together: a whole page doesn't fit into the processor's cache, and
    // an element that changed nothing should cost a few lines of it.

    Element* parent = nullptr;
    mutable ElementDocument* owner_document = nullptr;
    ElementList children; // those of the document first
    ElementList update_children;
    ElementList removed_children;
    ElementList stacking_context;
    int non_dom_child_count = 0;
    mutable int last_place = 0; // among the siblings, when somebody asked
    float z_index = 0;

    /// Grows whenever an element of any document moves, turns, clips or changes its parent. What follows from the
    /// ancestors is remembered together with it, so that an unchanged page is drawn without a look at them.
    static uint64_t arrangement;
    uint64_t untransformed_at = 0;
    uint64_t out_of_sight_at = 0;
    uint64_t clip_region_known_at = 0;
    ClipRegion clip_region;
    int clipping_ignore_depth = 0;

    bool is_bare = false;               // neither background, border nor decorators have anything to draw
    signed char stacking_category = -1; // -1 until it is asked for
    bool visible = true;
    bool out_of_view = false;
    bool update_requested = true;
    bool has_place = true; // among its siblings: it is displayed, visible or not
    bool local_stacking_context = false;
    bool local_stacking_context_forced = false;
    bool stacking_context_dirty = false;
    bool clipping_enabled = false;
    bool clipping_dirty = true;
    bool perspective_dirty = true;
    bool transform_dirty = true;
    bool parent_transform_dirty = true;
    bool absolute_offset_dirty = true;
    bool offset_fixed = false;
    bool content_box_forced = false;
    bool touch_dragging_x = false;
    bool touch_dragging_y = false;
    bool structure_dirtying = false;
    bool receives_focus = false;
    bool affected_by_children = true;
    bool layout_affected_by_children = true;
    bool format_locked = false;

    std::unique_ptr<TransformState> transform_state;

    // The border box of the main box: on the screen, and relative to that of the offset parent.
    Vector2f absolute_offset{0, 0};
    boost::container::small_vector<Box, 1> boxes;
    Element* offset_parent = nullptr;
    Vector2f layout_offset{0, 0};
    Vector2f scroll_offset{0, 0};
    Vector2f content_offset{0, 0};
    Vector2f content_box{0, 0};
    Box::Area client_area = Box::PADDING;
    LayoutMemory layout_memory;

    SharedReference<FontFaceHandle> font_face_handle;
    Element* focus_child = nullptr;
    Vector2i touch_start{-1, -1};
    Vector2i touch_last{-1, -1};
    unsigned int dirty_pass = 0; // the last pass of a document's dirty guard that met this element

    String tag_name;
    String id;
    SharedReference<ElementInstancer> instancer;
    Dictionary attributes;

    // Members, so that an element is one allocation. They come last, because they use the rest as they are destroyed.
    mutable EventDispatcher event_dispatcher{this};
    mutable ElementStyle style{this};
    mutable ElementBackground background{this};
    mutable ElementBorder border{this};
    mutable ElementDecoration decoration{this};
    mutable std::optional<ElementScroll> scroll{this}; // goes before the children
};

} // namespace Folio::Core
