/*
 * Holds selectors as a tree in which each node adds one condition to its parent's, and matches
 * elements against it. A compound starts at a tag node, with ids, classes and pseudo-classes below
 * it; a tag node below another compound stands for a descendant. Properties are imported or merged
 * into the nodes, and BuildIndex then enters the tag nodes. In a search, IsApplicable checks the
 * ancestors and GetApplicableDescendants the element itself.
 */
#include "document/style/StyleSheetNode.h"

#include "document/elements/Element.h"
#include "document/style/StyleSheetFactory.h"
#include "document/style/StyleSheetIndex.h"
#include "document/style/StyleSheetNodeSelector.h"
#include "document/values/Assert.h"
#include "document/values/Stream.h"
#include "document/values/StringUtilities.h"

#include <cstdlib>

namespace Folio::Core {
namespace {

// A class outweighs any number of tags, an id any number of classes. The numbers of rules are added
// below these.
constexpr int TAG_WEIGHT = 10000;
constexpr int CLASS_WEIGHT = 100000;
constexpr int ID_WEIGHT = 1000000;

// For an argument "an+b": the factor before the n, and the number after it.
struct Coefficients {
    int a;
    int b;
};

/// Reads the argument of a structural pseudo-class: "even", "odd", "3" or "2n+1".
Coefficients ReadCoefficients(const String& name)
{
    const auto open = name.Find("(");
    const auto close = name.Find(")");
    if (open == String::npos || close == String::npos || close < open)
        return {1, 0};

    const String argument = name.Substring(open + 1, close - open - 1);
    // Compared before the search for an "n", since "even" contains one.
    if (argument == "even")
        return {2, 0};
    if (argument == "odd")
        return {2, 1};

    const auto n = argument.Find("n");
    if (n == String::npos)
        return {0, std::atoi(argument.CString())};

    const String factor = StringUtilities::StripWhitespace(argument.Substring(0, n));
    // "2n+1" gives {2, 1}, "-n+3" gives {-1, 3}, and a bare "n" gives {1, 0}, as atoi reads the
    // empty rest as 0.
    const int a = n == 0 ? 1 : factor == "-" ? -1 : std::atoi(factor.CString());
    return {a, std::atoi(argument.CString() + n + 1)};
}

} // namespace

// CalculateSpecificity reads parent, name and type. Members are initialised in the order of their
// declaration, so specificity has to be declared after these three.
StyleSheetNode::StyleSheetNode(const String& name, NodeType type, StyleSheetNode* parent)
    : parent(parent), name(name), type(type), specificity(CalculateSpecificity())
{
}

StyleSheetNode::StyleSheetNode(const String& name, StyleSheetNode* parent, const StyleSheetNodeSelector* selector,
                               int a, int b)
    : parent(parent), name(name), type(STRUCTURAL_PSEUDO_CLASS), selector(selector), a(a), b(b),
      specificity(CalculateSpecificity())
{
}

StyleSheetNode::~StyleSheetNode() = default;

int StyleSheetNode::CalculateSpecificity() const
{
    // The parent's sum already covers the whole path: "div p.note" comes to 10000 + 10000 + 100000
    // = 120000.
    const int inherited = parent ? parent->specificity : 0;
    switch (type) {
    case TAG:
        return inherited + (name.Empty() ? 0 : TAG_WEIGHT);
    case CLASS:
    case PSEUDO_CLASS:
    case STRUCTURAL_PSEUDO_CLASS:
        return inherited + CLASS_WEIGHT;
    case ID:
        return inherited + ID_WEIGHT;
    default:
        return inherited;
    }
}

StyleSheetNode* StyleSheetNode::GetChildNode(const String& child_name, NodeType child_type, bool create)
{
    const auto place = children[child_type].find(child_name);
    if (place != children[child_type].end())
        return place->second.get();
    if (!create)
        return nullptr;

    // Structural children are kept under their full text, so "nth-child(2)" and "nth-child(3)" are
    // separate nodes. An unknown pseudo-class gives null and leaves no entry behind.
    auto child = child_type == STRUCTURAL_PSEUDO_CLASS ? CreateStructuralChild(child_name)
                                                       : std::make_unique<StyleSheetNode>(child_name, child_type, this);
    return child ? (children[child_type][child_name] = std::move(child)).get() : nullptr;
}

std::unique_ptr<StyleSheetNode> StyleSheetNode::CreateStructuralChild(const String& child_name)
{
    const StyleSheetNodeSelector* child_selector = StyleSheetFactory::GetSelector(child_name);
    if (!child_selector)
        return nullptr;

    const Coefficients coefficients = ReadCoefficients(child_name);
    return std::make_unique<StyleSheetNode>(child_name, this, child_selector, coefficients.a, coefficients.b);
}

void StyleSheetNode::ImportProperties(const PropertyDictionary& new_properties, int rule_specificity)
{
    // A declaration in rule 3 for "p.note" gets 110000 + 3, so the rule number decides between
    // equal selectors.
    properties.Import(new_properties, specificity + rule_specificity);
}

void StyleSheetNode::MergeHierarchy(const StyleSheetNode& other, int specificity_offset)
{
    properties.Merge(other.properties, specificity_offset);
    // Nodes are matched by type and name, and missing ones are created. Where that gives null, the
    // whole branch is left out.
    for (const Children& others : other.children)
        for (const auto& [child_name, child] : others)
            if (StyleSheetNode* mine = GetChildNode(child_name, child->type))
                mine->MergeHierarchy(*child, specificity_offset);
}

void StyleSheetNode::BuildIndex(StyleSheetIndex& index) const
{
    // Ids and classes are entered by their tag node, but the walk goes on below them, because
    // further compounds may hang from any node.
    if (type == TAG)
        index.Add(this);
    for (const Children& nodes : children)
        for (const auto& [child_name, child] : nodes)
            child->BuildIndex(index);
}

void StyleSheetNode::GetPseudoClassProperties(PseudoClassPropertyMap& pseudo_class_properties,
                                              const StringList& outer) const
{
    for (const auto& [pseudo_class, child] : children[PSEUDO_CLASS]) {
        StringList pseudo_classes = outer;
        pseudo_classes.push_back(pseudo_class);
        // A node without properties is passed through: for ":hover:focus" alone, only the key
        // {hover, focus} is added.
        if (child->properties.GetNumProperties() > 0)
            pseudo_class_properties[pseudo_classes] = child->properties;
        child->GetPseudoClassProperties(pseudo_class_properties, pseudo_classes);
    }
}

bool StyleSheetNode::GetVolatilePseudoClasses(PseudoClassList& volatile_pseudo_classes) const
{
    // A pseudo-class is volatile when a descendant compound hangs below it, directly or behind
    // further pseudo-classes. For "a:hover:focus b" both "focus" and "hover" are inserted. Other
    // node types return false, yet still collect from their children.
    bool is_volatile = !children[TAG].empty();
    for (const auto& [pseudo_class, child] : children[PSEUDO_CLASS])
        is_volatile |= child->GetVolatilePseudoClasses(volatile_pseudo_classes);

    if (type != PSEUDO_CLASS || !is_volatile)
        return false;
    volatile_pseudo_classes.insert(name);
    return true;
}

bool StyleSheetNode::IsStructurallyVolatile() const
{
    return !children[STRUCTURAL_PSEUDO_CLASS].empty();
}

bool StyleSheetNode::IsRelevant() const
{
    // Pseudo-class and structural children make a node relevant even without properties, so that
    // it still gets into the element's list.
    return properties.GetNumProperties() > 0 || !children[PSEUDO_CLASS].empty() || IsStructurallyVolatile();
}

// Walks up in both trees. Taking the nearest ancestor that fits is enough, because descent is the only
// relation: whatever fits above a farther one also fits above this one.
bool StyleSheetNode::IsApplicable(const Element* element) const
{
    const Element* ancestor = element;
    // To be called on a tag node, whose parent ends the next compound outwards. For "ul.menu li"
    // the walk starts at "menu", and the parent of "ul" is the root, which ends it.
    for (const StyleSheetNode* compound = parent; compound && compound->type != ROOT;
         compound = compound->GetTagNode()->parent) {
        // Steps up before testing, so that no element serves as its own ancestor or for two
        // compounds.
        do {
            ancestor = ancestor->GetParentNode();
            if (!ancestor)
                return false;
        } while (!compound->MeetsCompound(ancestor));
    }
    return true;
}

void StyleSheetNode::GetApplicableDescendants(NodeList& applicable_nodes, const Element* element) const
{
    if (!MeetsOwnCondition(element))
        return;

    if (IsRelevant())
        applicable_nodes.push_back(this);
    // Classes directly below a tag have index entries of their own; following them here would list
    // them twice. Pseudo-class children aren't followed at all, so the list doesn't depend on the
    // element's own states.
    if (type != TAG)
        for (const auto& [class_name, child] : children[CLASS])
            child->GetApplicableDescendants(applicable_nodes, element);
    for (const auto& [child_name, child] : children[STRUCTURAL_PSEUDO_CLASS])
        child->GetApplicableDescendants(applicable_nodes, element);
}

bool StyleSheetNode::MeetsOwnCondition(const Element* element) const
{
    switch (type) {
    case TAG:
        return name.Empty() || name == element->GetTagName();
    case CLASS:
        return element->IsClassSet(name);
    case ID:
        return name == element->GetId();
    case PSEUDO_CLASS:
        return element->IsPseudoClassSet(name);
    case STRUCTURAL_PSEUDO_CLASS:
        return selector->IsApplicable(element, a, b);
    default:
        return true;
    }
}

/// Whether the element fits everything from this node up to its tag.
bool StyleSheetNode::MeetsCompound(const Element* element) const
{
    for (const StyleSheetNode* node = this; node->type != TAG; node = node->parent)
        if (!node->MeetsOwnCondition(element))
            return false;
    return GetTagNode()->MeetsOwnCondition(element);
}

const StyleSheetNode* StyleSheetNode::GetTagNode() const
{
    const StyleSheetNode* node = this;
    // Must not start at the root, which has no tag above it; IsApplicable stops before that.
    while (node->type != TAG)
        node = node->parent;
    return node;
}

String StyleSheetNode::GetSelectorText() const
{
    // Indexed by node type, so the order must follow the enum. The root needs no mark, as the loop
    // ends there.
    static const char* const MARKS[] = {" ", ".", "#", ":", ":"};

    String text;
    // Built from the end: " li", ".menu li", " ul.menu li". The blank of a tag doubles as the
    // descendant separator, and the leading one is stripped.
    for (const StyleSheetNode* node = this; node->type != ROOT; node = node->parent)
        text = MARKS[node->type] + node->name + text;
    return StringUtilities::StripWhitespace(text);
}

void StyleSheetNode::Write(Stream* stream) const
{
    if (properties.GetNumProperties() > 0) {
        // The selector's figure is that of the node alone; those of the properties include the
        // rule number.
        stream->Write(GetSelectorText() + String(64, " /* specificity: %d */\n", specificity) + "{\n");
        for (const auto& [property_name, property] : properties.GetProperties())
            stream->Write("\t" + property_name + ": " + property.ToString() +
                          String(64, "; /* specificity: %d */\n", property.specificity));
        stream->Write("}\n\n");
    }
    for (const Children& nodes : children)
        for (const auto& [child_name, child] : nodes)
            child->Write(stream);
}

} // namespace Folio::Core
