/*
 * Shows the rows of a data source under a header of columns. The root row holds the tree of rows
 * and is not appended to the grid, while the body holds the rows of all depths as one flat list.
 * Row changes go through ChangeRows, which runs them at once or queues them for OnUpdate. OnUpdate
 * then applies a new source, lets the root load rows and shows the body when enough are there.
 * While loading lasts, layout requests are remembered and answered later.
 */
#include "controls/data/ElementDataGrid.h"

#include "controls/ElementHelpers.h"
#include "controls/data/DataFormatter.h"
#include "controls/data/DataSource.h"
#include "controls/data/ElementDataGridCell.h"
#include "controls/data/ElementDataGridRow.h"
#include "document/elements/LayoutLock.h"
#include "document/values/Math.h"
#include "document/values/ScopedFlag.h"
#include "document/values/StringUtilities.h"

#include <algorithm>
#include <cmath>

namespace Folio::Controls {

using namespace Core;

namespace {

/// From so many rows on, those out of view are passed over.
constexpr int LONG_TABLE = 200;

SharedReference<ElementDataGridRow> CreateRow(Element* grid, const char* tag)
{
    return CreateElement<ElementDataGridRow>(grid, "#folioctl_datagridrow", tag);
}

} // namespace

ElementDataGrid::ElementDataGrid(const String& tag)
    : Element(tag), header(CreateRow(this, "datagridheader")), body(CreateElement(this, "*", "datagridbody")),
      root(CreateRow(this, "datagridroot"))
{
    SetProperty("overflow", "auto");
    // Any of the three parts may have failed to be created, and the code below uses them
    // unchecked.
    if (!HasParts())
        return;
    header->SetProperty("display", "block");
    header->Initialise(this);
    AppendChild(header);

    // Hidden until ShowBodyIfReady finds enough rows loaded.
    body->SetProperty("display", "none");
    body->SetProperty("width", "auto");
    // So that the rows to draw can change while the page around them is being drawn.
    body->ForceLocalStackingContext();
    AppendChild(body);

    root->SetProperty("display", "none");
    root->Initialise(this);
}

ElementDataGrid::~ElementDataGrid() noexcept
{
    if (!HasParts())
        return;
    // The rows are reference-counted and may outlive the grid, so they have to be told that it is
    // going.
    header->LeaveGrid();
    root->LeaveGrid();
}

void ElementDataGrid::VisitParts(const PartVisitor& visit) const
{
    Element::VisitParts(visit);
    for (const Element* part : {static_cast<Element*>(header), body.Get(), static_cast<Element*>(root)}) {
        if (part)
            visit(*part);
    }
}

// Columns

bool ElementDataGrid::AddColumn(const String& fields, const String& formatter, float initial_width,
                                const String& header_rml)
{
    const auto header_element = CreateElement(this, "datagridcolumn", "datagridcolumn");
    // A header whose markup fails is dropped before any column is added, so a false result leaves
    // the grid unchanged.
    if (!header_element || !Factory::InstanceElementText(header_element, header_rml))
        return false;
    AddColumn(fields, formatter, initial_width, header_element.Get());
    return true;
}

void ElementDataGrid::AddColumn(const String& fields, const String& formatter, float initial_width,
                                Element* header_element)
{
    Column column{{}, DataFormatter::Watch(formatter), header, initial_width};
    StringUtilities::ExpandString(column.fields, fields);
    if (header_element) {
        header_element->SetProperty("display", "inline-block");
        header_element->SetProperty("width", header_element->GetAttribute<String>("width", "100%"));
        (header ? static_cast<Element*>(header) : this)->AppendChild(header_element);
    }

    // Gathers what the source is asked for, across the columns. Fields "name,#depth" in one column
    // and "size" in the next give "name,size"; the depth and the child count are answered by the
    // grid.
    for (const String& field : column.fields) {
        if (field == DataSource::NUM_CHILDREN)
            column.refresh_on_child_change = true;
        else if (field != DataSource::DEPTH)
            column_fields += column_fields.Empty() ? field : "," + field;
    }
    // Stored before the announcement, because handlers of "columnadd" receive its index and the
    // grid refreshes its rows in response.
    columns.push_back(std::move(column));
    Announce(*this, "columnadd", "index", GetNumColumns() - 1);
}

const ElementDataGrid::Column* ElementDataGrid::GetColumn(int index) const
{
    if (index >= 0 && index < GetNumColumns())
        return &columns[index];
    FOLIO_ERROR;
    return nullptr;
}

// Writes the columns back as "col" tags, not the rows, which come from the data source. Header
// child i is taken to belong to column i.
void ElementDataGrid::GetInnerRML(String& content) const
{
    for (int i = 0; i < GetNumColumns(); ++i) {
        content += "<col fields=\"";
        StringUtilities::JoinString(content, columns[i].fields);
        content += "\"";

        const Element* header_element = header ? header->GetChild(i) : nullptr;
        const String width = header_element ? header_element->GetAttribute<String>("width", "") : "";
        if (!width.Empty())
            content += " width=\"" + width + "\"";
        content += ">";
        if (header_element)
            header_element->GetInnerRML(content);
        content += "</col>";
    }
}

// Rows

int ElementDataGrid::GetNumRows() const
{
    return body ? body->GetNumChildren() : 0;
}

ElementDataGridRow* ElementDataGrid::GetRow(int index) const
{
    return index < GetNumRows() && body ? dynamic_cast<ElementDataGridRow*>(body->GetChild(index)) : nullptr;
}

// A row has two positions: child_index counts among the children of its parent row, body_index
// among all rows in the body. The parent row must not be null, as the new depth is one more than
// its own.
ElementDataGridRow* ElementDataGrid::AddRow(ElementDataGridRow* parent_row, int child_index, int body_index)
{
    const auto row = CreateRow(this, "datagridrow");
    if (!row)
        return nullptr;
    row->Initialise(this, parent_row, child_index, header, parent_row->GetDepth() + 1);
    if (body_index < GetNumRows())
        body->InsertBefore(row, body->GetChild(body_index));
    else
        body->AppendChild(row);
    DirtyLayout();
    return row.Get();
}

void ElementDataGrid::RemoveRow(ElementDataGridRow* row)
{
    body->RemoveChild(row);
    DirtyLayout();
}

void ElementDataGrid::ChangeRows(std::function<void()> change)
{
    // A change runs at once only when none is running and none waits. Otherwise it would interrupt
    // the running one or overtake those queued earlier.
    if (changing_rows || HasWaitingChanges())
        return waiting_changes.push_back(std::move(change));
    // The change may drop the last outside reference to the grid. Declared before the guard, this
    // one is released after it, so the flag is reset while the grid still exists.
    const ElementReference keep_alive(this);
    const ScopedFlag guard(changing_rows);
    change();
}

void ElementDataGrid::RunWaitingChanges()
{
    // What these cause in turn waits for the next update, so a handler that always answers with a change can't hang.
    for (size_t count = waiting_changes.size(); count > 0; --count) {
        // Taken off the queue before it runs, so a change that throws is not run again at the next
        // update.
        const auto change = std::move(waiting_changes.front());
        waiting_changes.pop_front();
        change();
    }
}

void ElementDataGrid::OnUpdate()
{
    // An update that arrives in the middle of a change must not start another one.
    if (!HasParts() || changing_rows)
        return;
    const LayoutLock lock(*this);
    {
        // The flag covers only this block. A handler of the "rowupdate" event below can therefore
        // change rows at once, provided no change is waiting.
        const ScopedFlag guard(changing_rows);
        RunWaitingChanges();
        // The name is cleared as it is handed over, so the source is set once. Changes queued
        // earlier have already run by then.
        if (!pending_source.Empty())
            root->SetDataSource(std::exchange(pending_source, String()));
        // While changes still wait, the root loads nothing in this update and the grid counts as
        // loading.
        is_loading = HasWaitingChanges() || root->UpdateChildren();
    }
    if (is_loading)
        DispatchEvent("rowupdate", Dictionary());
    else
        RequestPostponedLayout();
    ShowBodyIfReady();
}

bool ElementDataGrid::PostponeLayout()
{
    // An earlier request stays remembered even when nothing is loading now; only
    // RequestPostponedLayout clears it.
    layout_postponed = layout_postponed || is_loading;
    return is_loading;
}

void ElementDataGrid::RequestPostponedLayout()
{
    if (std::exchange(layout_postponed, false))
        DirtyLayout();
}

void ElementDataGrid::ShowBodyIfReady()
{
    // With "min-rows" at 20 and 15 rows loaded the body stays hidden, unless loading has finished.
    // At the default of 0 it appears with the first update. Nothing here hides it again.
    if (body_visible ||
        (is_loading && root->GetNumLoadedChildren() < Math::RealToInteger(ResolveProperty("min-rows", 0))))
        return;
    body->SetProperty("display", "block");
    body_visible = true;
}

// Sizes

void ElementDataGrid::ProcessEvent(Event& event)
{
    Element::ProcessEvent(event);
    if (!HasParts())
        return;
    Element* target = event.GetTargetElement();
    // Events also arrive from elements inside the grid, such as another grid in a cell, so the
    // target is compared too.
    if (event == "columnadd" && target == this) {
        // The event may come while rows are being changed, so the refresh has to be able to wait
        // its turn.
        ChangeRows([this] { root->RefreshRows(); });
        DirtyLayout();
    } else if (event == "resize" && target == this) {
        OnResize();
    } else if (event == "resize" && target->GetParentNode() == header) {
        OnHeaderResize(*target);
    } else if (event == "scroll" && target == this && !IsLayoutDirty()) {
        // A touch may come before the next frame is drawn.
        MarkRowsOutOfView();
        // Only vertical movement counts. It brings on a postponed layout even while rows are still
        // loading.
        if (std::exchange(last_scroll_top, GetScrollTop()) != GetScrollTop())
            RequestPostponedLayout();
    }
}

void ElementDataGrid::OnResize()
{
    SetScrollTop(GetScrollHeight() - GetClientHeight());
    // The shorter count is used because a column can be added without a header element.
    for (int i = 0; i < std::min(GetNumColumns(), header->GetNumChildren()); ++i)
        columns[i].current_width = header->GetChild(i)->GetBox().GetSize(Box::MARGIN).x;
}

void ElementDataGrid::OnHeaderResize(Element& header_element)
{
    int column = 0;
    // The position in the header is also the position of the matching cell in each row.
    while (column < header->GetNumChildren() && header->GetChild(column) != &header_element)
        ++column;
    for (int i = 0; i < GetNumRows(); ++i) {
        if (auto* cell = dynamic_cast<ElementDataGridCell*>(body->GetChild(i)->GetChild(column)))
            cell->FollowHeader(header_element);
    }
}

void ElementDataGrid::MarkRowsOutOfView()
{
    // Rows within one height of the view count as in it, so the marks hold for a stretch of scrolling.
    const float height = GetClientHeight(), scroll_top = GetScrollTop();
    // With a height of 400 the marks are redone after more than 200 of scrolling. Rows up to 400
    // outside the view are kept, so at least 200 remain in reserve until then.
    if (!HasParts() || (!view_dirty && std::abs(scroll_top - marked_scroll_top) <= height / 2))
        return;
    view_dirty = false;
    marked_scroll_top = scroll_top;

    // Relative offsets only: a row's absolute offset would have to be worked out anew after each scroll step.
    const float view_top = GetAbsoluteOffset(Box::PADDING).y - body->GetAbsoluteOffset(Box::BORDER).y;
    const float body_top = body->GetRelativeOffset(Box::BORDER).y;
    // In a shorter table the loop still runs and clears the marks left from when it was longer.
    const bool is_long = GetNumRows() >= LONG_TABLE;
    for (int i = 0; i < GetNumRows(); ++i) {
        ElementDataGridRow* const found = GetRow(i);
        if (!found)
            continue;
        ElementDataGridRow& row = *found;
        // Measures from the upper edge of the view. The body's own offset is taken off when the
        // row's offset is not relative to the body. A row at 1500 in a body scrolled by 1000 gives
        // 500.
        const float top =
            row.GetRelativeOffset(Box::BORDER).y - (row.GetOffsetParent() == body ? 0 : body_top) - view_top;
        // With a height of 400 a row is out of view when it starts below 800 or ends above -400.
        row.MarkOutOfView(is_long && (top > 2 * height || top + row.GetOffsetHeight() < -height));
    }
}

} // namespace Folio::Controls
