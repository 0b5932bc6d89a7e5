#pragma once

#include "document/elements/Element.h"

namespace Folio::Controls {

/// One cell of a grid's row, as wide as the header of its column.
class ElementDataGridCell : public Core::Element {
public:
    explicit ElementDataGridCell(const Core::String& tag) : Element(tag) {}

    /// The header may be null.
    void Initialise(int new_column, Core::Element* header);
    int GetColumn() const { return column; }
    /// Takes the header's outer width. The grid calls this when a header is resized: with a listener for each cell,
    /// removing the rows of a long table would take quadratic time.
    void FollowHeader(Core::Element& header);

private:
    int column = 0;
};

} // namespace Folio::Controls
