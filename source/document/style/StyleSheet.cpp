/*
 * Keeps the selector tree of one sheet and turns the nodes that apply to an element into a
 * definition. Loading or combining fills the tree, BuildNodeIndex then indexes it, and
 * GetElementDefinition asks the index for nodes and uses their sorted list as the key of a cache.
 * Index and cache keys point into the tree, so its nodes must stay in place once they exist.
 */
#include "document/style/StyleSheet.h"

#include "document/style/ElementDefinition.h"
#include "document/style/StyleSheetFactory.h"
#include "document/style/StyleSheetIndex.h"
#include "document/style/StyleSheetParser.h"

#include <algorithm>

namespace Folio::Core {

StyleSheet::StyleSheet() : root(std::make_unique<StyleSheetNode>("", StyleSheetNode::ROOT, nullptr)) {}

// Defined here because the header only declares StyleSheetIndex, and unique_ptr needs the complete
// type to delete it.
StyleSheet::~StyleSheet() noexcept(false) = default;

bool StyleSheet::LoadStyleSheet(Stream* stream)
{
    StyleSheetParser parser;
    specificity_offset = parser.Parse(root.get(), stream);
    return specificity_offset >= 0;
}

StyleSheet* StyleSheet::CombineStyleSheet(const StyleSheet* sheet) const
{
    auto* combined = new StyleSheet;
    combined->root->MergeHierarchy(*root);
    // The other's declarations are raised by the rule count of this sheet, so that they win
    // between equal selectors.
    combined->root->MergeHierarchy(*sheet->root, specificity_offset);
    combined->specificity_offset = specificity_offset + sheet->specificity_offset;
    return combined;
}

void StyleSheet::BuildNodeIndex()
{
    if (index)
        return;
    index = std::make_unique<StyleSheetIndex>();
    root->BuildIndex(*index);
}

ElementDefinition* StyleSheet::GetElementDefinition(const Element* element) const
{
    if (!index)
        return nullptr;
    const StyleSheetNode::NodeList& nodes = index->FindApplicableNodes(element);
    if (nodes.empty())
        return nullptr;

    auto place = definition_cache.find(nodes);
    if (place == definition_cache.end()) {
        // A copy: decorators are the host's code, which may ask for another definition.
        StyleSheetNode::NodeList selection = nodes;
        auto definition = Adopt(new ElementDefinition);
        definition->Initialise(selection);
        place = definition_cache.emplace(std::move(selection), std::move(definition)).first;
    }
    return Share(place->second.Get()).Release();
}

size_t StyleSheet::NodeListHash::operator()(const StyleSheetNode::NodeList& nodes) const
{
    size_t hash = 0;
    for (const StyleSheetNode* node : nodes)
        hash = (hash ^ std::hash<const void*>()(node)) * 0x9e3779b97f4a7c15;
    return hash ^ hash >> 32;
}

bool StyleSheet::IsClassVolatile(const String& class_name) const
{
    // Before the index exists, every class counts as volatile.
    return !index || index->IsAncestorClass(class_name);
}

void StyleSheet::ClearCache()
{
    StyleSheetFactory::ClearStyleSheetCache();
}

void StyleSheet::OnReferenceDeactivate()
{
    delete this;
}

} // namespace Folio::Core
