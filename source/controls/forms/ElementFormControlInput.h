#pragma once

#include "controls/forms/ElementFormControl.h"
#include "document/elements/TextEntry.h"

#include <memory>

namespace Folio::Controls {

class InputType;

/// The "input" element. Its attribute "type" chooses a behaviour object, to which it forwards the engine's hooks: text
/// (also for unknown names), password, radio, checkbox, range, submit or button. It carries the type's name as a class.
class ElementFormControlInput : public ElementFormControl, public Core::TextEntry {
public:
    explicit ElementFormControlInput(const Core::String& tag);
    ~ElementFormControlInput() noexcept override;

    Core::String GetValue() const override;
    void SetValue(const Core::String& value) override { SetAttribute("value", value); }
    bool IsSubmitted() override;
    /// 0 for the types that have no text.
    int GetCursorIndex() const override;

    bool GetIntrinsicDimensions(Core::Vector2f& dimensions) override;
    void ProcessEvent(Core::Event& event) override;

protected:
    void OnUpdate() override;
    void VisitParts(const Core::PartVisitor& visit) const override;
    void OnRender() override;
    void OnAttributeChange(const Core::AttributeNameList& changed_attributes) override;
    void OnPropertyChange(const Core::PropertyNameList& changed_properties) override;
    void OnChildAdd(Core::Element* child) override;

private:
    void ChangeType(const Core::String& name);

    std::unique_ptr<InputType> type;
    Core::String type_name = "text";
};

} // namespace Folio::Controls
