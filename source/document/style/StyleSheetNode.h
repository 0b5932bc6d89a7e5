#pragma once

#include "document/style/PropertyDictionary.h"
#include "document/values/Types.h"

#include <array>
#include <map>
#include <memory>
#include <vector>

namespace Folio::Core {

class Element;
class Stream;
class StyleSheetIndex;
class StyleSheetNodeSelector;

/// One simple selector in the tree of a style sheet; the rules' declarations hang at the last node of
/// their selector.
///
/// Rules share the nodes that their selectors begin with. A compound selector is a run of nodes that
/// starts with a tag node (with an empty name for "any tag") and goes on with the id, the classes,
/// the structural pseudo-classes and the other pseudo-classes, each kind sorted by name. The next
/// compound, for a descendant, starts with a tag node below it: "div.menu p:hover" is
/// tag div > class menu > tag p > pseudo-class hover.
class StyleSheetNode {
public:
    enum NodeType { TAG = 0, CLASS, ID, PSEUDO_CLASS, STRUCTURAL_PSEUDO_CLASS, NUM_NODE_TYPES, ROOT };

    /// For each set of pseudo-classes that rules ask for, what they declare.
    using PseudoClassPropertyMap = std::map<StringList, PropertyDictionary>;
    using NodeList = std::vector<const StyleSheetNode*>;

    StyleSheetNode(const String& name, NodeType type, StyleSheetNode* parent);
    /// A structural pseudo-class.
    StyleSheetNode(const String& name, StyleSheetNode* parent, const StyleSheetNodeSelector* selector, int a, int b);
    ~StyleSheetNode();
    StyleSheetNode(const StyleSheetNode&) = delete;
    StyleSheetNode& operator=(const StyleSheetNode&) = delete;

    /// Null when there is none and none was made: a structural pseudo-class has to be known.
    StyleSheetNode* GetChildNode(const String& child_name, NodeType child_type, bool create = true);

    /// Takes declarations of a rule; later rules of a sheet have a higher `rule_specificity`.
    void ImportProperties(const PropertyDictionary& properties, int rule_specificity);
    void MergeProperties(PropertyDictionary& properties, int specificity_offset) const;
    /// Copies another tree into this one, so that its rules outrank the present ones.
    bool MergeHierarchy(const StyleSheetNode* node, int specificity_offset = 0);
    void BuildIndex(StyleSheetIndex& index) const;

    const String& GetName() const { return name; }
    NodeType GetType() const { return type; }
    int GetSpecificity() const { return specificity; }
    const PropertyDictionary& GetProperties() const { return properties; }
    void GetPseudoClassProperties(PseudoClassPropertyMap& pseudo_class_properties) const;

    /// Adds the pseudo-classes of this element that rules for its descendants depend on.
    bool GetVolatilePseudoClasses(PseudoClassList& volatile_pseudo_classes) const;
    /// Whether the compound that goes on here tests the place among siblings.
    bool IsStructurallyVolatile() const;

    /// Whether the element's ancestors meet what stands above this tag node.
    bool IsApplicable(const Element* element) const;
    /// Appends this node and those of its compound below that apply to the element and say something
    /// about it, or about its descendants under one of its pseudo-classes.
    void GetApplicableDescendants(NodeList& applicable_nodes, const Element* element) const;

    /// Writes the rules below as readable RCSS.
    void Write(Stream* stream) const;

private:
    std::unique_ptr<StyleSheetNode> CreateStructuralChild(const String& child_name);
    int CalculateSpecificity() const;
    bool MeetsOwnCondition(const Element* element) const;

    StyleSheetNode* parent;
    String name;
    NodeType type;
    const StyleSheetNodeSelector* selector = nullptr;
    int a = 0;
    int b = 0;
    int specificity;
    PropertyDictionary properties;
    std::array<std::map<String, std::unique_ptr<StyleSheetNode>>, NUM_NODE_TYPES> children;
};

} // namespace Folio::Core
