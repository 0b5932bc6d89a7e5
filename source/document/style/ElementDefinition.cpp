#include "document/style/ElementDefinition.h"

#include "document/elements/Factory.h"
#include "document/render/Decorator.h"
#include "document/text/FontDatabase.h"
#include "document/text/FontEffect.h"
#include "document/values/Log.h"

#include <algorithm>
#include <strings.h>

namespace Folio::Core {
namespace {

/// Whether all pseudo-classes that a rule asks for are active.
bool IsPseudoClassRuleApplicable(const StringList& rule, const PseudoClassList& pseudo_classes)
{
    return std::all_of(rule.begin(), rule.end(),
                       [&](const String& pseudo_class) { return pseudo_classes.count(pseudo_class) > 0; });
}

} // namespace

ElementDefinition::ElementDefinition() = default;

ElementDefinition::~ElementDefinition() noexcept(false) = default;

void ElementDefinition::OnReferenceDeactivate()
{
    delete this;
}

void ElementDefinition::Initialise(const StyleSheetNode::NodeList& nodes)
{
    PseudoClassList volatile_pseudo_classes;
    PropertyDictionary plain;
    for (const StyleSheetNode* node : nodes) {
        structurally_volatile |= node->IsStructurallyVolatile();
        depends_on_children |= node->GetChildren(StyleSheetNode::STRUCTURAL_PSEUDO_CLASS).count("empty") > 0;
        node->GetVolatilePseudoClasses(volatile_pseudo_classes);
        plain.Merge(node->GetProperties());
    }
    for (const String& pseudo_class : volatile_pseudo_classes)
        pseudo_class_volatility[pseudo_class] = STRUCTURE_VOLATILE;

    std::map<String, Values> values_by_name;
    for (const auto& [name, property] : plain.GetProperties())
        values_by_name[name].plain = property;

    StyleSheetNode::PseudoClassPropertyMap merged;
    for (const StyleSheetNode* node : nodes) {
        StyleSheetNode::PseudoClassPropertyMap declared;
        node->GetPseudoClassProperties(declared);
        for (const auto& [pseudo_classes, properties] : declared) {
            merged[pseudo_classes].Merge(properties);
            for (const auto& [name, property] : properties.GetProperties())
                values_by_name[name].Add(pseudo_classes, property);
        }
    }
    StoreValues(std::move(values_by_name));

    InstanceGroups("decorator", &ElementDefinition::InstanceDecorator, plain, merged);
    InstanceGroups("font-effect", &ElementDefinition::InstanceFontEffect, plain, merged);
}

/// Of equally specific rules, the later one comes first.
void ElementDefinition::Values::Add(const StringList& pseudo_classes, const Property& property)
{
    if (plain && plain->specificity >= property.specificity)
        return;
    const auto place = std::find_if(alternatives.begin(), alternatives.end(), [&](const Alternative& present) {
        return present.property.specificity <= property.specificity;
    });
    alternatives.insert(place, {pseudo_classes, property});
}

void ElementDefinition::StoreValues(std::map<String, Values> values_by_name)
{
    for (auto& [name, new_values] : values_by_name) {
        const int number = PropertyNames::Number(name);
        if (number >= static_cast<int>(places.size()))
            places.resize(number + 1);
        if (new_values.plain) {
            plain_names.Add(number);
            units |= new_values.plain->unit;
        }
        for (const Alternative& alternative : new_values.alternatives)
            units |= alternative.property.unit;
        if (!new_values.alternatives.empty())
            conditional.push_back(static_cast<int>(values.size()));

        new_values.name_number = number;
        values.push_back(std::move(new_values));
        places[number] = static_cast<int>(values.size());
    }
}

const Property* ElementDefinition::GetProperty(const String& name, const PseudoClassList& pseudo_classes) const
{
    return GetProperty(PropertyNames::Find(name), pseudo_classes);
}

const Property* ElementDefinition::Values::FindAlternative(const PseudoClassList& pseudo_classes) const
{
    for (const Alternative& alternative : alternatives)
        if (IsPseudoClassRuleApplicable(alternative.pseudo_classes, pseudo_classes))
            return &alternative.property;
    return nullptr;
}

void ElementDefinition::GetDefinedProperties(PropertyNameList& names, const PseudoClassList& pseudo_classes) const
{
    names.insert(plain_names);
    for (const int place : conditional)
        if (values[place].FindAlternative(pseudo_classes))
            names.Add(values[place].name_number);
}

void ElementDefinition::GetDefinedProperties(PropertyNameList& names, const PseudoClassList& pseudo_classes,
                                             const String& pseudo_class) const
{
    PseudoClassList with_pseudo_class = pseudo_classes;
    with_pseudo_class.insert(pseudo_class);
    const auto depends_on_it = [&](const Alternative& alternative) {
        const StringList& rule = alternative.pseudo_classes;
        return std::find(rule.begin(), rule.end(), pseudo_class) != rule.end() &&
               IsPseudoClassRuleApplicable(rule, with_pseudo_class);
    };

    for (const int place : conditional) {
        const auto& alternatives = values[place].alternatives;
        if (std::any_of(alternatives.begin(), alternatives.end(), depends_on_it))
            names.Add(values[place].name_number);
    }
}

bool ElementDefinition::IterateProperties(int& index, const PseudoClassList& pseudo_classes,
                                          PseudoClassList& property_pseudo_classes, String& name,
                                          const Property*& property) const
{
    int position = 0;
    const auto is_next = [&](const Values& found, const Property* value, const StringList& rule) {
        if (!value || position++ != index)
            return false;
        ++index;
        property_pseudo_classes = PseudoClassList(rule.begin(), rule.end());
        name = PropertyNames::Name(found.name_number);
        property = value;
        return true;
    };

    for (const Values& candidate : values)
        if (is_next(candidate, candidate.plain ? &*candidate.plain : nullptr, {}))
            return true;
    for (const Values& candidate : values)
        for (const Alternative& alternative : candidate.alternatives)
            if (IsPseudoClassRuleApplicable(alternative.pseudo_classes, pseudo_classes)) {
                if (is_next(candidate, &alternative.property, alternative.pseudo_classes))
                    return true;
                break;
            }
    return false;
}

void ElementDefinition::GetFontEffects(FontEffectMap& effects, const PseudoClassList& pseudo_classes) const
{
    for (const auto& [name, rules] : font_effects) {
        const auto rule = std::find_if(rules.begin(), rules.end(), [&](const FontEffectRule& candidate) {
            return IsPseudoClassRuleApplicable(candidate.pseudo_classes, pseudo_classes);
        });
        if (rule == rules.end())
            continue;

        FontEffect*& present = effects[name];
        if (!present || present->GetSpecificity() < rule->effect->GetSpecificity())
            present = rule->effect.Get();
    }
}

ElementDefinition::PseudoClassVolatility ElementDefinition::GetPseudoClassVolatility(const String& pseudo_class) const
{
    const auto place = pseudo_class_volatility.find(pseudo_class);
    return place != pseudo_class_volatility.end() ? place->second : STABLE;
}

/// Finds what declares decorators (or font effects) in a set of properties. "icon-decorator: image"
/// declares the group "icon", to which every "icon-..." belongs. With default groups, a rule that
/// changes one property of such a group yields the whole group.
ElementDefinition::PropertyGroupMap ElementDefinition::BuildPropertyGroup(const String& group_type,
                                                                          const PropertyDictionary& properties,
                                                                          const PropertyGroupMap& default_groups)
{
    PropertyGroupMap groups;
    const String suffix = "-" + group_type;
    for (const auto& [name, property] : properties.GetProperties()) {
        if (name.Length() <= suffix.Length() ||
            strcasecmp(name.CString() + name.Length() - suffix.Length(), suffix.CString()) != 0)
            continue;

        const String group_name = name.Substring(0, name.Length() - suffix.Length());
        const auto default_group = default_groups.find(group_name);
        PropertyGroup& group = groups[group_name];
        if (default_group != default_groups.end())
            group = default_group->second;
        group.type = property.Get<String>();
        BuildPropertyGroupDictionary(group.properties, group_name, properties);
    }

    for (const auto& [group_name, default_group] : default_groups) {
        PropertyGroup group = default_group;
        if (!groups.count(group_name) && BuildPropertyGroupDictionary(group.properties, group_name, properties) > 0)
            groups[group_name] = std::move(group);
    }
    return groups;
}

int ElementDefinition::BuildPropertyGroupDictionary(PropertyDictionary& group_properties, const String& group_name,
                                                    const PropertyDictionary& properties)
{
    int count = 0;
    const String prefix = group_name + "-";
    for (const auto& [name, property] : properties.GetProperties()) {
        if (name.Length() > prefix.Length() && strncasecmp(name.CString(), prefix.CString(), prefix.Length()) == 0) {
            group_properties.SetProperty(name.Substring(prefix.Length()), property);
            ++count;
        }
    }
    return count;
}

void ElementDefinition::InstanceGroups(const String& group_type, InstanceGroup instance,
                                       const PropertyDictionary& plain,
                                       const StyleSheetNode::PseudoClassPropertyMap& pseudo_class_properties)
{
    const PropertyGroupMap plain_groups = BuildPropertyGroup(group_type, plain, {});
    for (const auto& [name, group] : plain_groups)
        (this->*instance)(name, group, {});
    for (const auto& [pseudo_classes, properties] : pseudo_class_properties)
        for (const auto& [name, group] : BuildPropertyGroup(group_type, properties, plain_groups))
            (this->*instance)(name, group, pseudo_classes);
}

bool ElementDefinition::InstanceDecorator(const String& name, const PropertyGroup& group,
                                          const StringList& pseudo_classes)
{
    auto decorator = Adopt(Factory::InstanceDecorator(group.type, group.properties));
    if (!decorator) {
        Log::Message(Log::Warning, "Failed to instance decorator '%s' of type '%s'.", name.CString(),
                     group.type.CString());
        return false;
    }

    (pseudo_classes.empty() ? decorators : pseudo_class_decorators[pseudo_classes])[name] = std::move(decorator);
    return true;
}

bool ElementDefinition::InstanceFontEffect(const String& name, const PropertyGroup& group,
                                           const StringList& pseudo_classes)
{
    auto effect = Adopt(FontDatabase::GetFontEffect(group.type, group.properties));
    if (!effect) {
        Log::Message(Log::Warning, "Failed to instance font effect '%s' of type '%s'.", name.CString(),
                     group.type.CString());
        return false;
    }

    auto& rules = font_effects[name];
    const auto place = std::find_if(rules.begin(), rules.end(), [&](const FontEffectRule& rule) {
        return rule.effect->GetSpecificity() < effect->GetSpecificity();
    });
    rules.insert(place, {pseudo_classes, std::move(effect)});

    for (const String& pseudo_class : pseudo_classes)
        pseudo_class_volatility.emplace(pseudo_class, FONT_VOLATILE);
    return true;
}

} // namespace Folio::Core
