#pragma once

#include "controls/forms/WidgetSliderInput.h"
#include "document/elements/Element.h"

#include <memory>

namespace Folio::Controls {

class ElementFormControlInput;
class WidgetTextInput;

/// What an "input" element does for one value of its attribute "type".
class InputType {
public:
    explicit InputType(ElementFormControlInput* element) : element(element) {}
    virtual ~InputType() = default;

    virtual Core::String GetValue() const;
    virtual bool IsSubmitted() { return true; }
    virtual bool EditsText() const { return false; }
    virtual int GetCursorIndex() const { return 0; }
    virtual bool GetIntrinsicDimensions(Core::Vector2f&) { return false; }

    virtual void VisitParts(const Core::PartVisitor&) const {}
    virtual void OnUpdate() {}
    virtual void OnRender() {}
    /// False when the element needs a new layout.
    virtual bool OnAttributeChange(const Core::AttributeNameList&) { return true; }
    virtual void OnPropertyChange(const Core::PropertyNameList&) {}
    /// The input itself was added to a parent.
    virtual void OnChildAdd() {}
    virtual void ProcessEvent(Core::Event&) {}
    /// Another behaviour has taken over: remove what was built into the element.
    virtual void Dismantle() {}

protected:
    bool IsEnabledClick(const Core::Event& event) const;

    ElementFormControlInput* const element;
};

/// "text" and "password".
class InputTypeText : public InputType {
public:
    enum Visibility { VISIBLE, OBSCURED };

    InputTypeText(ElementFormControlInput* element, Visibility visibility);
    ~InputTypeText() override;

    bool EditsText() const override { return true; }
    int GetCursorIndex() const override;
    bool GetIntrinsicDimensions(Core::Vector2f& dimensions) override;
    void VisitParts(const Core::PartVisitor& visit) const override;
    void OnUpdate() override;
    void OnRender() override;
    bool OnAttributeChange(const Core::AttributeNameList& changed_attributes) override;
    void OnPropertyChange(const Core::PropertyNameList& changed_properties) override;
    void Dismantle() override;

private:
    std::unique_ptr<WidgetTextInput> widget;
};

/// "change" follows the attribute "checked", so scripts cause it as clicks do.
class InputTypeCheckbox : public InputType {
public:
    using InputType::InputType;

    bool IsSubmitted() override { return IsChecked(); }
    bool GetIntrinsicDimensions(Core::Vector2f& dimensions) override;
    bool OnAttributeChange(const Core::AttributeNameList& changed_attributes) override;
    void ProcessEvent(Core::Event& event) override;

protected:
    bool IsChecked() const;
    /// Runs before "change" is sent.
    virtual void OnCheck() {}
};

/// A check box that a click never unchecks, and that unchecks the others of its name in its form.
class InputTypeRadio : public InputTypeCheckbox {
public:
    using InputTypeCheckbox::InputTypeCheckbox;

    void OnChildAdd() override;
    void ProcessEvent(Core::Event& event) override;

private:
    void OnCheck() override { PopRadioSet(); }
    void PopRadioSet();
};

class InputTypeRange : public InputType {
public:
    explicit InputTypeRange(ElementFormControlInput* element);

    Core::String GetValue() const override;
    bool GetIntrinsicDimensions(Core::Vector2f& dimensions) override;
    void OnUpdate() override;
    bool OnAttributeChange(const Core::AttributeNameList& changed_attributes) override;
    void ProcessEvent(Core::Event& event) override;
    void Dismantle() override { widget.Dismantle(); }
    void VisitParts(const Core::PartVisitor& visit) const override { widget.VisitParts(visit); }

private:
    WidgetSliderInput widget;
    /// The parts need a layout even if the element keeps its size, and so gets no "resize".
    bool format_due = true;
};

class InputTypeSubmit : public InputType {
public:
    using InputType::InputType;

    bool IsSubmitted() override { return false; }
    void ProcessEvent(Core::Event& event) override;
};

/// While it is disabled, its clicks are stopped at the document, before they reach any handler of the element.
class InputTypeButton : public InputType {
public:
    explicit InputTypeButton(ElementFormControlInput* element);

    bool IsSubmitted() override { return false; }
    void OnUpdate() override { WatchDocument(); }
    void OnChildAdd() override { WatchDocument(); }
    void ProcessEvent(Core::Event& event) override;

private:
    void WatchDocument();

    /// Only compared: it may be gone.
    const Core::Element* watched_document = nullptr;
};

} // namespace Folio::Controls
