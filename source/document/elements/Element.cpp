/*
 * Keeps an element's place in the tree, its attributes and its markup, and passes changes on to
 * style, layout and context. The list of children starts with those that the page sees, followed
 * by parts such as scrollbars, which non_dom_child_count counts. A parent holds one reference for
 * each entry. RemoveChild moves that reference to removed_children and leaves the child's parent
 * pointer set; ReleaseElements later clears the pointer and gives the reference up. Handlers may
 * change the tree during adding and removing, so the methods look up places again after calling
 * them.
 */
#include "document/elements/Element.h"

#include "document/elements/Context.h"
#include "document/elements/Core.h"
#include "document/elements/DirtyGuard.h"
#include "document/elements/ElementDocument.h"
#include "document/elements/ElementInstancer.h"
#include "document/elements/ElementUtilities.h"
#include "document/elements/EventDispatcher.h"
#include "document/elements/Factory.h"
#include "document/elements/LayoutLock.h"
#include "document/elements/PluginRegistry.h"
#include "document/layout/ElementScroll.h"
#include "document/render/ElementBackground.h"
#include "document/render/ElementBorder.h"
#include "document/render/ElementDecoration.h"
#include "document/style/ElementStyle.h"
#include "document/style/PropertyDictionary.h"
#include "document/style/StyleSheetParser.h"
#include "document/text/FontFaceHandle.h"
#include "document/transforms/TransformState.h"
#include "document/values/DeferredRelease.h"
#include "document/values/Log.h"

#include <algorithm>
#include <unordered_set>

namespace Folio::Core {
namespace {

template <typename List, typename Item>
bool Contains(const List& list, const Item& item)
{
    return std::find(list.begin(), list.end(), item) != list.end();
}

// The reader decodes nothing, so a value can't hold the quotes around it.
void AppendAttribute(String& content, const String& name, const String& value)
{
    // A value with only double quotes is put in single ones. If it has both kinds, its double
    // quotes become single: a"b'c is written as "a'b'c".
    const bool has_double = value.Find("\"") != String::npos;
    const bool has_single = value.Find("'") != String::npos;
    const char* quote = has_double && !has_single ? "'" : "\"";
    content += " " + name + "=" + quote + (has_double && has_single ? value.Replace("\"", "'") : value) + quote;
}

/// All that have removed children. Never destroyed: scripts may keep elements until the program ends.
std::unordered_set<Element*>& GetFormerParents()
{
    // An element is entered when RemoveChild leaves it something to release, and ReleaseElements
    // takes it out again. The destructor calls that too, so no pointer here outlives its element.
    static auto& former_parents = *new std::unordered_set<Element*>;
    return former_parents;
}

/// The page and the element, for the author of the page.
String DescribePlace(const Element& element)
{
    // Attributes come before the element is in its page.
    const Element* inside = element.GetParentNode() ? &element : Factory::GetParentOfNewElement();
    const ElementDocument* document = inside ? inside->GetOwnerDocument() : nullptr;
    const String name = element.GetId().Empty() ? element.GetTagName() : element.GetTagName() + "#" + element.GetId();
    return (document ? document->GetSourceURL() : String()) + ", element '" + name + "'";
}

bool IsInContext(const Element* element)
{
    // The climb ends at the topmost element. A tree that has been taken out, or was never put in,
    // ends at some other tag.
    while (const Element* parent = element->GetParentNode())
        element = parent;
    return element->GetTagName() == "#root";
}

} // namespace

Element::Element(const String& tag) : boxes(1), tag_name(tag.ToLower()) {}

Element::~Element() noexcept(false)
{
    // A parent holds a reference to its child, so an element that dies with a parent was released
    // once too often.
    FOLIO_ASSERTMSG(!parent, "FOLIO_ASSERT(parent == NULL)");
    PluginRegistry::NotifyElementDestroy(this);

    // The document may have gone before its elements: what takes itself away here must not ask for it.
    for (Element* child : children)
        child->owner_document = nullptr;
    scroll.reset();
    // The children still have their parent pointers here, so the call climbs from the child to
    // this element.
    for (size_t i = 0; i < children.size(); ++i)
        children[i]->OnChildRemove(children[i]);
    // The list is emptied before the release because ReleaseElements clears the parent pointer
    // only of elements that are no longer among the children.
    removed_children.insert(removed_children.end(), children.begin(), children.end());
    children.clear();
    ReleaseElements(removed_children);
}

void Element::OnReferenceDeactivate()
{
    if (instancer)
        instancer->ReleaseElement(this);
    else
        Log::Message(Log::Warning, "Leak detected: element %s not instanced via Folio Factory. Unable to release.",
                     GetAddress().CString());
}

// Identity and classes

void Element::SetId(const String& new_id)
{
    // The member follows from the attribute: OnAttributeChange copies it and makes the style's
    // definition stale.
    SetAttribute("id", new_id);
}

void Element::SetClass(const String& class_name, bool activate)
{
    style.SetClass(class_name, activate);
}

bool Element::IsClassSet(const String& class_name) const
{
    return style.IsClassSet(class_name);
}

void Element::SetClassNames(const String& class_names)
{
    SetAttribute("class", class_names);
}

String Element::GetClassNames() const
{
    return style.GetClassNames();
}

void Element::SetPseudoClass(const String& pseudo_class, bool activate)
{
    style.SetPseudoClass(pseudo_class, activate);
}

bool Element::IsPseudoClassSet(const String& pseudo_class) const
{
    return style.IsPseudoClassSet(pseudo_class);
}

bool Element::ArePseudoClassesSet(const PseudoClassList& pseudo_classes) const
{
    // True for an empty list.
    return std::all_of(pseudo_classes.begin(), pseudo_classes.end(),
                       [this](const String& pseudo_class) { return IsPseudoClassSet(pseudo_class); });
}

const PseudoClassList& Element::GetActivePseudoClasses() const
{
    return style.GetActivePseudoClasses();
}

StyleSheet* Element::GetStyleSheet() const
{
    const ElementDocument* document = GetOwnerDocument();
    return document ? document->GetStyleSheet() : nullptr;
}

const ElementDefinition* Element::GetDefinition()
{
    return style.GetDefinition();
}

String Element::GetAddress(bool include_pseudo_classes) const
{
    String address = tag_name;
    if (!id.Empty())
        address += "#" + id;
    if (const String classes = GetClassNames(); !classes.Empty())
        address += "." + classes.Replace(" ", ".");
    if (include_pseudo_classes) {
        for (const String& pseudo_class : GetActivePseudoClasses())
            address += ":" + pseudo_class;
    }
    // The flag counts for this element alone, since the ones above are asked with true. A hovered
    // paragraph in a hovered div gives "p#intro.note < div:hover" when the flag is false.
    return parent ? address + " < " + parent->GetAddress(true) : address;
}

void Element::SetInstancer(ElementInstancer* new_instancer)
{
    // The first instancer stays, because OnReferenceDeactivate hands the element back to it.
    if (instancer || !new_instancer)
        return;
    instancer = Share(new_instancer);
}

Element* Element::Clone()
{
    // Another instancer may have the tag by now.
    Element* clone = instancer ? Factory::InstanceElement(instancer, nullptr, tag_name, attributes)
                               : Factory::InstanceElement(nullptr, tag_name, tag_name, attributes);
    // A text area has no children, and its inner markup is what the user typed: parsing that could run code.
    if (clone && HasChildNodes())
        clone->SetInnerRML(GetInnerRML());
    return clone;
}

// Attributes

void Element::RemoveAttribute(const String& name)
{
    if (attributes.Remove(name))
        OnAttributeChange({name});
}

void Element::SetAttributes(const Dictionary& new_attributes)
{
    // The names are gathered so that one call reports the whole set. A name counts as changed even
    // if its value is the same as before.
    AttributeNameList changed;
    int position = 0;
    String name;
    Variant* value;
    while (new_attributes.Iterate(position, name, value)) {
        attributes.Set(name, *value);
        changed.insert(name);
    }
    OnAttributeChange(changed);
}

void Element::OnAttributeChange(const AttributeNameList& changed_attributes)
{
    // Pictures take their size from attributes, and not each of them asks for a new layout.
    LayoutMemory::NoteChange(this);
    if (changed_attributes.empty())
        return;
    static const String ID("id"), CLASS("class"), STYLE("style"), DISABLED("disabled");
    if (changed_attributes.count(ID)) {
        id = GetAttribute<String>(ID, "");
        style.DirtyDefinition();
    }
    if (changed_attributes.count(CLASS))
        style.SetClassNames(GetAttribute<String>(CLASS, ""));
    if (changed_attributes.count(STYLE)) {
        PropertyDictionary properties;
        StyleSheetParser().ParseProperties(properties, GetAttribute<String>(STYLE, ""), DescribePlace(*this));
        for (const auto& [name, property] : properties.GetProperties())
            SetProperty(name, property);
    }
    // Only the presence of the attribute counts, not its value: disabled="false" disables too, and
    // removing the attribute enables the element again.
    if (changed_attributes.count(DISABLED))
        SetPseudoClass(DISABLED, HasAttribute(DISABLED));
}

// Tree

ElementDocument* Element::GetOwnerDocument() const
{
    // Without a parent the answer is null, whatever was remembered.
    if (!parent)
        return nullptr;
    // A document that was found is remembered, which spares later calls the climb. Null isn't, so
    // an element in a loose tree looks again each time.
    if (!owner_document)
        owner_document = parent->GetOwnerDocument();
    return owner_document;
}

Context* Element::GetContext() const
{
    const ElementDocument* document = GetOwnerDocument();
    return document ? document->GetContext() : nullptr;
}

RenderInterface* Element::GetRenderInterface() const
{
    const Context* context = GetContext();
    return context ? context->GetRenderInterface() : Core::GetRenderInterface();
}

Element* Element::GetFirstChild() const
{
    return HasChildNodes() ? children.front() : nullptr;
}

Element* Element::GetLastChild() const
{
    // Not children.back(), which may be a part that the page doesn't see.
    return HasChildNodes() ? children[GetNumChildren() - 1] : nullptr;
}

int Element::GetPlaceAmongSiblings() const
{
    // Also -1 for a part behind the page's children, and for a removed child, whose parent pointer
    // may still be set.
    if (!parent)
        return -1;
    // Mostly it still stands where it stood last, or one place on. Walks along siblings ask for each of them.
    const auto begin = parent->children.begin();
    const auto end = begin + parent->GetNumChildren();
    // Say it last stood at 4. If a sibling was put in front, it is found at 5 by the second
    // comparison. If one in front has gone, it stands at 3, and only the second search finds it.
    // The limit is needed because the list may have become shorter than last_place.
    auto place = std::find(begin + std::min(last_place, parent->GetNumChildren()), end, this);
    if (place == end)
        place = std::find(begin, end, this);
    if (place == end)
        return -1;
    last_place = int(place - begin);
    return last_place;
}

Element* Element::GetNextSibling() const
{
    const int place = GetPlaceAmongSiblings();
    // A place of 0 or more means that there is a parent, so the pointer needs no test of its own.
    return place >= 0 && place + 1 < parent->GetNumChildren() ? parent->children[place + 1] : nullptr;
}

Element* Element::GetPreviousSibling() const
{
    const int place = GetPlaceAmongSiblings();
    return place > 0 ? parent->children[place - 1] : nullptr;
}

Element* Element::GetElementById(const String& searched_id)
{
    if (searched_id == "#self")
        return this;
    if (searched_id == "#document")
        return GetOwnerDocument();
    if (searched_id == "#parent")
        return parent;
    // The whole document is searched, not just what lies below this element. Only outside a
    // document does the search start here.
    Element* document = GetOwnerDocument();
    return ElementUtilities::GetElementById(document ? document : this, searched_id);
}

void Element::GetElementsByTagName(ElementList& elements, const String& tag)
{
    ElementUtilities::GetElementsByTagName(elements, this, tag);
}

void Element::GetElementsByClassName(ElementList& elements, const String& class_name)
{
    ElementUtilities::GetElementsByClassName(elements, this, class_name);
}

bool Element::CanAdopt(const Element* child) const
{
    if (!child)
        return false;
    const bool is_root = !parent && IsInContext(this);
    // All that lives as long as the child. With a control in its own part, both would live for ever.
    ConstElementList trees{child};
    // An index, because AddDisplacedParts appends to the list while it is being walked. Holds is
    // also true for the element itself, so that case is refused as well.
    for (size_t i = 0; i < trees.size(); ++i) {
        if (trees[i]->Holds(this)) {
            Log::Message(Log::Error, "Element %s can't be put into itself.", child->GetAddress().CString());
            return false;
        }
        if (!is_root)
            trees[i]->AddDisplacedParts(trees);
    }
    return true;
}

void Element::AddDisplacedParts(ConstElementList& trees) const
{
    for (const Element* child : children)
        child->AddDisplacedParts(trees);
    VisitParts([&](const Element& part) {
        const auto holds_part = [&](const Element* tree) { return tree->Holds(&part); };
        // A part that lies in one of the listed trees is covered by that tree. Leaving it out
        // keeps the list free of repeats, and so the loop in CanAdopt comes to an end.
        if (std::none_of(trees.begin(), trees.end(), holds_part))
            trees.push_back(&part);
    });
}

void Element::VisitParts(const PartVisitor& visit) const
{
    if (scroll)
        scroll->VisitParts(visit);
}

// Takes a reference.
void Element::AdoptChild(Element* child, size_t position, bool dom_element)
{
    // The child must have no parent and have passed CanAdopt. One for the page must go in at
    // GetNumChildren() or before, or the parts would no longer lie behind the page's children.
    // Style and handlers are left to the caller.
    child->AddReference();
    child->parent = this;
    child->out_of_view = false;
    // The place is cut to the end of the list, and gives GetPlaceAmongSiblings its first guess.
    child->last_place = int(std::min(position, children.size()));
    children.insert(children.begin() + child->last_place, child);
    non_dom_child_count += dom_element ? 0 : 1;
    RequestUpdate();
    child->DirtyOffset();
    child->DirtyTransformState(false, false, true);
    if (dom_element) {
        LayoutMemory::NoteChange(this);
        LayoutMemory::NoteChange(child);
    }
}

// Handlers hear of it, and may change the tree as they like. A child that they put elsewhere stays there.
void Element::LeaveParent(Element* child)
{
    child->parent->RemoveChild(child);
    // RemoveChild leaves the parent pointer set, so the pointer alone doesn't tell whether the
    // child has left. If it stands among siblings, a handler has put it somewhere and it stays
    // there. If not, it only waits for its release, and the pointer is cleared so that it can be
    // adopted at once.
    if (!child->parent || child->IsAmongSiblings())
        return;
    child->parent = nullptr;
    child->DirtyStructure(true);
}

void Element::AppendChild(Element* child, bool dom_element)
{
    if (!CanAdopt(child))
        return;
    if (child->parent) {
        LeaveParent(child);
        // Starts again from the top, because handlers may have moved this element into the child
        // in the meantime. If they gave the child a parent, the call gives up.
        return child->parent ? void() : AppendChild(child, dom_element);
    }
    ElementDocument* document = GetOwnerDocument();
    const bool dirty_locked = document && document->LockedDirty();

    // With three children and two parts, a new child goes in at 3, before the parts, and a new
    // part at 5.
    AdoptChild(child, dom_element ? GetNumChildren() : children.size(), dom_element);
    child->layout_affected_by_children = layout_affected_by_children;
    // While the document is locked, the child is in the tree but only noted in the document's
    // list. Its style and handlers hear nothing from this call.
    if (dirty_locked) {
        document->appended_while_locked.emplace_back(child);
        return;
    }

    const LayoutLock lock(*this);
    child->style.OnParentChange();
    child->OnChildAdd(child);
    DirtyStackingContext();
    DirtyStructure();
    if (dom_element)
        DirtyLayout();
}

void Element::InsertBefore(Element* child, Element* adjacent_element)
{
    // Null as the neighbour also leads here, and so appends.
    if (!Contains(children, adjacent_element))
        return AppendChild(child);
    if (child == adjacent_element || !CanAdopt(child))
        return;

    const LayoutLock lock(*this);
    if (child->parent) {
        LeaveParent(child);
        return child->parent ? void() : InsertBefore(child, adjacent_element);
    }
    // Looked up only now that the child has left its old parent. If that was this element, the
    // places behind it have moved up by one.
    const size_t position = std::find(children.begin(), children.end(), adjacent_element) - children.begin();
    // Whoever goes in before a part becomes a part too. With three children and two parts, place 3
    // is that of the first part.
    const bool dom_element = int(position) < GetNumChildren();
    AdoptChild(child, position, dom_element);
    if (dom_element)
        DirtyLayout();
    child->style.OnParentChange();
    child->OnChildAdd(child);
    DirtyStackingContext();
    DirtyStructure();
}

bool Element::ReplaceChild(Element* inserted_element, Element* replaced_element)
{
    if (!Contains(children, replaced_element)) {
        // The new element is still appended; false only says that nothing was replaced.
        AppendChild(inserted_element);
        return false;
    }
    if (inserted_element == replaced_element)
        return true;
    if (!CanAdopt(inserted_element))
        return false;

    const LayoutLock lock(*this);
    if (inserted_element->parent) {
        LeaveParent(inserted_element);
        return !inserted_element->parent && ReplaceChild(inserted_element, replaced_element);
    }
    const size_t position = std::find(children.begin(), children.end(), replaced_element) - children.begin();
    // The new one goes in before the old one leaves: A, B, C becomes A, X, B, C and then A, X, C.
    // RemoveChild then marks the structure and the stacking context as stale for both changes.
    AdoptChild(inserted_element, position, int(position) < GetNumChildren());
    RemoveChild(replaced_element);
    inserted_element->style.OnParentChange();
    inserted_element->OnChildAdd(inserted_element);
    return true;
}

bool Element::RemoveChild(Element* child)
{
    if (!Contains(children, child))
        return false;

    const LayoutLock lock(*this);
    // A document knows its context, the root above it doesn't.
    Context* context = child->GetContext();
    // The context and the handlers are told while the child still stands in the tree, so that they
    // can climb from it.
    if (context)
        context->OnElementRemove(child);
    child->OnChildRemove(child);

    // Whoever heard of it may have changed the children, even removed this one.
    const auto place = std::find(children.begin(), children.end(), child);
    // A handler has already removed it. Going on would give its reference up twice.
    if (place == children.end())
        return true;
    // Must come before the erase, since the place is compared with the present number of children.
    if (place - children.begin() >= GetNumChildren())
        --non_dom_child_count;
    children.erase(place);
    // The reference moves from one list to the other, so the count stays the same and the child
    // lives on until ReleaseElements.
    removed_children.push_back(child);
    GetFormerParents().insert(this);
    RequestUpdate();
    LayoutMemory::NoteChange(this);
    ++arrangement;

    if (focus_child == child) {
        focus_child = nullptr;
        // The child has left the list, but the parent pointers below it are intact, so Holds still
        // finds the focused element. If it was in there, the focus passes to this element.
        if (context && child->Holds(context->GetFocusElement()))
            Focus();
    }
    if (layout_affected_by_children)
        DirtyLayout();
    DirtyStackingContext();
    DirtyStructure();
    return true;
}

void Element::RequestUpdate()
{
    // Goes up to the top, so that an update coming down from there finds a marked path to this
    // element.
    for (Element* element = this; element; element = element->parent)
        element->update_requested = true;
}

bool Element::Holds(const Element* descendant) const
{
    // True for the element itself and false for null. It follows parent pointers, so a removed
    // child still counts as held until its pointer is cleared.
    while (descendant && descendant != this)
        descendant = descendant->parent;
    return descendant;
}

// One that came back in the meantime only loses the reference of its first stay.
void Element::ReleaseElements(ElementList& elements)
{
    if (elements.empty())
        return;
    while (!elements.empty()) {
        // Takes over the list's reference without adding one. The entry is popped before anything
        // else happens, because what follows may reach handlers that change the list.
        auto element = Adopt(elements.back());
        elements.pop_back();
        // A child that was removed and appended here again is among the children and keeps its
        // parent. One that went elsewhere has another parent, which is left alone.
        if (element->parent == this && !Contains(children, element.Get())) {
            element->parent = nullptr;
            // Whoever works with the element from now on must not find a document or an offset parent that are gone.
            if (DeferredRelease::IsScopeOpen() || element->IsHeldByOthers())
                element->DirtyStructure(true);
            // Only an element that someone else still keeps needs to hear that it is alone; any
            // other goes away with this reference.
            if (element->IsHeldByOthers())
                element->OnOrphan();
        }
        DeferredRelease::Add(std::move(element));
    }
    GetFormerParents().erase(this);
}

void Element::ReleaseStrandedElements()
{
    // Gathered first, because ReleaseElements erases from the set that is walked here. The
    // references keep the gathered elements alive while the others let go of theirs.
    std::vector<ElementReference> stranded;
    for (Element* element : GetFormerParents()) {
        // With a count of zero the element is already on its way out, and its destructor releases
        // its children. A new reference would end it a second time.
        const bool is_dying = element->GetReferenceCount() == 0;
        if (!is_dying && !IsInContext(element))
            stranded.emplace_back(element);
    }
    for (const ElementReference& element : stranded)
        element->ReleaseElements(element->removed_children);
}

void Element::OnChildAdd(Element* child)
{
    // Called first on the new child itself, then on one element after another up to the top, with
    // the same child throughout.
    if (parent)
        parent->OnChildAdd(child);
}

void Element::OnOrphan()
{
    // Runs over the parts too, by index, so that a change to the list doesn't break the walk.
    for (size_t i = 0; i < children.size(); ++i)
        children[i]->OnOrphan();
}

void Element::OnChildRemove(Element* child)
{
    // Needs the child's parent pointer, so it has to be called before that is cleared.
    if (parent)
        parent->OnChildRemove(child);
}

// Markup

void Element::GetRML(String& content) const
{
    content += "<" + tag_name;
    int position = 0;
    String name;
    Variant* value;
    while (attributes.Iterate(position, name, value))
        AppendAttribute(content, name, value->Get<String>());
    if (!HasChildNodes()) {
        content += " />";
        return;
    }
    content += ">";
    GetInnerRML(content);
    content += "</" + tag_name + ">";
}

void Element::GetInnerRML(String& content) const
{
    // Stops before the parts, so scrollbars and the like don't get into the markup.
    for (int i = 0; i < GetNumChildren(); ++i)
        children[i]->GetRML(content);
}

String Element::GetInnerRML() const
{
    String content;
    GetInnerRML(content);
    return content;
}

void Element::SetInnerRML(const String& rml)
{
    // The guard covers both the removal and the new content. It also holds a reference, so the
    // document outlives handlers that let go of it.
    const DirtyGuard guard(GetOwnerDocument());
    // Asks for the first child anew each time, since handlers may change the list. The parts stay.
    while (HasChildNodes())
        RemoveChild(children.front());
    Factory::InstanceElementText(this, rml);
}

void Element::AppendRML(const String& rml)
{
    // Must be matched by the unlock below; a return added in between would leave the lock held.
    LockDirty();
    Factory::InstanceElementText(this, rml);
    UnlockDirty();
}

} // namespace Folio::Core
