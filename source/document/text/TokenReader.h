#pragma once

#include "document/values/Types.h"

#include <boost/container/small_vector.hpp>

namespace Folio::Core {

/// Cuts a text into the pieces between which a line may break, and turns it into what is shown on the way: entities
/// decoded, white space collapsed, letters in the right case.
///
/// A piece is a word with the space before it; where white space is kept, words and spaces are pieces of their own.
class TokenReader {
public:
    /// Long enough for most lines, which then need no memory.
    using Buffer = boost::container::small_vector<word, 256>;

    /// What ended a piece.
    enum End { OPPORTUNITY, NEWLINE, TEXT };

    /// `white_space` and `text_transform` are keywords of those properties.
    TokenReader(const word* text_end, int white_space, int text_transform);

    bool Wraps() const { return wraps; }

    /// Appends a piece and moves the position behind it. White space at the start of a line vanishes. A text of nothing
    /// but white space gives one space.
    End Read(const word*& position, Buffer& token, bool at_line_start) const;

    /// Whether nothing follows that could be seen.
    bool IsRestBlank(const word* position) const;

private:
    struct Character {
        word unit;
        bool is_blank;
        const word* next;
    };

    Character Decode(const word* position) const;
    Character DecodeEntity(const word* position) const;
    word Transform(word character) const;

    const word* text_end;
    int text_transform;
    bool collapses;
    bool wraps;
    bool breaks_at_newline;
};

} // namespace Folio::Core
