#pragma once

#include "document/elements/Element.h"
#include "document/values/WString.h"

namespace Folio::Core {

/// A run of text. The layout asks it for tokens and lines, and gives back the lines to draw.
class ElementText : public Element {
public:
    explicit ElementText(const String& tag) : Element(tag) {}

    ElementText* AsText() final { return this; }

    virtual void SetText(const WString& text) = 0;
    virtual const WString& GetText() const = 0;
    /// As the lines show it, which decides what a font has to hold.
    virtual WString GetShownText() const { return GetText(); }

    /// The width of the token that begins at a character.
    virtual bool GenerateToken(float& token_width, int token_begin) = 0;
    /// Fills one line, and answers whether it was the last. The length counts characters of the text, not of the line.
    virtual bool GenerateLine(WString& line, int& line_length, float& line_width, int line_begin,
                              float maximum_line_width, float right_spacing_width, bool trim_whitespace_prefix) = 0;
    virtual void ClearLines() = 0;
    virtual void AddLine(const Vector2f& line_position, const WString& line) = 0;
    /// A part of a line, with a direction of its own.
    virtual void AddRun(const Vector2f& position, const WString& run, bool /*right_to_left*/)
    {
        AddLine(position, run);
    }
    /// White space alone, which shows only where it keeps two inline elements apart.
    virtual bool ShowOnlyBetweenInlineElements() const { return false; }
    /// The owner places the lines itself; the layout leaves the element alone.
    virtual void SuppressAutoLayout() = 0;
};

} // namespace Folio::Core
