/*
 * Pairs tabs with panels purely by index. Both kinds of item pass through SetItem into a container
 * that is looked up by tag on each access. Clicks and setters end in UpdateLook, which works out
 * an item's look from its position and active_tab. So active_tab has to hold its new value before
 * a look is refreshed.
 */
#include "controls/ElementTabSet.h"

#include "controls/ElementHelpers.h"

namespace Folio::Controls {

using namespace Core;

namespace {

SharedReference<Element> CreateFilled(const char* tag, const String& rml)
{
    auto element = CreateElement(nullptr, "*", tag);
    if (element)
        Factory::InstanceElementText(element, rml);
    return element;
}

} // namespace

void ElementTabSet::SetTab(int index, const String& rml)
{
    // The temporary reference lasts until the call returns, which keeps the new element alive
    // until the container has taken it.
    SetTab(index, CreateFilled("tab", rml).Get());
}

void ElementTabSet::SetTab(int index, Element* element)
{
    SetItem("tabs", index, element);
}

void ElementTabSet::SetPanel(int index, const String& rml)
{
    SetPanel(index, CreateFilled("panel", rml).Get());
}

void ElementTabSet::SetPanel(int index, Element* element)
{
    SetItem("panels", index, element);
}

void ElementTabSet::SetItem(const char* container_tag, int index, Element* element)
{
    Element* container = GetContainer(container_tag);
    // An element that could not be created leaves the present item in place.
    if (!container || !element)
        return;
    // An index past the end appends without leaving gaps: index 5 with two children gives the new
    // child index 2.
    if (Element* replaced = GetItem(container_tag, index))
        container->ReplaceChild(element, replaced);
    else
        container->AppendChild(element);
    // While markup is appended to a document, OnChildAdd is not called.
    UpdateLook(element);
}

void ElementTabSet::RemoveTab(int index)
{
    // Both are fetched before either is removed, and the references keep them alive. A tab without
    // a panel, or the reverse, is not removed.
    const ElementReference tab = GetItem("tabs", index), panel = GetItem("panels", index);
    if (!tab || !panel)
        return;
    for (Element* item : {*panel, *tab}) {
        if (Element* container = item->GetParentNode())
            container->RemoveChild(item);
    }

    // Another tab may have moved to the active index, and the one that was active a place down.
    UpdateLookAt(active_tab);
    // With tab 2 active, removing tab 0 moves the old active tab to index 1, where it has to lose
    // its selected look.
    if (active_tab > 0)
        UpdateLookAt(active_tab - 1);
    // Removing the last of three tabs while it is active leaves two, so index 1 becomes active and
    // is announced. With no tabs left the index stays as it is.
    if (const int count = GetNumTabs(); count > 0 && active_tab >= count)
        SetActiveTab(count - 1);
}

int ElementTabSet::GetNumTabs()
{
    const Element* tabs = GetContainer("tabs");
    return tabs ? tabs->GetNumChildren() : 0;
}

void ElementTabSet::SetActiveTab(int index)
{
    if (index == active_tab)
        return;
    // The new index is stored first, so the old tab and panel already count as inactive when they
    // are refreshed.
    UpdateLookAt(std::exchange(active_tab, index));
    UpdateLookAt(index);
    Announce(*this, "tabchange", "tab_index", index);
}

void ElementTabSet::ProcessEvent(Event& event)
{
    Element::ProcessEvent(event);
    if (event != "click" || event.GetCurrentElement() != this)
        return;

    const Element* tabs = GetContainer("tabs");
    const Element* clicked = event.GetTargetElement();
    // Climbs from the clicked element to the one directly inside the tab container. A click in a
    // panel ends at the tab set itself and matches no tab.
    while (clicked && clicked != this && clicked->GetParentNode() != tabs)
        clicked = clicked->GetParentNode();
    for (int i = 0; i < GetNumTabs(); ++i) {
        if (tabs->GetChild(i) == clicked)
            return SetActiveTab(i);
    }
}

void ElementTabSet::OnChildAdd(Element* child)
{
    Element::OnChildAdd(child);
    CreateContainers();
    UpdateLook(child);
}

void ElementTabSet::CreateContainers()
{
    GetContainer("tabs");
    GetContainer("panels");
}

Element* ElementTabSet::GetContainer(const char* tag)
{
    for (int i = 0; i < GetNumChildren(); ++i) {
        if (GetChild(i)->GetTagName() == tag)
            return GetChild(i);
    }
    const auto container = CreateElement(this, "*", tag);
    AppendChild(container);
    return container.Get();
}

Element* ElementTabSet::GetItem(const char* container_tag, int index)
{
    const Element* container = GetContainer(container_tag);
    return container && index < container->GetNumChildren() ? container->GetChild(index) : nullptr;
}

void ElementTabSet::UpdateLook(Element* element)
{
    const Element* container = element ? element->GetParentNode() : nullptr;
    // Only grandchildren of this tab set qualify, so the items of a tab set nested in a panel are
    // not touched.
    if (!container || container->GetParentNode() != this)
        return;
    const bool is_active = container->GetChild(active_tab) == element;
    if (container == GetContainer("tabs")) {
        element->SetProperty("display", "inline-block");
        element->SetPseudoClass("selected", is_active);
    } else if (container == GetContainer("panels")) {
        element->SetProperty("display", is_active ? "inline-block" : "none");
    }
}

void ElementTabSet::UpdateLookAt(int index)
{
    // Either item may be missing, since UpdateLook ignores null.
    UpdateLook(GetItem("tabs", index));
    UpdateLook(GetItem("panels", index));
}

} // namespace Folio::Controls
