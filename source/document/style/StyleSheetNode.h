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
    using Children = std::map<String, std::unique_ptr<StyleSheetNode>>;

    StyleSheetNode(const String& name, NodeType type, StyleSheetNode* parent);
    /// A structural pseudo-class.
    StyleSheetNode(const String& name, StyleSheetNode* parent, const StyleSheetNodeSelector* selector, int a, int b);
    ~StyleSheetNode();
    StyleSheetNode(const StyleSheetNode&) = delete;
    StyleSheetNode& operator=(const StyleSheetNode&) = delete;

    /// Null when there is none and none was made: a structural pseudo-class has to be known.
    StyleSheetNode* GetChildNode(const String& child_name, NodeType child_type, bool create = true);

    /// Takes declarations of a rule; later rules of a sheet have a higher `rule_specificity`.
    void ImportProperties(const PropertyDictionary& new_properties, int rule_specificity);
    /// Copies another tree into this one, so that its rules outrank the present ones.
    void MergeHierarchy(const StyleSheetNode& other, int specificity_offset = 0);
    void BuildIndex(StyleSheetIndex& index) const;

    const StyleSheetNode* GetParent() const { return parent; }
    const Children& GetChildren(NodeType child_type) const { return children[child_type]; }
    const String& GetName() const { return name; }
    NodeType GetType() const { return type; }
    int GetSpecificity() const { return specificity; }
    const PropertyDictionary& GetProperties() const { return properties; }
    /// Adds what the pseudo-classes below declare; `outer` are those asked for so far.
    void GetPseudoClassProperties(PseudoClassPropertyMap& pseudo_class_properties, const StringList& outer = {}) const;

    /// Adds the pseudo-classes of this element that rules for its descendants depend on.
    bool GetVolatilePseudoClasses(PseudoClassList& volatile_pseudo_classes) const;
    /// Whether the compound goes on with tests of the element's place among its siblings.
    bool IsStructurallyVolatile() const;

    /// Whether the node says something about the elements it applies to, or may do so after a change of
    /// their pseudo-classes or siblings.
    bool IsRelevant() const;

    /// Whether the element's ancestors meet what stands above this tag node.
    bool IsApplicable(const Element* element) const;
    /// Appends this node and those of its compound below that apply to the element and are relevant.
    /// Below a tag node it leaves out ids and classes, which the index enters directly.
    void GetApplicableDescendants(NodeList& applicable_nodes, const Element* element) const;

    /// Writes the rules below as readable RCSS.
    void Write(Stream* stream) const;

private:
    std::unique_ptr<StyleSheetNode> CreateStructuralChild(const String& child_name);
    int CalculateSpecificity() const;
    bool MeetsOwnCondition(const Element* element) const;
    bool MeetsCompound(const Element* element) const;
    const StyleSheetNode* GetTagNode() const;
    String GetSelectorText() const;

    StyleSheetNode* parent;
    String name;
    NodeType type;
    const StyleSheetNodeSelector* selector = nullptr;
    int a = 0;
    int b = 0;
    int specificity;
    PropertyDictionary properties;
    std::array<Children, NUM_NODE_TYPES> children;
};

} // namespace Folio::Core
