#pragma once

#include "document/style/StyleSheetNode.h"

#include <unordered_map>
#include <unordered_set>
#include <vector>

namespace Folio::Core {

/// Leads from an element's tag, id and classes to the few selectors that may apply to it, however long
/// the style sheet is.
///
/// A compound selector is entered by its tag node, by an id directly below it, or by a class directly
/// below it: whichever the element must have in any case.
class StyleSheetIndex {
public:
    /// Enters a compound, and what it asks of the element's ancestors.
    void Add(const StyleSheetNode* tag_node);

    /// All nodes that apply to the element, by rising specificity. The list holds until the next call.
    const StyleSheetNode::NodeList& FindApplicableNodes(const Element* element);

    /// Whether any selector asks for this class on an ancestor.
    bool IsAncestorClass(const String& class_name) const { return ancestor_classes.count(class_name) > 0; }

private:
    struct StringHash {
        size_t operator()(const String& string) const { return string.GetHash(); }
    };
    struct Entry {
        const StyleSheetNode* tag_node;
        const StyleSheetNode* node; ///< Where the compound is entered.
    };
    using EntryMap = std::unordered_map<String, std::vector<Entry>, StringHash>;

    void Collect(const EntryMap& entries, const String& name, const Element* element);

    EntryMap tags;
    EntryMap ids;
    EntryMap classes;
    std::unordered_set<String, StringHash> ancestor_classes;
    StyleSheetNode::NodeList nodes; // kept for its memory: every element of a page asks
};

} // namespace Folio::Core
