#pragma once

#include "document/layout/LayoutInlineBox.h"
#include "document/values/WString.h"

namespace Folio::Core {

class ElementText;

/// The part of a text that stands on one line. Flowing it cuts off a line's worth and answers
/// a new box for the rest.
class LayoutInlineBoxText : public LayoutInlineBox {
public:
    explicit LayoutInlineBoxText(ElementText* text_element, int line_begin = 0);

    LayoutInlineBox* FlowContent(bool first_box, float available_width, float right_spacing_width) override;
    void CalculateBaseline(float& ascender, float& descender) override;
    void OffsetBaseline(float ascender) override;
    bool CanOverflow() const override;
    void PositionElement() override;
    void SizeElement(bool split) override;

private:
    /// Takes the size of the first word, which decides whether the text may begin on a line.
    void BuildWordBox();

    ElementText* text_element;
    int line_begin;
    WString line_text;
    bool can_overflow = false;
};

} // namespace Folio::Core
