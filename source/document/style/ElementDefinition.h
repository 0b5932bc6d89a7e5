#pragma once

#include "document/style/PropertyDictionary.h"
#include "document/style/PropertyNameList.h"
#include "document/style/StyleSheetNode.h"
#include "document/values/ReferenceCountable.h"
#include "document/values/SharedReference.h"
#include "document/values/Types.h"

#include <map>
#include <optional>
#include <vector>

namespace Folio::Core {

class Decorator;
class FontEffect;

/// The style that one selection of rules gives an element, under all of its pseudo-classes at once:
/// a change of pseudo-classes only picks among values that are ready here.
///
/// Shared by all elements with the same selection, and never changed after `Initialise`.
class ElementDefinition : public ReferenceCountable {
public:
    /// What else a change of a pseudo-class touches, besides values of this element.
    enum PseudoClassVolatility {
        STABLE = 0,
        FONT_VOLATILE = 1,      ///< A font effect: the element's text is built anew.
        STRUCTURE_VOLATILE = 2, ///< Rules of descendants: their definitions are selected anew.
    };

    using DecoratorMap = std::map<String, SharedReference<Decorator>>;
    using PseudoClassDecoratorMap = std::map<StringList, DecoratorMap>;
    using FontEffectMap = std::map<String, FontEffect*>;

    ElementDefinition();
    ~ElementDefinition() noexcept(false) override;

    /// The nodes by rising specificity; of equals the later wins.
    void Initialise(const StyleSheetNode::NodeList& nodes);

    /// The value under these active pseudo-classes, or null.
    const Property* GetProperty(const String& name, const PseudoClassList& pseudo_classes) const;
    const Property* GetProperty(int name_number, const PseudoClassList& pseudo_classes) const
    {
        if (name_number < 0 || name_number >= static_cast<int>(places.size()) || !places[name_number])
            return nullptr;

        const Values& found = values[places[name_number] - 1];
        const Property* alternative = found.alternatives.empty() ? nullptr : found.FindAlternative(pseudo_classes);
        return alternative ? alternative : found.plain ? &*found.plain : nullptr;
    }
    /// Adds the names of all properties that have a value under these pseudo-classes.
    void GetDefinedProperties(PropertyNameList& names, const PseudoClassList& pseudo_classes) const;
    /// Adds those whose value may change with the one pseudo-class, be it switched on or off.
    void GetDefinedProperties(PropertyNameList& names, const PseudoClassList& pseudo_classes,
                              const String& pseudo_class) const;
    /// Walks the values, from index 0 until false: the plain ones, then those of active pseudo-classes.
    bool IterateProperties(int& index, const PseudoClassList& pseudo_classes, PseudoClassList& property_pseudo_classes,
                           String& name, const Property*& property) const;

    /// The units of all values, as a set.
    int GetUnits() const { return units; }

    const DecoratorMap& GetDecorators() const { return decorators; }
    const PseudoClassDecoratorMap& GetPseudoClassDecorators() const { return pseudo_class_decorators; }
    /// Puts in the effects of this definition, where no more specific one of the same name is there.
    void GetFontEffects(FontEffectMap& effects, const PseudoClassList& pseudo_classes) const;
    /// Under any pseudo-classes.
    bool HasFontEffects() const { return !font_effects.empty(); }

    PseudoClassVolatility GetPseudoClassVolatility(const String& pseudo_class) const;
    /// Whether another place among its siblings may give the element another definition.
    bool IsStructurallyVolatile() const { return structurally_volatile; }
    /// Whether the first or the last child may do so, by coming or going.
    bool DependsOnChildren() const { return depends_on_children; }

protected:
    void OnReferenceDeactivate() override;

private:
    struct Alternative {
        StringList pseudo_classes;
        Property property;
    };
    /// All values of one property, those for pseudo-classes by falling specificity.
    struct Values {
        void Add(const StringList& pseudo_classes, const Property& property);
        const Property* FindAlternative(const PseudoClassList& pseudo_classes) const;

        std::optional<Property> plain;
        std::vector<Alternative> alternatives;
        int name_number = PropertyNames::NONE;
    };
    struct FontEffectRule {
        StringList pseudo_classes;
        SharedReference<FontEffect> effect;
    };
    /// What declares one decorator or font effect: its type, and its properties without the prefix.
    struct PropertyGroup {
        String type;
        PropertyDictionary properties;
    };
    using PropertyGroupMap = std::map<String, PropertyGroup>;
    using InstanceGroup = bool (ElementDefinition::*)(const String& name, const PropertyGroup& group,
                                                      const StringList& pseudo_classes);

    void StoreValues(std::map<String, Values> values_by_name);

    static PropertyGroupMap BuildPropertyGroup(const String& group_type, const PropertyDictionary& properties,
                                               const PropertyGroupMap& default_groups);
    static int BuildPropertyGroupDictionary(PropertyDictionary& group_properties, const String& group_name,
                                            const PropertyDictionary& properties);
    void InstanceGroups(const String& group_type, InstanceGroup instance, const PropertyDictionary& plain,
                        const StyleSheetNode::PseudoClassPropertyMap& pseudo_class_properties);
    bool InstanceDecorator(const String& name, const PropertyGroup& group, const StringList& pseudo_classes);
    bool InstanceFontEffect(const String& name, const PropertyGroup& group, const StringList& pseudo_classes);

    std::vector<Values> values; // in order of name
    std::vector<int> places;    // by number of the name: 0 for none, else the place in `values` + 1
    PropertyNameList plain_names;
    int units = 0;
    std::vector<int> conditional; // the places in `values` that have alternatives

    DecoratorMap decorators;
    PseudoClassDecoratorMap pseudo_class_decorators;
    std::map<String, std::vector<FontEffectRule>> font_effects; // by falling specificity

    std::map<String, PseudoClassVolatility> pseudo_class_volatility;
    bool structurally_volatile = false;
    bool depends_on_children = false;
};

} // namespace Folio::Core
