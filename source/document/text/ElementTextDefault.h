#pragma once

#include "document/elements/ElementText.h"
#include "document/render/Geometry.h"
#include "document/style/PropertyNameList.h"
#include "document/text/TokenReader.h"

#include <memory>
#include <vector>

namespace Folio::Core {

class FontFaceHandle;

/// The text of a page: every run of it between two tags is one such element.
///
/// Arabic letters are joined once, when the text is set. The layout takes the text line by line and gives back where
/// each line stands; quads are made when the lines are first drawn, so a text that is laid out twice, or scrolled out
/// of sight, costs none.
///
/// A text runs in one direction, all of it. Pages give a number or a Latin word in an Arabic sentence an element of its
/// own, with the other direction. What a reader has written may be in any script: with "unicode-bidi: plaintext", its
/// first letter decides where a line begins, and each word runs its own way.
class ElementTextDefault : public ElementText {
public:
    explicit ElementTextDefault(const String& tag);

    void SetText(const WString& new_text) override;
    /// Joined, with entities and white space as they were set.
    const WString& GetText() const override { return text; }
    WString GetShownText() const override;

    bool GenerateToken(float& token_width, int token_begin) override;
    bool GenerateLine(WString& line, int& line_length, float& line_width, int line_begin, float maximum_line_width,
                      float right_spacing_width, bool trim_whitespace_prefix) override;
    void ClearLines() override;
    void AddLine(const Vector2f& line_position, const WString& line) override;
    void AddRun(const Vector2f& position, const WString& run, bool right_to_left) override;
    bool ShowOnlyBetweenInlineElements() const override;
    void SuppressAutoLayout() override { relayout_on_change = false; }

    void DirtyFont() override { effects_stale = true; }

protected:
    void OnRender() override;
    void OnPropertyChange(const PropertyNameList& changed_properties) override;
    void OnDetach() override;
    void GetRML(String& content) const override;

private:
    struct Line {
        WString text;
        Vector2f position; // left end on the baseline, in the content area
        bool right_to_left;
        float width; // 0 until it is drawn
    };
    /// One for each texture of the font.
    using GlyphGeometry = std::vector<Geometry>;

    const word* GetTextEnd() const { return text.CString() + text.Length(); }
    TokenReader GetTokenReader() const;
    bool UpdateFontConfiguration();
    void GenerateGeometry(const FontFaceHandle& font);
    bool IsInClipRegion(const Vector2f& translation, const FontFaceHandle& font);

    WString text;
    /// The text as it was set, where shaping changed it: shaping twice would mirror brackets twice.
    std::unique_ptr<WString> unshaped_text;
    std::vector<Line> lines;
    std::vector<GlyphGeometry> geometry; // a second for very long texts, a last one for underlines
    int layer_configuration = 0;
    bool is_plain_text = false;
    bool relayout_on_change = true;
    bool geometry_stale = true;
    bool effects_stale = true;
};

} // namespace Folio::Core
