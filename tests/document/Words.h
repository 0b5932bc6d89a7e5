#pragma once

#include "document/elements/ElementText.h"
#include "document/elements/ElementUtilities.h"
#include "document/values/StringUtilities.h"

#include <string>
#include <utility>
#include <vector>

namespace Folio::Core {

/// A text whose letters and spaces are all ten pixels wide, so that a test can tell where lines end.
class Words : public ElementText {
public:
    using ElementText::ElementText;

    void SetText(const WString& new_text) override
    {
        if (text == new_text)
            return;
        text = new_text;
        DirtyLayout();
    }
    const WString& GetText() const override { return text; }

    bool GenerateToken(float& token_width, int token_begin) override
    {
        const Word word = ReadWord(token_begin);
        token_width = LETTER * (word.end - word.begin);
        return IsBlankFrom(word.end);
    }
    bool GenerateLine(WString& line, int& line_length, float& line_width, int line_begin, float maximum_line_width,
                      float right_spacing_width, bool trim_whitespace_prefix) override
    {
        line = WString();
        line_width = 0;
        for (int next = line_begin; next < int(text.Length());) {
            const Word word = ReadWord(next);
            const bool spaced = word.begin > next && !(line.Empty() && trim_whitespace_prefix);
            const float width = LETTER * (spaced + word.end - word.begin);
            const float spacing =
                IsBlankFrom(word.end) ? right_spacing_width + ElementUtilities::GetUnbreakableAdjustment(this) : 0;
            if (maximum_line_width >= 0 && !line.Empty() && line_width + width + spacing > maximum_line_width)
                return false;
            if (spaced)
                line += WString(" ");
            line += text.Substring(word.begin, word.end - word.begin);
            line_width += width;
            next = word.end;
            line_length = next - line_begin;
        }
        return true;
    }
    bool ShowOnlyBetweenInlineElements() const override { return IsBlankFrom(0); }

    void ClearLines() override { lines.clear(); }
    void AddLine(const Vector2f& position, const WString& line) override
    {
        String utf8;
        line.ToUTF8(utf8);
        lines.emplace_back(position, utf8.CString());
    }
    void SuppressAutoLayout() override {}

    std::vector<std::pair<Vector2f, std::string>> lines;

protected:
    void GetRML(String& content) const override { text.ToUTF8(content, true); }

private:
    static constexpr float LETTER = 10;

    struct Word {
        int begin;
        int end;
    };

    bool IsBlank(int index) const { return StringUtilities::IsWhitespace(text[index]); }
    bool IsBlankFrom(int index) const { return ReadWord(index).begin == int(text.Length()); }
    Word ReadWord(int from) const
    {
        const int length = int(text.Length());
        int begin = from;
        while (begin < length && IsBlank(begin))
            ++begin;
        int end = begin;
        while (end < length && !IsBlank(end))
            ++end;
        return {begin, end};
    }

    WString text;
};

} // namespace Folio::Core
