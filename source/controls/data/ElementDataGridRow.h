#pragma once

#include "controls/data/DataSourceListener.h"
#include "document/elements/Element.h"

#include <vector>

namespace Folio::Controls {

class DataQuery;
class ElementDataGrid;

/// A row of a data grid, and a node in the tree of its rows.
///
/// The grid's hidden root row holds the rows of its table, and a row whose data names a child table holds the rows of
/// that one. In the grid's body the tree lies flat: a row, its descendants, its next sibling. Each row listens to the
/// source of its children.
///
/// Rows are created at once and filled later, breadth first, for a hundredth of a second a frame. A row whose source
/// or formatter throws stays empty and is not tried again.
class ElementDataGridRow : public Core::Element, public DataSourceListener {
public:
    explicit ElementDataGridRow(const Core::String& tag);
    ~ElementDataGridRow() noexcept override;

    /// Makes a cell for each column. The header row and the root row have neither parent row nor header, and -1 for
    /// index and depth.
    void Initialise(ElementDataGrid* grid, ElementDataGridRow* parent = nullptr, int index = -1,
                    ElementDataGridRow* header_row = nullptr, int row_depth = -1);
    /// Cuts this row and its descendants off their grid and their sources. A script may still hold them.
    void LeaveGrid();

    ElementDataGrid* GetParentGrid() const { return parent_grid; }
    ElementDataGridRow* GetParentRow() const { return parent_row; }
    int GetDepth() const { return depth; }
    int GetParentRelativeIndex() const { return child_index; }
    /// The row's place in the grid's body; -1 without a parent row.
    int GetTableRelativeIndex();
    /// The place in the body of the child with this index, or of one that would be added there.
    int GetChildTableRelativeIndex(int index);

    /// Takes the children from "source.table". With an empty or bad name the row keeps those it has.
    void SetDataSource(const Core::String& name);
    /// Builds all children anew.
    void RefreshRows();
    /// Loads rows below this one for one frame's time; false when none was waiting.
    bool UpdateChildren();
    int GetNumLoadedChildren() const;

    bool IsRowExpanded() const { return expanded; }
    void ExpandRow() { SetExpanded(true); }
    void CollapseRow() { SetExpanded(false); }
    void ToggleRow() { SetExpanded(!expanded); }

    /// While the grid loads, a row that is out of view asks for no layout: one in every frame would make loading take
    /// quadratic time.
    void MarkOutOfView(bool is_out);
    void DirtyLayout() override;

    void OnDataSourceDestroy(DataSource* source) override;
    void OnRowAdd(DataSource* source, const Core::String& table, int first_row, int row_count) override;
    void OnRowRemove(DataSource* source, const Core::String& table, int first_row, int row_count) override;
    void OnRowChange(DataSource* source, const Core::String& table, int first_row, int row_count) override;
    void OnRowChange(DataSource* source, const Core::String& table) override;

protected:
    void VisitParts(const Core::PartVisitor& visit) const override;

private:
    using RowList = std::vector<Core::SharedReference<ElementDataGridRow>>;

    int GetNumChildRows() const { return int(child_rows.size()); }
    void DetachFromSource();
    /// Whether an ancestor shows this table already, so that the tree would never end.
    bool IsShownAbove(const DataSource* source, const Core::String& table) const;
    /// Has the grid carry out a change, if the notification is about this row's table.
    void OnNotification(const DataSource* source, const Core::String& table, std::function<void()> change);

    // A count of -1 reaches to the end, and so does a first of -1 when adding. Ranges are clamped to the children.
    void AddChildren(int first, int count);
    void RemoveChildren(int first, int count);
    void ChangeChildren(int first, int count);
    void ClampRange(int& first, int& count) const;
    /// Brings indices and counts up to date after so many rows came or went at a child index.
    void OnChildrenMoved(int first, int added_descendants);
    void AnnounceRows(const char* event, const char* first_name, const char* count_name, int first, int count);

    void DirtyCells();
    void DirtyRow();
    void RefreshChildDependentCells();

    void LoadChildren(float deadline);
    /// Loads consecutive children with one query, one at least. False when loading has to stop for this frame.
    bool LoadRun(int first, int count, float deadline);
    /// Fills this row from the query's next row; false when it has none.
    bool Load(DataQuery& query);
    void LoadCell(int column, const DataQuery& query);

    void SetExpanded(bool expand);
    void SetShown(bool shown);

    ElementDataGrid* parent_grid = nullptr;
    ElementDataGridRow* parent_row = nullptr;
    RowList child_rows;
    int child_index = -1;
    int depth = -1;
    int descendant_count = 0;
    /// How many rows of the body lie between the parent row and this one. A cache: the parent knows how many of its
    /// children have it right, so that a change costs nothing until an index behind it is asked for.
    int rows_before = 0;
    int children_with_known_place = 0;

    DataSource* data_source = nullptr;
    Core::String data_table;
    /// Counts the rebuilds, each of which makes the notifications that still wait obsolete.
    unsigned int refresh_count = 0;

    bool dirty_cells = true;
    bool dirty_children = false;
    bool expanded = true;
    bool is_shown = true;
    bool is_out_of_view = false;
};

} // namespace Folio::Controls
