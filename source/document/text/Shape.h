#pragma once

#include "document/values/WString.h"

#include <vector>

namespace fribidixx {

enum class Brackets { MIRRORED, AS_WRITTEN };

/// A part of a line whose characters all run one way.
struct Run {
    bool IsRightToLeft() const { return level % 2 != 0; }

    int begin;
    int end;
    int level; // higher than that of the runs around it
};

/// Prepares a text for a renderer that draws one glyph a character: Arabic letters take the form that their
/// neighbours ask for, Lam and Alef join, and brackets between right-to-left letters are mirrored.
///
/// The characters stay in reading order. A line that runs from right to left is drawn that way.
Folio::Core::WString shape(const Folio::Core::WString& text, Brackets brackets = Brackets::MIRRORED);

/// What stands for the characters in a run from right to left whose brackets are as written.
Folio::Core::WString mirror(const Folio::Core::WString& text);

/// Whether the first letter with a direction runs from right to left. Digits have none.
bool startsRightToLeft(const Folio::Core::WString& text, bool otherwise);

/// Splits a line into its runs, in the order in which they stand on the page from left to right.
std::vector<Run> split(const Folio::Core::WString& line, bool right_to_left);

} // namespace fribidixx
