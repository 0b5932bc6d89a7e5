#include "document/style/ElementStyle.h"

#include "document/elements/Element.h"
#include "document/elements/ElementDocument.h"
#include "document/elements/ElementUtilities.h"
#include "document/render/ElementDecoration.h"
#include "document/render/RenderInterface.h"
#include "document/style/ElementDefinition.h"
#include "document/style/PropertyDictionary.h"
#include "document/style/StyleNames.h"
#include "document/style/StyleSheet.h"
#include "document/style/StyleSheetSpecification.h"
#include "document/values/Assert.h"
#include "document/values/Log.h"
#include "document/values/Math.h"
#include "document/values/StringUtilities.h"

#include <algorithm>
#include <utility>

namespace Folio::Core {
namespace {

/// The processor waits for most of a long page, which doesn't fit into its cache. But the next element can be on its
/// way while this one is busy.
void FetchAhead(const Element* element)
{
    constexpr size_t CACHE_LINE = 64;
    for (size_t offset = 0; offset < sizeof(Element); offset += CACHE_LINE)
        __builtin_prefetch(reinterpret_cast<const char*>(element) + offset);
}

/// By number of the property's name.
std::vector<int> lookup_counts;

} // namespace

ElementStyle::ElementStyle(Element* element) : element(element) {}

ElementStyle::~ElementStyle() = default;

/// Those outside the document included. A visitor may cause children to come and go.
template <typename Visitor>
void ElementStyle::ForEachChild(Visitor visit) const
{
    for (size_t index = 0; index < element->children.size(); ++index)
        visit(element->children[index]->style);
}

// Definition

const ElementDefinition* ElementStyle::GetDefinition()
{
    if (definition_dirty)
        UpdateDefinition();
    return definition.Get();
}

void ElementStyle::UpdateDefinition()
{
    if (definition_dirty) {
        definition_dirty = false;
        ApplyDefinition();
    }
    // The mark goes first: what is marked anew on the way has to stay marked.
    if (child_definition_dirty) {
        child_definition_dirty = false;
        ForEachChild([](ElementStyle& child) { child.UpdateDefinition(); });
    }
}

void ElementStyle::SettleDefinitions()
{
    constexpr int most_rounds = 8;
    for (int round = 0; round < most_rounds && (definition_dirty || child_definition_dirty); ++round)
        UpdateDefinition();
}

/// Finds the definition that applies now, and returns the former one.
SharedReference<ElementDefinition> ElementStyle::SelectDefinition()
{
    if (definition_fixed)
        return definition;
    const StyleSheet* style_sheet = GetStyleSheet();
    auto selected = Adopt(style_sheet ? style_sheet->GetElementDefinition(element) : nullptr);
    definition.Swap(selected);
    if (definition && definition->IsStructurallyVolatile())
        if (const Element* parent = element->GetParentNode())
            parent->GetStyle()->has_placed_children = true;
    return selected;
}

void ElementStyle::ApplyDefinition()
{
    // It lives on until everybody has been told, because somebody may still be looking at its values.
    const SharedReference<ElementDefinition> former = SelectDefinition();
    if (former.Get() == definition.Get())
        return;

    PropertyNameList defined_properties;
    for (const ElementDefinition* affected : {former.Get(), definition.Get()})
        if (affected)
            affected->GetDefinedProperties(defined_properties, pseudo_classes);

    PropertyNameList changed_properties;
    defined_properties.ForEachNumber([&](int number) {
        const Property* before = former ? former->GetProperty(number, pseudo_classes) : nullptr;
        const Property* now = definition ? definition->GetProperty(number, pseudo_classes) : nullptr;
        if (!before || !now || !before->HasSameValue(*now))
            changed_properties.Add(number);
    });
    DirtyProperties(changed_properties);
    element->GetElementDecoration()->ReloadDecorators();
    // Texts gather their effects from the definitions above them, and inherit no property that would tell them.
    if ((former && former->HasFontEffects()) || (definition && definition->HasFontEffects()))
        element->DirtyFont();
}

void ElementStyle::UpdateTree()
{
    definition_dirty = false;
    child_definition_dirty = false;
    const ElementList& children = element->children;
    if (!children.empty())
        FetchAhead(children.front());
    const SharedReference<ElementDefinition> former = SelectDefinition();
    cache.Clear();

    PropertyNameList names = StyleSheetSpecification::GetRegisteredProperties();
    names.insert(GetLocalNames());
    element->OnPropertyChange(names);
    updates_deferred = false;
    if (definition)
        element->GetElementDecoration()->ReloadDecorators();
    for (size_t index = 0; index < children.size(); ++index) {
        if (index + 1 < children.size())
            FetchAhead(children[index + 1]);
        children[index]->style.UpdateTree();
    }
}

void ElementStyle::OnParentChange()
{
    if (element->GetParentNode()->GetStyle()->updates_deferred) {
        updates_deferred = true;
    } else if (updates_deferred) {
        UpdateTree();
    } else {
        DirtyDefinition();
        DirtyProperties();
    }
}

void ElementStyle::Imitate(const std::vector<Copy>& copies, const String& pseudo_class)
{
    for (const auto& [copy, original] : copies) {
        PseudoClassList& pseudo_classes = copy->style.pseudo_classes;
        pseudo_classes = original->style.pseudo_classes;
        for (const char* input : {"hover", "active", "focus"})
            pseudo_classes.erase(input);
    }
    copies.front().element->style.pseudo_classes.insert(pseudo_class);

    // Rules look at the pseudo-classes of the ancestors too. So the originals have those of the copies for a moment, in
    // which nobody is told of anything.
    const auto swap_pseudo_classes = [&copies] {
        for (const auto& [copy, original] : copies)
            copy->style.pseudo_classes.swap(original->style.pseudo_classes);
    };
    swap_pseudo_classes();
    for (const auto& [copy, original] : copies) {
        const ElementStyle& model = original->style;
        const StyleSheet* style_sheet = model.GetStyleSheet();
        copy->style.definition = Adopt(style_sheet ? style_sheet->GetElementDefinition(original) : nullptr);
        copy->style.definition_fixed = true;
        copy->style.classes = model.classes;
        copy->style.local_properties =
            model.local_properties ? std::make_unique<PropertyDictionary>(*model.local_properties) : nullptr;
    }
    swap_pseudo_classes();
    copies.front().element->style.UpdateTree();
}

StyleSheet* ElementStyle::GetStyleSheet() const
{
    const ElementDocument* document = element->GetOwnerDocument();
    return document ? document->GetStyleSheet() : nullptr;
}

void ElementStyle::DirtyDefinition()
{
    definition_dirty = true;
    MarkChildDefinitions();
    MarkAncestors();
}

void ElementStyle::DirtyChildDefinitions()
{
    MarkChildDefinitions();
    MarkAncestors();
}

void ElementStyle::MarkChildDefinitions()
{
    ForEachChild([this](ElementStyle& child) {
        child_definition_dirty = true;
        child.definition_dirty = true;
        child.MarkChildDefinitions();
    });
}

void ElementStyle::MarkAncestors()
{
    // Above a marked ancestor, all are marked.
    for (Element* ancestor = element->GetParentNode(); ancestor; ancestor = ancestor->GetParentNode()) {
        if (ancestor->GetStyle()->child_definition_dirty)
            return;
        ancestor->GetStyle()->child_definition_dirty = true;
    }
}

void ElementStyle::DirtyStructure()
{
    if (definition && definition->DependsOnChildren())
        DirtyDefinition();
    if (!has_placed_children)
        return;
    ForEachChild([](ElementStyle& child) {
        if (child.definition && child.definition->IsStructurallyVolatile())
            child.DirtyDefinition();
    });
}

// Classes

/// Descendants keep their definitions when no rule asks for these classes on an ancestor.
void ElementStyle::DirtyForClasses(const StringList& changed_classes)
{
    const StyleSheet* style_sheet = GetStyleSheet();
    const auto concerns_descendants = [&](const String& name) { return style_sheet->IsClassVolatile(name); };
    if (!style_sheet || std::any_of(changed_classes.begin(), changed_classes.end(), concerns_descendants))
        return DirtyDefinition();

    definition_dirty = true;
    MarkAncestors();
}

void ElementStyle::SetClass(const String& class_name, bool activate)
{
    const auto place = std::find(classes.begin(), classes.end(), class_name);
    if ((place != classes.end()) == activate)
        return;

    if (activate)
        classes.push_back(class_name);
    else
        classes.erase(place);
    DirtyForClasses({class_name});
}

bool ElementStyle::IsClassSet(const String& class_name) const
{
    return std::find(classes.begin(), classes.end(), class_name) != classes.end();
}

void ElementStyle::SetClassNames(const String& class_names)
{
    const StringList former = std::exchange(classes, {});
    StringUtilities::ExpandString(classes, class_names, ' ');
    if (!former.empty())
        DirtyForClasses(former);
    DirtyForClasses(classes);
}

String ElementStyle::GetClassNames() const
{
    String names;
    StringUtilities::JoinString(names, classes, ' ');
    return names;
}

// Pseudo-classes

void ElementStyle::SetPseudoClass(const String& pseudo_class, bool activate)
{
    if (activate == IsPseudoClassSet(pseudo_class))
        return;
    // A pending definition is compared with the old one under the pseudo-classes that the present look was made with.
    element->GetDefinition();
    if (activate)
        pseudo_classes.insert(pseudo_class);
    else
        pseudo_classes.erase(pseudo_class);

    element->GetElementDecoration()->DirtyDecorators();
    if (!element->GetDefinition())
        return;

    // Held here, because a listener may select another definition on the way.
    const SharedReference<ElementDefinition> current = definition;
    PropertyNameList changed_properties;
    current->GetDefinedProperties(changed_properties, pseudo_classes, pseudo_class);
    DirtyProperties(changed_properties);

    switch (current->GetPseudoClassVolatility(pseudo_class)) {
    case ElementDefinition::FONT_VOLATILE:
        element->DirtyFont();
        break;
    case ElementDefinition::STRUCTURE_VOLATILE:
        DirtyChildDefinitions();
        // The same pseudo-class may switch an effect too.
        if (current->HasFontEffects())
            element->DirtyFont();
        break;
    case ElementDefinition::STABLE:
        break;
    }
}

bool ElementStyle::IsPseudoClassSet(const String& pseudo_class) const
{
    return pseudo_classes.count(pseudo_class) > 0;
}

// Inline declarations

PropertyDictionary& ElementStyle::LocalProperties()
{
    if (!local_properties)
        local_properties = std::make_unique<PropertyDictionary>();
    return *local_properties;
}

bool ElementStyle::SetProperty(const String& name, const String& value)
{
    if (!StyleSheetSpecification::ParsePropertyDeclaration(LocalProperties(), name, value)) {
        Log::Message(Log::Warning, "Syntax error parsing inline property declaration '%s: %s;'.", name.CString(),
                     value.CString());
        return false;
    }

    const String lower_name = name.ToLower();
    PropertyNameList changed_properties{lower_name};
    if (const PropertyShorthandDefinition* shorthand = StyleSheetSpecification::GetShorthand(lower_name))
        for (const auto& [member, member_definition] : shorthand->properties)
            changed_properties.insert(member);
    DirtyProperties(changed_properties);
    return true;
}

bool ElementStyle::SetProperty(const String& name, const Property& property)
{
    Property new_property = property;
    new_property.definition = StyleSheetSpecification::GetProperty(name);
    if (!new_property.definition)
        return false;

    LocalProperties().SetProperty(name, new_property);
    DirtyProperty(name);
    return true;
}

void ElementStyle::RemoveProperty(const String& name)
{
    if (!local_properties)
        return;
    // Caches point to the property until everybody has been told.
    if (const auto removed = local_properties->RemoveProperty(name))
        DirtyProperty(name);
}

// Look-up

const Property* ElementStyle::GetLocalProperty(const String& name) const
{
    return GetLocalProperty(PropertyNames::Find(name));
}

const Property* ElementStyle::GetLocalProperty(int name_number) const
{
    return FindDeclared(name_number);
}

inline const Property* ElementStyle::FindDeclared(int name_number) const
{
    if (local_properties)
        if (const Property* property = local_properties->GetProperty(name_number))
            return property;
    return definition ? definition->GetProperty(name_number, pseudo_classes) : nullptr;
}

const Property* ElementStyle::GetProperty(const String& name) const
{
    return GetProperty(PropertyNames::Number(name));
}

const Property* ElementStyle::GetProperty(int name_number) const
{
    if (name_number >= static_cast<int>(lookup_counts.size()))
        lookup_counts.resize(PropertyNames::Count());
    ++lookup_counts[name_number];

    if (const Property* property = FindDeclared(name_number))
        return property;

    const PropertyDefinition* property_definition = StyleSheetSpecification::GetProperty(name_number);
    if (!property_definition)
        return nullptr;
    if (property_definition->IsInherited())
        for (const Element* ancestor = element->GetParentNode(); ancestor; ancestor = ancestor->GetParentNode())
            if (const Property* property = ancestor->style.FindDeclared(name_number))
                return property;
    return property_definition->GetDefaultValue();
}

const std::map<String, int>* ElementStyle::GetPropCounter()
{
    static std::map<String, int> counts;
    for (size_t number = 0; number < lookup_counts.size(); ++number)
        if (lookup_counts[number] > 0)
            counts[PropertyNames::Name(static_cast<int>(number))] = lookup_counts[number];
    return &counts;
}

bool ElementStyle::IterateProperties(int& index, PseudoClassList& property_pseudo_classes, String& name,
                                     const Property*& property)
{
    const int local_count = local_properties ? local_properties->GetNumProperties() : 0;
    if (index < local_count) {
        const auto local = std::next(local_properties->GetProperties().begin(), index);
        name = local->first;
        property = &local->second;
        property_pseudo_classes.clear();
        ++index;
        return true;
    }

    if (!GetDefinition())
        return false;
    int definition_index = index - local_count;
    while (definition->IterateProperties(definition_index, pseudo_classes, property_pseudo_classes, name, property)) {
        if (local_count == 0 || !local_properties->GetProperty(name)) {
            index = definition_index + local_count;
            return true;
        }
    }
    return false;
}

// Resolving

namespace {

float GetFontSize(const Element* element)
{
    return element ? static_cast<float>(ElementUtilities::GetFontSize(const_cast<Element*>(element))) : 0;
}

float GetPixelsPerInch(const Element* element)
{
    return element->GetRenderInterface()->GetPixelsPerInch();
}

} // namespace

float ElementStyle::ResolveProperty(const Property* property, float base_value) const
{
    if (!property) {
        FOLIO_ERROR;
        return 0;
    }
    return Math::LimitLength(Resolve(*property, base_value));
}

float ElementStyle::Resolve(const Property& property, float base_value) const
{
    const float value = property.Get<float>();
    switch (property.unit) {
    case Property::NUMBER:
    case Property::PX:
    case Property::DEG:
        return value;
    case Property::RAD:
        return Math::RadiansToDegrees(value);
    case Property::PERCENT:
        return value * base_value * 0.01f;
    case Property::EM:
        return value * GetFontSize(element);
    case Property::REM:
        return value * GetFontSize(element->GetOwnerDocument());
    case Property::INCH:
        return value * GetPixelsPerInch(element);
    case Property::CM:
        return value * GetPixelsPerInch(element) * 0.39370078f;
    case Property::MM:
        return value * GetPixelsPerInch(element) * 0.039370079f;
    case Property::PT:
        return value * GetPixelsPerInch(element) * 0.013888889f;
    case Property::PC:
        return value * GetPixelsPerInch(element) * 0.16666667f;
    default:
        return 0;
    }
}

float ElementStyle::ResolveProperty(const String& name, float base_value) const
{
    const Property* property = GetProperty(name);
    if (!property) {
        FOLIO_ERROR;
        return 0;
    }
    if (name == FONT_SIZE && (property->unit & Property::RELATIVE_UNIT))
        return Math::LimitLength(ResolveRelativeFontSize(*property));
    return Math::LimitLength(ResolveNamed(*property, base_value));
}

float ElementStyle::ResolveNamed(const Property& property, float base_value) const
{
    const float value = property.Get<float>();
    switch (property.unit) {
    case Property::INCH:
        return value * GetPixelsPerInch(element);
    case Property::CM:
        return value * GetPixelsPerInch(element) / 2.54f;
    case Property::MM:
        return value * GetPixelsPerInch(element) / 25.4f;
    case Property::PT:
        return value * GetPixelsPerInch(element) / 72.0f;
    case Property::PC:
        return value * GetPixelsPerInch(element) / 6.0f;
    case Property::DEG:
    case Property::RAD:
        return 0;
    default:
        return Resolve(property, base_value);
    }
}

/// A font size in em or percent refers to the parent's, and one in rem to the document's. Whoever inherits one has the
/// same size, and not the same share of it again.
float ElementStyle::ResolveRelativeFontSize(const Property& property) const
{
    const Element* parent = element->GetParentNode();
    if (parent && !GetLocalProperty(FONT_SIZE))
        return parent->GetStyle()->ResolveProperty(FONT_SIZE, 0);

    const float value = property.Get<float>();
    if (property.unit == Property::REM) {
        const Element* document = element->GetOwnerDocument();
        if (!document)
            return 0;
        // The document's own "rem" has nothing above it to refer to.
        const float base = document != element
                               ? document->GetStyle()->ResolveProperty(FONT_SIZE, 0)
                               : StyleSheetSpecification::GetProperty(FONT_SIZE)->GetDefaultValue()->Get<float>();
        return value * base;
    }

    if (!parent)
        return 0;
    const float parent_size = parent->GetStyle()->ResolveProperty(FONT_SIZE, 0);
    return property.unit == Property::PERCENT ? value * parent_size * 0.01f : value * parent_size;
}

// Changes of values

void ElementStyle::DirtyProperty(const String& name)
{
    DirtyProperties({name});
}

void ElementStyle::DirtyProperties()
{
    DirtyProperties(StyleSheetSpecification::GetRegisteredProperties());
}

void ElementStyle::DirtyProperties(const PropertyNameList& names)
{
    if (names.empty())
        return;

    // Before anybody is told: whoever hears of the change may ask for the new values.
    cache.Clear();
    element->OnPropertyChange(names);

    PropertyNameList inherited_names = names;
    inherited_names.Keep(StyleSheetSpecification::GetRegisteredInheritedProperties());
    if (!inherited_names.empty())
        ForEachChild([&](ElementStyle& child) { child.DirtyInheritedProperties(inherited_names); });
}

void ElementStyle::DirtyInheritedProperties(const PropertyNameList& names)
{
    if (updates_deferred)
        return;
    PropertyNameList inherited_names = names;
    inherited_names.Remove(GetLocalNames());
    if (names.count(FONT_SIZE) && FollowsParentFontSize())
        inherited_names.Add(FONT_SIZE.GetNumber());
    if (inherited_names.empty())
        return;

    cache.ClearInherited();
    element->OnPropertyChange(names);
    ForEachChild([&](ElementStyle& child) { child.DirtyInheritedProperties(inherited_names); });
}

/// A font size in em or percent changes with the parent's, though it is the element's own.
bool ElementStyle::FollowsParentFontSize() const
{
    const Property* font_size = GetLocalProperty(FONT_SIZE);
    return font_size && (font_size->unit & (Property::EM | Property::PERCENT));
}

PropertyNameList ElementStyle::GetLocalNames() const
{
    PropertyNameList names;
    if (definition)
        definition->GetDefinedProperties(names, pseudo_classes);
    if (local_properties)
        names.insert(local_properties->GetNames());
    return names;
}

/// The registered properties whose value, be it the element's own or inherited, has this unit.
PropertyNameList ElementStyle::FindPropertiesIn(Property::Unit unit) const
{
    PropertyNameList found;
    PropertyNameList undecided = StyleSheetSpecification::GetRegisteredProperties();
    for (const Element* owner = element; owner && !undecided.empty(); owner = owner->GetParentNode()) {
        const ElementStyle& style = *owner->GetStyle();
        PropertyNameList names = style.GetLocalNames();
        names.Keep(undecided);
        undecided.Remove(names);
        undecided.Keep(StyleSheetSpecification::GetRegisteredInheritedProperties());
        if (style.MayHaveUnit(unit))
            names.ForEachNumber([&](int number) {
                if (style.GetLocalProperty(number)->unit == unit)
                    found.Add(number);
            });
    }
    return found;
}

bool ElementStyle::MayHaveUnit(Property::Unit unit) const
{
    return local_properties || (definition && (definition->GetUnits() & unit));
}

void ElementStyle::DirtyEmProperties()
{
    if (updates_deferred)
        return;
    PropertyNameList em_properties = FindPropertiesIn(Property::EM);
    em_properties.erase(FONT_SIZE);
    DirtyProperties(em_properties);
}

void ElementStyle::DirtyRemProperties()
{
    if (updates_deferred)
        return;
    PropertyNameList rem_properties = FindPropertiesIn(Property::REM);
    // The document's own font size is what changed, and would tell itself without end.
    if (element == element->GetOwnerDocument())
        rem_properties.erase(FONT_SIZE);
    DirtyProperties(rem_properties);
    ForEachChild([](ElementStyle& child) { child.DirtyRemProperties(); });
}

// Values that layout reads

void ElementStyle::GetProperties(std::initializer_list<Request> requests) const
{
    for (const Request& request : requests)
        if (request.result)
            *request.result = GetProperty(request.name);
}

void ElementStyle::GetBorderWidthProperties(const Property** top, const Property** bottom, const Property** left,
                                            const Property** right) const
{
    GetProperties({{BORDER_TOP_WIDTH, top},
                   {BORDER_BOTTOM_WIDTH, bottom},
                   {BORDER_LEFT_WIDTH, left},
                   {BORDER_RIGHT_WIDTH, right}});
}

void ElementStyle::GetMarginProperties(const Property** top, const Property** bottom, const Property** left,
                                       const Property** right) const
{
    GetProperties({{MARGIN_TOP, top}, {MARGIN_BOTTOM, bottom}, {MARGIN_LEFT, left}, {MARGIN_RIGHT, right}});
}

void ElementStyle::GetPaddingProperties(const Property** top, const Property** bottom, const Property** left,
                                        const Property** right) const
{
    GetProperties({{PADDING_TOP, top}, {PADDING_BOTTOM, bottom}, {PADDING_LEFT, left}, {PADDING_RIGHT, right}});
}

void ElementStyle::GetDimensionProperties(const Property** width, const Property** height) const
{
    GetProperties({{WIDTH, width}, {HEIGHT, height}});
}

void ElementStyle::GetLocalDimensionProperties(const Property** width, const Property** height) const
{
    if (width)
        *width = GetLocalProperty(WIDTH);
    if (height)
        *height = GetLocalProperty(HEIGHT);
}

void ElementStyle::GetOverflow(int* overflow_x, int* overflow_y) const
{
    if (overflow_x)
        *overflow_x = cache.Get(ElementStyleCache::OVERFLOW_X, *this);
    if (overflow_y)
        *overflow_y = cache.Get(ElementStyleCache::OVERFLOW_Y, *this);
}

const Property* ElementStyle::GetLineHeightProperty() const
{
    return GetProperty(LINE_HEIGHT);
}
const Property* ElementStyle::GetVerticalAlignProperty() const
{
    return GetProperty(VERTICAL_ALIGN);
}
const Property* ElementStyle::GetPerspective() const
{
    return GetProperty(PERSPECTIVE);
}
const Property* ElementStyle::GetPerspectiveOriginX() const
{
    return GetProperty(PERSPECTIVE_ORIGIN_X);
}
const Property* ElementStyle::GetPerspectiveOriginY() const
{
    return GetProperty(PERSPECTIVE_ORIGIN_Y);
}
const Property* ElementStyle::GetTransform() const
{
    return GetProperty(TRANSFORM);
}
const Property* ElementStyle::GetTransformOriginX() const
{
    return GetProperty(TRANSFORM_ORIGIN_X);
}
const Property* ElementStyle::GetTransformOriginY() const
{
    return GetProperty(TRANSFORM_ORIGIN_Y);
}
const Property* ElementStyle::GetTransformOriginZ() const
{
    return GetProperty(TRANSFORM_ORIGIN_Z);
}

} // namespace Folio::Core
