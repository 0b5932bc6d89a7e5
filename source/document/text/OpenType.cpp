/*
 * Reads a font's ligatures and the anchors of its marks, and answers questions in characters,
 * although the tables speak of glyphs. The constructor does all the reading: ligatures and mark
 * classes are copied out, while the mark placements remain pointers into a table that is kept
 * until destruction. A ligature glyph without a character gets one from the private range, which
 * GetGlyph turns back into the glyph. When validation fails or one of the two main tables is
 * absent, there are no marks and no ligatures.
 */
#include "document/text/OpenType.h"

#include <ft2build.h>
#include FT_FREETYPE_H
#include FT_OPENTYPE_VALIDATE_H

#include <algorithm>
#include <set>

// FreeType checks the tables before it hands them out, so no offset in them leads astray. It doesn't compare the
// indices of glyphs and classes with the arrays that they lead into. All numbers are big-endian.
namespace {

using Table = const uint8_t*;

constexpr int mark_class = 3;
constexpr int ligature_lookup = 4;
constexpr int mark_to_base_lookup = 4;
// These are the surrogates, 0xD800 to 0xDFFF. They stand for no character by themselves, so they
// can name glyphs without taking a character away from texts.
constexpr unsigned int first_private_character = 0xD800;
constexpr size_t private_character_count = 0x800;

unsigned int Number(Table table, int position)
{
    return table[position] << 8 | table[position + 1];
}

int Count(Table table, int position)
{
    return static_cast<int>(Number(table, position));
}

int SignedNumber(Table table, int position)
{
    // The cast brings back the sign: 0xFFF6 becomes -10.
    return static_cast<int16_t>(Number(table, position));
}

// Offsets count from the start of the table that holds them, so that table must be passed, not a
// record inside it.
Table Follow(Table table, int position)
{
    return table + Number(table, position);
}

/// The lookups that the features wanted by every text use.
std::set<unsigned int> DefaultLookups(Table table)
{
    static const std::set<FT_ULong> default_features{FT_MAKE_TAG('c', 'c', 'm', 'p'), FT_MAKE_TAG('l', 'i', 'g', 'a'),
                                                     FT_MAKE_TAG('r', 'l', 'i', 'g'), FT_MAKE_TAG('c', 'l', 'i', 'g')};

    std::set<unsigned int> lookups;
    const Table features = Follow(table, 6);
    for (unsigned int i = 0; i < Number(features, 0); ++i) {
        // A record is a tag of four bytes and an offset from the start of the feature list. The
        // list serves all scripts and languages, and none is singled out here.
        const Table record = features + 2 + 6 * i;
        if (!default_features.count(FT_MAKE_TAG(record[0], record[1], record[2], record[3])))
            continue;
        const Table feature = features + Number(record, 4);
        for (unsigned int j = 0; j < Number(feature, 2); ++j)
            lookups.insert(Number(feature, 4 + 2 * j));
    }
    return lookups;
}

/// Visits the subtables of one type whose number of lookup is wanted, in the font's order.
template <typename Predicate, typename Visitor>
void ForEachSubtable(Table table, unsigned int type, Predicate is_wanted, Visitor visit)
{
    const Table lookups = Follow(table, 8);
    for (unsigned int i = 0; i < Number(lookups, 0); ++i) {
        const Table lookup = Follow(lookups, 2 + 2 * i);
        if (Number(lookup, 0) != type || !is_wanted(i))
            continue;
        for (unsigned int j = 0; j < Number(lookup, 4); ++j) {
            const Table subtable = Follow(lookup, 6 + 2 * j);
            if (Number(subtable, 0) == 1)
                visit(subtable);
        }
    }
}

// The order matters: the position of a glyph is its coverage index, by which ReadLigatureSets
// finds its set. The table lists either single glyphs or ranges, where 40 to 42 gives three
// glyphs.
std::vector<unsigned int> CoveredGlyphs(Table coverage)
{
    std::vector<unsigned int> glyphs;
    for (unsigned int i = 0; i < Number(coverage, 2); ++i) {
        if (Number(coverage, 0) == 1) {
            glyphs.push_back(Number(coverage, 4 + 2 * i));
        } else {
            const Table range = coverage + 4 + 6 * i;
            // The counter is wider than 16 bits, so a range up to 0xFFFF comes to an end.
            for (unsigned int glyph = Number(range, 0); glyph <= Number(range, 2); ++glyph)
                glyphs.push_back(glyph);
        }
    }
    return glyphs;
}

/// -1 for a glyph that isn't covered. The list is sorted.
int CoverageIndex(Table coverage, unsigned int glyph)
{
    const bool is_range_list = Number(coverage, 0) == 2;
    const int record_size = is_range_list ? 6 : 2;
    int low = 0, high = static_cast<int>(Number(coverage, 2)) - 1;
    while (low <= high) {
        const int middle = (low + high) / 2;
        // Both kinds of record begin with a glyph. In a range 40 to 45 whose first index is 12,
        // glyph 43 has index 12 + 3 = 15.
        const Table record = coverage + 4 + record_size * middle;
        const unsigned int first = Number(record, 0);
        const unsigned int last = is_range_list ? Number(record, 2) : first;
        if (glyph < first)
            high = middle - 1;
        else if (glyph > last)
            low = middle + 1;
        else
            return is_range_list ? static_cast<int>(Number(record, 4) + glyph - first) : middle;
    }
    return -1;
}

} // namespace

OpenType::OpenType(FT_FaceRec_* face) : face(face)
{
    FT_Bytes base = nullptr, gdef = nullptr, gsub = nullptr, jstf = nullptr;
    if (FT_OpenType_Validate(face, FT_VALIDATE_OT, &base, &gdef, &gpos, &gsub, &jstf) == 0 && gpos && gsub) {
        if (gdef && Number(gdef, 4))
            ReadMarks(Follow(gdef, 4));
        ReadLigatures(gsub);
        ForEachSubtable(
            gpos, mark_to_base_lookup, [](unsigned int) { return true; },
            [this](Table subtable) { mark_placements.push_back(subtable); });
    }
    // The table of positions isn't among them, because mark_placements point into it.
    for (FT_Bytes table : {base, gdef, gsub, jstf})
        FT_OpenType_Free(face, table);
}

OpenType::~OpenType()
{
    // Needs the face, which therefore has to outlive this object.
    FT_OpenType_Free(face, gpos);
}

unsigned int OpenType::GetGlyph(uint16_t character) const
{
    // Characters below the range wrap around to huge numbers and fail the comparison; 0xD802 gives
    // 2, the third private glyph.
    const unsigned int private_number = character - first_private_character;
    return private_number < private_glyphs.size() ? private_glyphs[private_number] : FT_Get_Char_Index(face, character);
}

// Marks

void OpenType::ReadMarks(Table definition)
{
    marks.resize(face->num_glyphs);
    const auto classify = [this](unsigned int glyph, unsigned int glyph_class) {
        if (glyph < marks.size() && glyph_class == mark_class)
            marks[glyph] = true;
    };

    if (Number(definition, 0) == 1) {
        for (unsigned int i = 0; i < Number(definition, 4); ++i)
            classify(Number(definition, 2) + i, Number(definition, 6 + 2 * i));
    } else {
        for (unsigned int i = 0; i < Number(definition, 2); ++i) {
            const Table range = definition + 4 + 6 * i;
            for (unsigned int glyph = Number(range, 0); glyph <= Number(range, 2); ++glyph)
                classify(glyph, Number(range, 4));
        }
    }
}

bool OpenType::IsMark(uint16_t character) const
{
    // Glyph 0 stands for a missing character and is no mark.
    const unsigned int glyph = marks.empty() ? 0 : GetGlyph(character);
    return glyph && glyph < marks.size() && marks[glyph];
}

std::optional<OpenType::BaseToMark> OpenType::LookupBaseMark(uint16_t base, uint16_t mark,
                                                             const FT_Size_Metrics_& size) const
{
    const unsigned int base_glyph = GetGlyph(base), mark_glyph = GetGlyph(mark);
    // The first placement that covers both glyphs and has both anchors wins; incomplete ones are
    // passed over.
    for (const Table placement : mark_placements) {
        const int mark_index = CoverageIndex(Follow(placement, 2), mark_glyph);
        const int base_index = mark_index < 0 ? -1 : CoverageIndex(Follow(placement, 4), base_glyph);
        if (base_index < 0)
            continue;

        const Table mark_array = Follow(placement, 8), base_array = Follow(placement, 10);
        if (mark_index >= Count(mark_array, 0) || base_index >= Count(base_array, 0))
            continue;
        const int mark_record = 2 + 4 * mark_index;
        const int anchor = Count(mark_array, mark_record), anchor_count = Count(placement, 6);
        if (anchor >= anchor_count)
            continue;
        // Each base has a row with one offset for each class of marks: base 3 and class 1 of 2
        // lead to 2 + 2 * (3 * 2 + 1) = 16.
        const int base_record = 2 + 2 * (base_index * anchor_count + anchor);
        // A base may have no place for a class of marks.
        if (!Number(mark_array, mark_record + 2) || !Number(base_array, base_record))
            continue;

        const Table mark_anchor = Follow(mark_array, mark_record + 2), base_anchor = Follow(base_array, base_record);
        // Font units become 64ths of a pixel. With a scale of 0x8000, a half in 16.16, 500 units
        // give 250, almost 4 pixels.
        const auto x = [&](Table anchor) { return int(FT_MulFix(SignedNumber(anchor, 2), size.x_scale)); };
        const auto y = [&](Table anchor) { return int(FT_MulFix(SignedNumber(anchor, 4), size.y_scale)); };
        return BaseToMark{x(base_anchor), y(base_anchor), x(mark_anchor), y(mark_anchor)};
    }
    return std::nullopt;
}

// Ligatures

void OpenType::ReadLigatures(Table gsub)
{
    const std::vector<uint16_t> characters = MapGlyphsToCharacters();
    const std::set<unsigned int> lookups = DefaultLookups(gsub);
    ForEachSubtable(
        gsub, ligature_lookup, [&](unsigned int lookup) { return lookups.count(lookup) > 0; },
        [&](Table subtable) { ReadLigatureSets(subtable, characters); });
}

void OpenType::ReadLigatureSets(Table subtable, const std::vector<uint16_t>& characters)
{
    const auto character_of = [&](unsigned int glyph) { return glyph < characters.size() ? characters[glyph] : 0; };

    const std::vector<unsigned int> first_glyphs = CoveredGlyphs(Follow(subtable, 2));
    const auto set_count = std::min<size_t>(first_glyphs.size(), Number(subtable, 4));
    for (size_t number = 0; number < set_count; ++number) {
        const Table set = Follow(subtable, static_cast<int>(6 + 2 * number));
        const uint16_t first = character_of(first_glyphs[number]);
        // Without a character for the first glyph, no text can begin the ligature.
        for (unsigned int i = 0; first && i < Number(set, 0); ++i) {
            const Table ligature = Follow(set, 2 + 2 * i);
            std::vector<uint16_t> components;
            // The count includes the first glyph, so 3 means two entries here. Adding to j, rather
            // than subtracting from the count, keeps a count of 0 from wrapping around.
            for (unsigned int j = 0; j + 1 < Number(ligature, 2); ++j)
                components.push_back(character_of(Number(ligature, 4 + 2 * j)));
            if (std::count(components.begin(), components.end(), 0))
                continue;

            // The glyph's own character is preferred, such as U+FB01 for fi, so that only the
            // others use up private ones.
            const uint16_t own_character = character_of(Number(ligature, 0));
            const uint16_t character = own_character ? own_character : GetPrivateCharacter(Number(ligature, 0));
            if (character)
                ligatures[first][components] = character;
        }
    }
}

/// The lowest character of each glyph, 0 for none.
std::vector<uint16_t> OpenType::MapGlyphsToCharacters() const
{
    std::vector<uint16_t> characters(face->num_glyphs);
    FT_UInt glyph = 0;
    // Characters come in ascending order, so the first one for a glyph is the lowest, and the loop
    // can stop at those beyond 16 bits.
    for (FT_ULong character = FT_Get_First_Char(face, &glyph); glyph && character <= 0xFFFF;
         character = FT_Get_Next_Char(face, character, &glyph)) {
        if (glyph < characters.size() && !characters[glyph])
            characters[glyph] = static_cast<uint16_t>(character);
    }
    return characters;
}

/// 0 for a glyph that the font doesn't have, and when all private characters are taken.
uint16_t OpenType::GetPrivateCharacter(unsigned int glyph)
{
    if (glyph >= static_cast<unsigned int>(face->num_glyphs))
        return 0;
    const auto known = std::find(private_glyphs.begin(), private_glyphs.end(), glyph);
    const auto number = static_cast<size_t>(known - private_glyphs.begin());
    if (number == private_character_count)
        return 0;
    // The position becomes the character, the third being 0xD802, so entries must keep their
    // places once a ligature uses them.
    if (known == private_glyphs.end())
        private_glyphs.push_back(glyph);
    return static_cast<uint16_t>(first_private_character + number);
}

OpenType::Match OpenType::FindLigature(const uint16_t* text, const uint16_t* end,
                                       const std::function<bool(uint16_t)>& is_available) const
{
    // Reads the first character, so the text must not be empty.
    const auto table = ligatures.find(*text);
    if (table == ligatures.end())
        return {};

    const uint16_t* rest = text + 1;
    // The components must follow each other directly, but marks may stand between them and the
    // first character. For letter, mark, letter the first round fails, the mark is passed over,
    // and the answer holds 1 mark and 1 component.
    do {
        for (const auto& [components, ligature] : table->second) {
            const auto length = static_cast<ptrdiff_t>(components.size());
            // The length is compared first, so nothing beyond the end is read. When a ligature
            // isn't available, the search goes on.
            if (length <= end - rest && std::equal(components.begin(), components.end(), rest) &&
                is_available(ligature))
                return {ligature, static_cast<int>(rest - text - 1), static_cast<int>(length)};
        }
    } while (rest != end && IsMark(*rest++));
    return {};
}
