#pragma once

#include "controls/forms/SelectOption.h"
#include "document/elements/EventListener.h"

#include <vector>

namespace Folio::Controls {

class ElementFormControl;

/// The parts of a select ("selectvalue", "selectarrow", "selectbox" with an "option" for each entry), its options and
/// its selection.
///
/// Selection and value change only through SetSelection and SetValue: adding and removing options leaves both as they
/// are, so that a list can be rebuilt around them.
class WidgetDropDown : public Core::EventListener {
public:
    enum class Notify { IF_CHANGED, ALWAYS };

    explicit WidgetDropDown(ElementFormControl* parent);
    ~WidgetDropDown() noexcept override;

    /// Selects the first option with this value. Without one the value is shown as plain text, and no event is sent.
    void SetValue(const Core::String& new_value);
    const Core::String& GetValue() const { return value; }
    /// An index outside the options selects nothing (-1). Sends "change".
    void SetSelection(int index, Notify notify = Notify::IF_CHANGED);
    int GetSelection() const { return selection; }

    /// Appends when `before` is outside the options. Answers the new option's index.
    int AddOption(const Core::String& rml, const Core::String& option_value, int before, bool select, bool selectable);
    void RemoveOption(int index);
    void ClearOptions();
    /// Null outside the options; valid until they change.
    const SelectOption* GetOption(int index) const;
    int GetNumOptions() const { return int(options.size()); }
    /// The first option with this value, or -1.
    int FindOption(const Core::String& option_value) const;

    void VisitParts(const Core::PartVisitor& visit) const;
    void ShowSelectBox(bool show);
    void UpdateDisabledLook();
    void OnLayout();
    void OnRender();
    void ProcessEvent(Core::Event& event) override;
    bool IsEnginePart() const override { return true; }

private:
    bool HasParts() const { return arrow && box && value_element; }
    void SetPseudoClass(const char* name, bool active);
    void ClickOption(Core::Event& event);
    void ClickSelect(const Core::Event& event);
    void PressKey(int key);

    ElementFormControl* const parent;
    Core::SharedReference<Core::Element> arrow;
    Core::SharedReference<Core::Element> box;
    Core::SharedReference<Core::Element> value_element;

    std::vector<SelectOption> options;
    int selection = -1;
    Core::String value;
    bool box_layout_dirty = false;
    bool value_layout_dirty = false;
};

} // namespace Folio::Controls
