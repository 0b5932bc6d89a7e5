#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <optional>
#include <unordered_map>
#include <vector>

struct FT_FaceRec_;
struct FT_Size_Metrics_;

/// The ligatures of a font, and where its accents sit, read from its layout tables.
///
/// It speaks in characters, as texts do. A ligature that has no character of its own gets a private one, among the
/// surrogates U+D800 to U+DFFF: no text has those, so a letter that the font lacks never turns into a ligature.
///
/// Of the font's features only those count that every text wants (composition, standard and required ligatures):
/// the optional ones turn the capitals SM into a service mark.
class OpenType {
public:
    /// The characters after the first, and what all of them turn into. Longer ones come before their beginnings.
    using LigatureTable = std::map<std::vector<uint16_t>, uint16_t, std::greater<>>;

    struct Match {
        uint16_t ligature = 0;
        /// Accents after the first character, which follow the ligature instead.
        int marks = 0;
        int components = 0;
    };

    /// How far a base and its mark must be moved over one another, in 1/64 pixels, upwards.
    struct BaseToMark {
        int base_x, base_y;
        int mark_x, mark_y;
    };

    /// The face must outlive the object. Tables that are missing or damaged count as empty.
    explicit OpenType(FT_FaceRec_* face);
    ~OpenType();
    OpenType(const OpenType&) = delete;
    OpenType& operator=(const OpenType&) = delete;

    /// The glyph of a character, private ones included; 0 for none.
    unsigned int GetGlyph(uint16_t character) const;

    const std::unordered_map<uint16_t, LigatureTable>& GetLigatures() const { return ligatures; }
    /// The longest ligature at the beginning of a text, among those that `is_available` admits.
    Match FindLigature(const uint16_t* text, const uint16_t* end,
                       const std::function<bool(uint16_t)>& is_available) const;

    bool IsMark(uint16_t character) const;
    /// Nothing when the font doesn't place this mark on this base.
    std::optional<BaseToMark> LookupBaseMark(uint16_t base, uint16_t mark, const FT_Size_Metrics_& size) const;

private:
    using Table = const uint8_t*;

    void ReadMarks(Table definition);
    void ReadLigatures(Table gsub);
    void ReadLigatureSets(Table subtable, const std::vector<uint16_t>& characters);
    std::vector<uint16_t> MapGlyphsToCharacters() const;
    uint16_t GetPrivateCharacter(unsigned int glyph);

    FT_FaceRec_* face;
    Table gpos = nullptr;
    std::vector<Table> mark_placements;
    std::vector<bool> marks; // by glyph
    std::unordered_map<uint16_t, LigatureTable> ligatures;
    std::vector<unsigned int> private_glyphs; // by private character
};
