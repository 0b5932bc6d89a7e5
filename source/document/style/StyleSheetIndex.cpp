/*
 * Files the compounds of a selector tree under tag, id and class names, and collects from those
 * entries the nodes that apply to an element. Collect tests tag and ancestors, then lets the
 * entered node gather what applies below it. The result goes into one list shared by all searches,
 * so a caller that needs it longer must copy it.
 */
#include "document/style/StyleSheetIndex.h"

#include "document/elements/Element.h"
#include "document/style/ElementStyle.h"

#include <algorithm>

namespace Folio::Core {
namespace {

const String ANY_TAG;

} // namespace

void StyleSheetIndex::Add(const StyleSheetNode* tag_node)
{
    if (tag_node->IsRelevant())
        tags[tag_node->GetName()].push_back({tag_node, tag_node});
    for (const auto& [id, node] : tag_node->GetChildren(StyleSheetNode::ID))
        ids[id].push_back({tag_node, node.get()});
    for (const auto& [class_name, node] : tag_node->GetChildren(StyleSheetNode::CLASS))
        classes[class_name].push_back({tag_node, node.get()});

    // For ".menu li" this records "menu"; classes of the compound itself are left out.
    for (const StyleSheetNode* node = tag_node->GetParent(); node; node = node->GetParent())
        if (node->GetType() == StyleSheetNode::CLASS)
            ancestor_classes.insert(node->GetName());
}

const StyleSheetNode::NodeList& StyleSheetIndex::FindApplicableNodes(const Element* element)
{
    nodes.clear();
    Collect(tags, ANY_TAG, element);
    Collect(tags, element->GetTagName(), element);
    if (!element->GetId().Empty())
        Collect(ids, element->GetId(), element);

    const StringList& class_names = element->GetStyle()->GetClasses();
    // A class named twice counts at its first place only: in "a b a" the last "a" finds position 0
    // and is skipped. Otherwise its nodes would be listed twice.
    for (auto name = class_names.begin(); name != class_names.end(); ++name)
        if (std::find(class_names.begin(), name, *name) == name)
            Collect(classes, *name, element);

    // By address where specificity leaves it open, so that equal selections give equal lists. Competing
    // declarations are never equal: each carries the number of its rule.
    std::sort(nodes.begin(), nodes.end(), [](const StyleSheetNode* left, const StyleSheetNode* right) {
        return std::make_pair(left->GetSpecificity(), left) < std::make_pair(right->GetSpecificity(), right);
    });
    return nodes;
}

void StyleSheetIndex::Collect(const EntryMap& entries, const String& name, const Element* element)
{
    const auto place = entries.find(name);
    if (place == entries.end())
        return;

    for (const Entry& entry : place->second) {
        const String& tag = entry.tag_node->GetName();
        // The tag is compared first, which spares the walk up the ancestors when an id or class
        // entry belongs to another tag.
        if ((tag.Empty() || tag == element->GetTagName()) && entry.tag_node->IsApplicable(element))
            entry.node->GetApplicableDescendants(nodes, element);
    }
}

} // namespace Folio::Core
