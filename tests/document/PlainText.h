#pragma once

#include "document/elements/ElementText.h"

namespace Folio::Core {

/// A text that is only kept. It takes no room on the page, so that a test of the tree needs no fonts.
class PlainText : public ElementText {
public:
    using ElementText::ElementText;

    void SetText(const WString& new_text) override { text = new_text; }
    const WString& GetText() const override { return text; }
    bool GenerateToken(float& token_width, int) override { return token_width = 0, true; }
    bool GenerateLine(WString& line, int& line_length, float& line_width, int, float, float, bool) override
    {
        line = WString();
        line_length = int(text.Length());
        line_width = 0;
        return true;
    }
    void ClearLines() override {}
    void AddLine(const Vector2f&, const WString&) override {}
    void SuppressAutoLayout() override {}

protected:
    void GetRML(String& content) const override { text.ToUTF8(content, true); }

private:
    WString text;
};

} // namespace Folio::Core
