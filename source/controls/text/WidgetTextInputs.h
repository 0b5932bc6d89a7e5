#pragma once

#include "controls/text/WidgetTextInput.h"

namespace Folio::Controls {

/// One line: tabs and line breaks are refused, and Enter sends "change" with "linebreak".
class WidgetTextInputSingleLine : public WidgetTextInput {
public:
    using WidgetTextInput::WidgetTextInput;

protected:
    bool IsCharacterValid(Core::word character) const override
    {
        return character != '\t' && character != '\n' && character != '\r';
    }
    void LineBreak() override { DispatchChangeEvent(Change::LINE_BREAK); }
    Core::WString Sanitise(const Core::WString& value) const override;
};

class WidgetTextInputSingleLinePassword : public WidgetTextInputSingleLine {
public:
    using WidgetTextInputSingleLine::WidgetTextInputSingleLine;

protected:
    bool IsObscured() const override { return true; }
};

/// Line feeds arrive as text input, so the Enter key itself does nothing.
class WidgetTextInputMultiLine : public WidgetTextInput {
public:
    using WidgetTextInput::WidgetTextInput;

protected:
    bool IsCharacterValid(Core::word character) const override { return character != '\t'; }
    void LineBreak() override {}
};

} // namespace Folio::Controls
