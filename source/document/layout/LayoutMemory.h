#pragma once

#include "document/values/Vector2.h"

#include <cstdint>

namespace Folio::Core {

class Element;

/// What an element remembers of its last layout, so that a block in which nothing changed is taken
/// over as it stands, without a call of OnLayout, and a small change on a long page costs little.
///
/// A change is noted at the element where it happened and at everything around it. That is
/// independent of asking for a new layout: a change that asks for none (a script may have switched
/// that off) still has to show when the next layout comes for another reason.
///
/// Notes and layouts are ordered by a clock that ticks when a formatting run begins and when it
/// ends. A change during the run counts as later than the run.
class LayoutMemory {
public:
    /// Something changed that the boxes of the element may depend on: its style, its text, the size
    /// of its picture, or the list of its children.
    static void NoteChange(Element* element);

    /// Whether the next layout will look at the element anyway.
    bool IsChangeNoted() const { return last_change == clock; }

    /// Whether the element would come out the same in this containing block, with so much text
    /// hanging on to its last word.
    bool IsCurrent(const Vector2f& containing_block, float following_text) const;
    /// The element is about to be formatted anew.
    void Forget() { last_format = 0; }
    void Remember(const Vector2f& containing_block, float following_text);

private:
    friend class LayoutRun;

    static std::uint32_t clock;
    static std::uint32_t current_run;

    std::uint32_t last_change = 0;
    std::uint32_t last_format = 0;
    Vector2f containing_block{0, 0};
    float following_text = 0;
};

} // namespace Folio::Core
