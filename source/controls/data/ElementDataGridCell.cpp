/*
 * Fixes the cell's width in pixels to the header's margin box, so later header changes need
 * another FollowHeader call.
 */
#include "controls/data/ElementDataGridCell.h"

namespace Folio::Controls {

using namespace Core;

void ElementDataGridCell::Initialise(int new_column, Element* header)
{
    column = new_column;
    if (header)
        FollowHeader(*header);
}

void ElementDataGridCell::FollowHeader(Element& header)
{
    SetProperty("width", Property(header.GetBox().GetSize(Box::MARGIN).x, Property::PX));
}

} // namespace Folio::Controls
