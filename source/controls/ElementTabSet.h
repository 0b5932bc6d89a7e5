#pragma once

#include "document/elements/Element.h"

namespace Folio::Controls {

/// A row of tabs and a stack of panels, of which the active one is shown. Tab i belongs to panel i.
///
/// Tabs and panels are the children of the first "tabs" and the first "panels" child, which the tab set creates for
/// itself. It hears clicks as they bubble up, so no tab refers back to it.
class ElementTabSet : public Core::Element {
public:
    explicit ElementTabSet(const Core::String& tag) : Element(tag) {}

    // Each replaces the child at the index, or appends when there is none.
    void SetTab(int index, const Core::String& rml);
    void SetTab(int index, Core::Element* element);
    void SetPanel(int index, const Core::String& rml);
    void SetPanel(int index, Core::Element* element);

    /// Removes the panel too. The active index stays, unless it is beyond the last tab then.
    void RemoveTab(int index);
    int GetNumTabs();

    /// Sends "tabchange" with "tab_index", even for an index without a tab.
    void SetActiveTab(int index);
    int GetActiveTab() const { return active_tab; }

    void CreateContainers();
    void ProcessEvent(Core::Event& event) override;

protected:
    void OnChildAdd(Core::Element* child) override;

private:
    /// Created when missing; null when that fails.
    Core::Element* GetContainer(const char* tag);
    Core::Element* GetItem(const char* container_tag, int index);
    void SetItem(const char* container_tag, int index, Core::Element* element);
    /// Gives a tab or a panel the look of its position. Other elements are left alone.
    void UpdateLook(Core::Element* element);
    void UpdateLookAt(int index);

    int active_tab = 0;
};

} // namespace Folio::Controls
