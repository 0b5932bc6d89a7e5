/*
 * Keeps a tree of rows in step with a data source while the same rows lie flat in the grid's body.
 * Notifications go through the grid's ChangeRows, which may delay them, and end in adding,
 * removing or marking children. These changes set dirty flags up to the root; UpdateChildren
 * follows the flags down and fills cells by queries until its time is up or a change waits.
 * Filling a row may give it a child source and so more dirty rows. A row has a source only while
 * it has a grid.
 */
#include "controls/data/ElementDataGridRow.h"

#include "controls/ElementHelpers.h"
#include "controls/data/DataFormatter.h"
#include "controls/data/DataQuery.h"
#include "controls/data/DataSource.h"
#include "controls/data/ElementDataGrid.h"
#include "controls/data/ElementDataGridCell.h"
#include "document/elements/DirtyGuard.h"
#include "document/elements/LayoutLock.h"
#include "document/style/Keywords.h"
#include "document/values/Log.h"
#include "document/values/StringUtilities.h"

#include <algorithm>
#include <queue>

namespace Folio::Controls {

using namespace Core;

namespace {

/// Seconds a frame.
constexpr float LOAD_BUDGET = 0.01f;

} // namespace

ElementDataGridRow::ElementDataGridRow(const String& tag) : Element(tag)
{
    SetProperty("white-space", Property(int(WHITE_SPACE_NOWRAP), Property::KEYWORD));
    SetProperty("display", Property(int(DISPLAY_INLINE_BLOCK), Property::KEYWORD));
}

ElementDataGridRow::~ElementDataGridRow() noexcept
{
    LeaveGrid();
}

void ElementDataGridRow::Initialise(ElementDataGrid* grid, ElementDataGridRow* parent, int index,
                                    ElementDataGridRow* header_row, int row_depth)
{
    parent_grid = grid;
    parent_row = parent;
    child_index = index;
    depth = row_depth;
    expanded = index == -1;
    if (parent && !(parent->expanded && parent->is_shown))
        SetShown(false);

    for (int column = 0; column < grid->GetNumColumns(); ++column) {
        const auto cell = CreateElement<ElementDataGridCell>(this, "#folioctl_datagridcell", "datagridcell");
        if (!cell)
            return;
        cell->Initialise(column, header_row ? header_row->GetChild(column) : nullptr);
        cell->SetProperty("display", "inline-block");
        AppendChild(cell);
    }
}

// Detaches from the source before clearing parent_grid, because the notification handlers use that
// pointer unchecked once the source matches. Afterwards a row that a script still holds has null
// pointers and no children.
void ElementDataGridRow::LeaveGrid()
{
    DetachFromSource();
    for (const auto& child : std::exchange(child_rows, {}))
        child->LeaveGrid();
    parent_grid = nullptr;
    parent_row = nullptr;
    descendant_count = children_with_known_place = 0;
}

void ElementDataGridRow::VisitParts(const PartVisitor& visit) const
{
    Element::VisitParts(visit);
    for (const auto& row : child_rows)
        visit(*row);
}

// Places in the body

int ElementDataGridRow::GetTableRelativeIndex()
{
    return parent_row ? parent_row->GetChildTableRelativeIndex(child_index) : -1;
}

// Fills in rows_before for the children ahead of the index that lack it, then derives the place
// from the sibling just before. Example: the root's first two children have 2 and 0 descendants.
// For index 2, child 1 gets 0 + 2 + 1 = 3, and the result is -1 + 1 + (3 + 0 + 1) = 4.
int ElementDataGridRow::GetChildTableRelativeIndex(int index)
{
    const auto rows_before_child = [this](int child) {
        return child == 0 ? 0 : child_rows[child - 1]->rows_before + child_rows[child - 1]->descendant_count + 1;
    };
    index = std::clamp(index, 0, GetNumChildRows());
    for (int& known = children_with_known_place; known < index; ++known)
        child_rows[known]->rows_before = rows_before_child(known);
    return GetTableRelativeIndex() + 1 + rows_before_child(index);
}

void ElementDataGridRow::OnChildrenMoved(int first, int added_descendants)
{
    for (int i = first; i < GetNumChildRows(); ++i)
        child_rows[i]->child_index = i;
    // In each ancestor the row on the path keeps its own place and only the siblings behind it
    // move, hence child_index + 1. After a change below child 2, the places of children 0, 1 and 2
    // stay known.
    for (ElementDataGridRow* row = this; row; first = row->child_index + 1, row = row->parent_row) {
        row->descendant_count += added_descendants;
        row->children_with_known_place = std::min(row->children_with_known_place, first);
    }
}

// The source

void ElementDataGridRow::SetDataSource(const String& name)
{
    DetachFromSource();
    DataSource* source;
    if (!parent_grid || !ParseDataSource(source, data_table, name))
        return;
    // Without this, a row of table "s.a" that names "s.a" as its child source would create the
    // same rows below itself without end. It stays detached instead.
    if (IsShownAbove(source, data_table))
        return Log::Message(Log::Error, "Data source %s contains itself.", name.CString());
    data_source = source;
    data_source->AttachListener(this);
    RefreshRows();
}

void ElementDataGridRow::DetachFromSource()
{
    if (data_source)
        std::exchange(data_source, nullptr)->DetachListener(this);
}

bool ElementDataGridRow::IsShownAbove(const DataSource* source, const String& table) const
{
    return parent_row && ((parent_row->data_source == source && parent_row->data_table == table) ||
                          parent_row->IsShownAbove(source, table));
}

void ElementDataGridRow::OnDataSourceDestroy(DataSource* source)
{
    if (source != data_source)
        return;
    // The pointer goes at once, as the source is being destroyed, but removing the rows may have
    // to wait. By then the row may have left the grid or got a new source, whose children must
    // stay.
    DetachFromSource();
    parent_grid->ChangeRows([row = Share(this)] {
        if (row->parent_grid && !row->data_source)
            row->RemoveChildren(0, -1);
    });
}

void ElementDataGridRow::OnRowAdd(DataSource* source, const String& table, int first_row, int row_count)
{
    OnNotification(source, table, [=] { AddChildren(first_row, row_count); });
}

void ElementDataGridRow::OnRowRemove(DataSource* source, const String& table, int first_row, int row_count)
{
    OnNotification(source, table, [=] { RemoveChildren(first_row, row_count); });
}

void ElementDataGridRow::OnRowChange(DataSource* source, const String& table, int first_row, int row_count)
{
    OnNotification(source, table, [=] { ChangeChildren(first_row, row_count); });
}

void ElementDataGridRow::OnRowChange(DataSource* source, const String& table)
{
    OnNotification(source, table, [this] { RefreshRows(); });
}

void ElementDataGridRow::OnNotification(const DataSource* source, const String& table, std::function<void()> change)
{
    if (source != data_source || table != data_table)
        return;
    // Example: a change waits with refresh_count 3 and a rebuild raises the row's to 4. The
    // rebuild has read the new row count already, so the change is dropped. Sharing the row keeps
    // alive the bare this that the change captured.
    parent_grid->ChangeRows([row = Share(this), refresh_count = refresh_count, change = std::move(change)] {
        if (row->parent_grid && row->refresh_count == refresh_count)
            change();
    });
}

// Children

void ElementDataGridRow::RefreshRows()
{
    if (!parent_grid)
        return;
    RemoveChildren(0, -1);
    const int count = data_source ? data_source->GetNumRows(String(data_table)) : 0;
    // Raised after the count is read: notifications sent up to then are part of that count and
    // drop out, while those sent during AddChildren still apply.
    ++refresh_count;
    if (count > 0)
        AddChildren(0, count);
}

void ElementDataGridRow::AddChildren(int first, int count)
{
    first = first == -1 ? GetNumChildRows() : std::clamp(first, 0, GetNumChildRows());
    RowList added;
    {
        const LayoutLock lock(*parent_grid);
        const DirtyGuard guard(parent_grid->GetOwnerDocument());
        // New rows have no descendants, so one place serves the whole run. With five childless
        // rows in the root, first -1 and count 3, both first and place become 5, and the rows go
        // to 5, 6 and 7.
        const int place = GetChildTableRelativeIndex(first);
        for (int i = 0; i < count && data_source; ++i) {
            ElementDataGridRow* row = parent_grid->AddRow(this, first + i, place + i);
            if (!row)
                break;
            added.push_back(Share(row));
        }
        // Listed only after the loop, so code that runs inside AddRow sees consistent indices.
        // Fewer rows than asked for may have been created, so the counts use the size of the list.
        child_rows.insert(child_rows.begin() + first, added.begin(), added.end());
        OnChildrenMoved(first, int(added.size()));
    }
    RefreshChildDependentCells();
    DirtyRow();
    AnnounceRows("rowadd", "first_row_added", "num_rows_added", first, int(added.size()));
}

void ElementDataGridRow::RemoveChildren(int first, int count)
{
    ClampRange(first, count);
    {
        const LayoutLock lock(*parent_grid);
        const DirtyGuard guard(parent_grid->GetOwnerDocument());
        // Descendants go first, each level through its own call and event, so only direct children
        // are left to subtract below. A row with 2 children, one of which has 3, counts 5; the
        // nested call takes 3 and this one 2.
        for (int i = first + count - 1; i >= first; --i) {
            if (child_rows[i]->GetNumChildRows() > 0)
                child_rows[i]->RemoveChildren(0, -1);
        }
        const auto begin = child_rows.begin() + first;
        const RowList removed(begin, begin + count);
        child_rows.erase(begin, begin + count);
        OnChildrenMoved(first, -count);
        for (const auto& row : removed)
            row->LeaveGrid();
        for (const auto& row : removed)
            parent_grid->RemoveRow(row);
    }
    RefreshChildDependentCells();
    DirtyRow();
    AnnounceRows("rowremove", "first_row_removed", "num_rows_removed", first, count);
}

void ElementDataGridRow::ChangeChildren(int first, int count)
{
    ClampRange(first, count);
    for (int i = first; i < first + count; ++i)
        child_rows[i]->DirtyCells();
    AnnounceRows("rowchange", "first_row_changed", "num_rows_changed", first, count);
}

// With 10 children, first 8 and count 5 become 8 and 2, and first 12 becomes 10 with count 0.
// Callers can then index child_rows without further checks.
void ElementDataGridRow::ClampRange(int& first, int& count) const
{
    first = std::clamp(first, 0, GetNumChildRows());
    const int rest = GetNumChildRows() - first;
    count = count == -1 ? rest : std::clamp(count, 0, rest);
}

void ElementDataGridRow::AnnounceRows(const char* event, const char* first_name, const char* count_name, int first,
                                      int count)
{
    Dictionary parameters;
    // The place counts body rows of all levels, the number only direct children. An empty range is
    // announced too, with 0.
    parameters.Set(first_name, GetChildTableRelativeIndex(first));
    parameters.Set(count_name, count);
    parent_grid->DispatchEvent(event, parameters);
}

void ElementDataGridRow::DirtyCells()
{
    dirty_cells = true;
    if (parent_row)
        parent_row->DirtyRow();
}

// UpdateChildren descends only into flagged rows, so a dirty row is reached only if all its
// ancestors carry the flag.
void ElementDataGridRow::DirtyRow()
{
    for (ElementDataGridRow* row = this; row; row = row->parent_row)
        row->dirty_children = true;
}

void ElementDataGridRow::RefreshChildDependentCells()
{
    for (int i = 0; parent_row && i < parent_grid->GetNumColumns(); ++i) {
        if (parent_grid->GetColumn(i)->refresh_on_child_change)
            return DirtyCells();
    }
}

// Loading

bool ElementDataGridRow::UpdateChildren()
{
    if (!dirty_children || !parent_grid)
        return false;

    const float deadline = Clock::GetElapsedTime() + LOAD_BUDGET;
    std::queue<SharedReference<ElementDataGridRow>> waiting({Share(this)});
    // One row at least has its turn: after days, a hundredth of a second is below the precision of the clock.
    do {
        const auto row = std::move(waiting.front());
        waiting.pop();
        row->LoadChildren(deadline);
        for (const auto& child : row->child_rows) {
            if (child->dirty_children)
                waiting.push(child);
        }
    } while (!waiting.empty() && Clock::GetElapsedTime() <= deadline && !parent_grid->HasWaitingChanges());
    return true;
}

void ElementDataGridRow::LoadChildren(float deadline)
{
    // Noted before loading, so a pass that loads something leaves dirty_children set, and only a
    // later pass that finds nothing clears it.
    bool found_dirty = false;
    for (int first = 0; first < GetNumChildRows(); ++first) {
        found_dirty = found_dirty || child_rows[first]->dirty_cells || child_rows[first]->dirty_children;
        int count = 0;
        // Neighbours share one query: with rows 1, 2 and 4 dirty, the runs are (1, 2) and (4, 1).
        while (first + count < GetNumChildRows() && child_rows[first + count]->dirty_cells)
            ++count;
        if (count > 0 && !LoadRun(first, count, deadline))
            return;
    }
    if (!found_dirty)
        dirty_children = false;
}

bool ElementDataGridRow::LoadRun(int first, int count, float deadline)
{
    const String& shown_fields = parent_grid->GetAllColumnFields();
    const String fields =
        shown_fields.Empty() ? DataSource::CHILD_SOURCE : shown_fields + "," + DataSource::CHILD_SOURCE;
    DataQuery query(data_source, data_table, fields, first, count);
    for (int i = 0; i < count; ++i) {
        if (!child_rows[first + i]->Load(query) && data_source)
            Log::Message(Log::Warning, "Failed to load row %d from data source %s", i, data_table.CString());
        // After a change that still waits, the source numbers its rows otherwise than the grid.
        if (Clock::GetElapsedTime() > deadline || parent_grid->HasWaitingChanges())
            return false;
    }
    return true;
}

bool ElementDataGridRow::Load(DataQuery& query)
{
    // Also when a script throws, and although building the children marks the cells again.
    struct MarkLoaded {
        bool& dirty;
        ~MarkLoaded() { dirty = false; }
    } const mark_loaded{dirty_cells};

    const int column_count = parent_grid->GetNumColumns();
    for (int column = 0; column < std::min(column_count, GetNumChildren()); ++column)
        RemoveAllChildren(*Share(GetChild(column)));
    if (!query.NextRow())
        return false;

    // Comes before the cells, so that NUM_CHILDREN counts the new children. An empty name only
    // detaches in SetDataSource, hence the explicit removal.
    if (query.IsFieldSet(DataSource::CHILD_SOURCE)) {
        const String child_source = query.Get(DataSource::CHILD_SOURCE, "");
        SetDataSource(child_source);
        if (child_source.Empty() && !child_rows.empty())
            RemoveChildren(0, -1);
    }
    for (int column = 0; column < column_count; ++column)
        LoadCell(column, query);
    return true;
}

void ElementDataGridRow::LoadCell(int column, const DataQuery& query)
{
    const ElementReference cell = GetChild(column);
    if (!cell) {
        FOLIO_ERROR;
        return;
    }

    StringList raw_values;
    for (const String& field : parent_grid->GetColumn(column)->fields) {
        if (field == DataSource::DEPTH)
            raw_values.emplace_back(16, "%d", depth);
        else if (field == DataSource::NUM_CHILDREN)
            raw_values.emplace_back(16, "%d", GetNumChildRows());
        else
            raw_values.push_back(query.Get(field, ""));
    }

    String rml;
    if (DataFormatter* formatter = parent_grid->GetColumn(column)->formatter.lock().get())
        formatter->FormatData(rml, raw_values);
    else
        StringUtilities::JoinString(rml, raw_values);
    Factory::InstanceElementText(*cell, rml);
}

// Counts loaded descendants of all levels. With 3 children, one still dirty and another with 2
// loaded children of its own, the result is 2 + 2 = 4.
int ElementDataGridRow::GetNumLoadedChildren() const
{
    int count = 0;
    for (const auto& child : child_rows)
        count += !child->dirty_cells + child->GetNumLoadedChildren();
    return count;
}

void ElementDataGridRow::MarkOutOfView(bool is_out)
{
    is_out_of_view = is_out;
    SetOutOfView(is_out);
}

void ElementDataGridRow::DirtyLayout()
{
    if (is_out_of_view && parent_grid && parent_grid->PostponeLayout())
        LayoutMemory::NoteChange(this);
    else
        Element::DirtyLayout();
}

// Expanding

void ElementDataGridRow::SetExpanded(bool expand)
{
    expanded = expand;
    // Expanding a hidden row only records the state; its children stay hidden until the row itself
    // is shown.
    for (const auto& child : child_rows)
        child->SetShown(expanded && is_shown);
    DirtyLayout();
}

// Leaves the expanded flags alone, so collapsing a row and expanding it again brings back the same
// open levels below it.
void ElementDataGridRow::SetShown(bool shown)
{
    is_shown = shown;
    SetProperty("display", shown ? "inline-block" : "none");
    for (const auto& child : child_rows)
        child->SetShown(shown && expanded);
}

} // namespace Folio::Controls
