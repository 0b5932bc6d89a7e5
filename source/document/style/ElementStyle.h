#pragma once

#include "document/style/ElementStyleCache.h"
#include "document/style/Property.h"
#include "document/style/PropertyNameList.h"
#include "document/values/SharedReference.h"
#include "document/values/Types.h"

#include <initializer_list>
#include <map>
#include <memory>
#include <vector>

namespace Folio::Core {

class Element;
class ElementDefinition;
class PropertyDictionary;
class StyleSheet;

/// The style of one element: its classes, its active pseudo-classes, its inline declarations and the
/// definition that the document's style sheet selects for it.
///
/// A property is looked up in the inline declarations, then in the definition, then, if it is
/// inherited, in the same way on each ancestor, and at last among the defaults. An inherited value is
/// the ancestor's own property object.
///
/// Changes of classes and rules only mark definitions as dirty; the element's update selects them
/// anew, and until then the old ones answer. Changes of values are told to the element, and to those
/// descendants that inherit them, at once.
class ElementStyle {
public:
    explicit ElementStyle(Element* element);
    ~ElementStyle();
    ElementStyle(const ElementStyle&) = delete;
    ElementStyle& operator=(const ElementStyle&) = delete;

    /// Brought up to date first; null when no rule is about this element. The style keeps the reference.
    const ElementDefinition* GetDefinition();
    void UpdateDefinition();
    /// Updates until no definition is pending; rules that never agree are given up after some rounds.
    void SettleDefinitions();
    StyleSheet* GetStyleSheet() const;

    void SetClass(const String& class_name, bool activate);
    bool IsClassSet(const String& class_name) const;
    const StringList& GetClasses() const { return classes; }
    /// Blank-separated.
    void SetClassNames(const String& class_names);
    String GetClassNames() const;

    void SetPseudoClass(const String& pseudo_class, bool activate);
    bool IsPseudoClassSet(const String& pseudo_class) const;
    const PseudoClassList& GetActivePseudoClasses() const { return pseudo_classes; }

    /// Sets an inline declaration. False, with nothing changed, when the value can't be parsed or the
    /// name isn't registered.
    bool SetProperty(const String& name, const String& value);
    bool SetProperty(const String& name, const Property& property);
    void RemoveProperty(const String& name);

    /// Null only for a name that is neither declared nor registered.
    const Property* GetProperty(const String& name) const;
    const Property* GetProperty(const StyleName& name) const { return GetProperty(name.GetNumber()); }
    const Property* GetProperty(int name_number) const;
    /// The names of all properties that the element itself has.
    PropertyNameList GetLocalNames() const;
    /// What the element itself has, without inheritance and defaults.
    const Property* GetLocalProperty(const String& name) const;
    const Property* GetLocalProperty(const StyleName& name) const { return GetLocalProperty(name.GetNumber()); }
    const Property* GetLocalProperty(int name_number) const;

    /// The value in pixels or degrees. By object, "em" always means the element's own font size; by
    /// name, "font-size" refers to the parent's, and angles are not resolved.
    float ResolveProperty(const Property* property, float base_value) const;
    float ResolveProperty(const String& name, float base_value) const;

    /// Walks inline declarations and then the definition, from index 0 until false.
    bool IterateProperties(int& index, PseudoClassList& property_pseudo_classes, String& name,
                           const Property*& property);

    /// The definitions of the element and of everything below have to be selected anew.
    void DirtyDefinition();
    void DirtyChildDefinitions();
    /// The children changed: the definitions that depend on places among them have to be selected anew,
    /// or on there being none.
    void DirtyStructure();

    /// While a document is parsed, its elements are not told of changes of style, because each would be told several
    /// times. `UpdateTree` then selects the definitions of the whole tree, and tells each element once.
    void DeferUpdates() { updates_deferred = true; }
    bool AreUpdatesDeferred() const { return updates_deferred; }
    void UpdateTree();
    /// All that the element inherits, and all rules that apply to it, may be different from now on.
    void OnParentChange();

    struct Copy {
        Element* element;
        Element* original;
    };
    /// From now on each copy has the style that its original has at this moment, wherever the copy stands. They make up
    /// one tree, its top first, which also gets the pseudo-class; those that only the pointer or the focus gave are
    /// left out.
    static void Imitate(const std::vector<Copy>& copies, const String& pseudo_class);

    // Tell the element, and then whoever inherits from it, that values changed.
    void DirtyProperty(const String& name);
    void DirtyProperties();
    void DirtyProperties(const PropertyNameList& names);
    void DirtyInheritedProperties(const PropertyNameList& names);
    /// For a new font size: whatever is measured in it has changed too.
    void DirtyEmProperties();
    void DirtyRemProperties();

    // Top, bottom, left, right; null arguments are passed over.
    void GetBorderWidthProperties(const Property** top, const Property** bottom, const Property** left,
                                  const Property** right) const;
    void GetMarginProperties(const Property** top, const Property** bottom, const Property** left,
                             const Property** right) const;
    void GetPaddingProperties(const Property** top, const Property** bottom, const Property** left,
                              const Property** right) const;
    void GetDimensionProperties(const Property** width, const Property** height) const;
    void GetLocalDimensionProperties(const Property** width, const Property** height) const;
    void GetOverflow(int* overflow_x, int* overflow_y) const;
    int GetPosition() const { return cache.Get(ElementStyleCache::POSITION, *this); }
    int GetFloat() const { return cache.Get(ElementStyleCache::FLOAT, *this); }
    int GetClear() const { return cache.Get(ElementStyleCache::CLEAR, *this); }
    int GetDisplay() const { return cache.Get(ElementStyleCache::DISPLAY, *this); }
    int GetWhitespace() const { return cache.Get(ElementStyleCache::WHITE_SPACE, *this); }
    const Property* GetLineHeightProperty() const;
    int GetTextAlign() const { return cache.Get(ElementStyleCache::TEXT_ALIGN, *this); }
    int GetDirection() const { return cache.Get(ElementStyleCache::DIRECTION, *this); }
    int GetTextTransform() const { return cache.Get(ElementStyleCache::TEXT_TRANSFORM, *this); }
    const Property* GetVerticalAlignProperty() const;

    const Property* GetPerspective() const;
    const Property* GetPerspectiveOriginX() const;
    const Property* GetPerspectiveOriginY() const;
    const Property* GetTransform() const;
    const Property* GetTransformOriginX() const;
    const Property* GetTransformOriginY() const;
    const Property* GetTransformOriginZ() const;

    /// How often each property was asked for, in the whole process.
    static const std::map<String, int>* GetPropCounter();

private:
    struct Request {
        const StyleName& name;
        const Property** result; ///< May be null.
    };

    template <typename Visitor>
    void ForEachChild(Visitor visit) const;

    SharedReference<ElementDefinition> SelectDefinition();
    void ApplyDefinition();
    void MarkChildDefinitions();
    void MarkAncestors();
    void DirtyForClasses(const StringList& changed_classes);

    PropertyDictionary& LocalProperties();
    /// `GetLocalProperty`, inlined into the walk along the ancestors.
    const Property* FindDeclared(int name_number) const;
    PropertyNameList FindPropertiesIn(Property::Unit unit) const;
    bool MayHaveUnit(Property::Unit unit) const;
    float Resolve(const Property& property, float base_value) const;
    float ResolveNamed(const Property& property, float base_value) const;
    float ResolveRelativeFontSize(const Property& property) const;
    bool FollowsParentFontSize() const;
    void GetProperties(std::initializer_list<Request> requests) const;

    Element* element;
    StringList classes;
    PseudoClassList pseudo_classes;
    std::unique_ptr<PropertyDictionary> local_properties;
    SharedReference<ElementDefinition> definition;
    mutable ElementStyleCache cache;
    bool definition_dirty = true;
    bool child_definition_dirty = true;
    bool updates_deferred = false;
    bool definition_fixed = false;    ///< It is another element's.
    bool has_placed_children = false; ///< Whether a child's definition ever depended on its place.
};

} // namespace Folio::Core
