#pragma once

#include "document/style/StyleSheetNode.h"
#include "document/values/ReferenceCountable.h"
#include "document/values/SharedReference.h"

#include <memory>
#include <unordered_map>

namespace Folio::Core {

class ElementDefinition;
class StyleSheetIndex;

/// A parsed style sheet, which finds the rules for an element.
///
/// Elements that the same rules apply to share one definition, kept here as long as the sheet lives.
/// Call `BuildNodeIndex` once the rules are complete and before asking for definitions.
class StyleSheet : public ReferenceCountable {
public:
    StyleSheet();
    ~StyleSheet() noexcept(false) override;

    bool LoadStyleSheet(Stream* stream);
    /// A new sheet with the rules of this one, outranked by those of the other. The caller owns it.
    StyleSheet* CombineStyleSheet(const StyleSheet* sheet) const;
    void BuildNodeIndex();

    /// The style of the element, with one reference for the caller; null when no rule is about it.
    ElementDefinition* GetElementDefinition(const Element* element) const;
    /// Whether rules for descendants ask for this class.
    bool IsClassVolatile(const String& class_name) const;

    int GetRuleCount() const { return specificity_offset; }

    /// Forgets the sheets that the factory keeps, so that the next page reads its files again.
    static void ClearCache();

protected:
    void OnReferenceDeactivate() override;

private:
    std::unique_ptr<StyleSheetNode> root;
    int specificity_offset = 0;
    std::unique_ptr<StyleSheetIndex> index;

    struct NodeListHash {
        size_t operator()(const StyleSheetNode::NodeList& nodes) const;
    };
    mutable std::unordered_map<StyleSheetNode::NodeList, SharedReference<ElementDefinition>, NodeListHash>
        definition_cache;
};

} // namespace Folio::Core
