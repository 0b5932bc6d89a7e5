#pragma once

#include "controls/data/DataSourceListener.h"
#include "document/elements/Element.h"

#include <deque>
#include <functional>
#include <memory>
#include <vector>

namespace Folio::Controls {

class DataFormatter;
class ElementDataGridRow;

/// Shows a table of a data source: a "datagridheader" with a "datagridcolumn" for each column, and a "datagridbody"
/// with a "datagridrow" for each row, nested ones included.
///
/// The body stays hidden while rows are arriving and fewer than the property "min-rows" are loaded. The grid sends
/// "columnadd", "rowadd", "rowremove", "rowchange", and "rowupdate" in each frame in which it loads.
///
/// In a long table, rows far outside the scrolled view are neither drawn nor updated.
class ElementDataGrid : public Core::Element, public DataSourceListener {
public:
    struct Column {
        Core::StringList fields;
        /// Without one, a cell shows its values with commas between them.
        std::weak_ptr<DataFormatter> formatter;
        /// The grid's header row.
        Core::Element* header = nullptr;
        float current_width = 0;
        /// It shows the number of a row's children.
        bool refresh_on_child_change = false;
    };

    explicit ElementDataGrid(const Core::String& tag);
    ~ElementDataGrid() noexcept override;

    /// "source.table"; takes effect at the next update.
    void SetDataSource(const Core::String& name) { pending_source = name; }

    /// `fields` are names with commas between them. All rows are built anew.
    bool AddColumn(const Core::String& fields, const Core::String& formatter, float initial_width,
                   const Core::String& header_rml);
    void AddColumn(const Core::String& fields, const Core::String& formatter, float initial_width,
                   Core::Element* header_element);
    int GetNumColumns() const { return int(columns.size()); }
    const Column* GetColumn(int index) const;
    /// The fields that the source is asked for, with commas between them.
    const Core::String& GetAllColumnFields() const { return column_fields; }

    /// The rows in the body, of all levels, hidden ones included.
    int GetNumRows() const;
    /// Null outside the rows.
    ElementDataGridRow* GetRow(int index) const;

    using Element::GetInnerRML;
    /// The "col" tags.
    void GetInnerRML(Core::String& content) const override;
    void ProcessEvent(Core::Event& event) override;

    // For the rows

    /// Creates a child for a row and inserts it at a place in the body, which owns it. Null when the instancer fails.
    ElementDataGridRow* AddRow(ElementDataGridRow* parent_row, int child_index, int body_index);
    void RemoveRow(ElementDataGridRow* row);
    /// Runs a change of the tree of rows. Sources, formatters and event handlers may cause one while the grid is in the
    /// middle of another, or loads; those wait for the next update, in their order.
    void ChangeRows(std::function<void()> change);
    bool HasWaitingChanges() const { return !waiting_changes.empty(); }
    /// True while the grid loads; it then asks for the layout itself, when loading ends or the view moves.
    bool PostponeLayout();

protected:
    void OnUpdate() override;
    void VisitParts(const Core::PartVisitor& visit) const override;
    void OnRender() override { MarkRowsOutOfView(); }
    void OnLayout() override { view_dirty = true; }

private:
    bool HasParts() const { return header && body && root; }
    void RunWaitingChanges();
    void ShowBodyIfReady();
    void RequestPostponedLayout();
    void OnResize();
    void OnHeaderResize(Core::Element& header_element);
    void MarkRowsOutOfView();

    std::vector<Column> columns;
    Core::String column_fields;
    Core::String pending_source;

    Core::SharedReference<ElementDataGridRow> header;
    Core::SharedReference<Core::Element> body;
    /// The parent of the top-level rows; it is in no element tree.
    Core::SharedReference<ElementDataGridRow> root;
    bool body_visible = false;
    bool is_loading = false;
    bool layout_postponed = false;
    /// A layout sends "scroll" too, without moving anything.
    float last_scroll_top = 0;

    bool changing_rows = false;
    std::deque<std::function<void()>> waiting_changes;

    /// The scroll position for which the rows were last marked, and whether a layout has moved them since.
    float marked_scroll_top = 0;
    bool view_dirty = true;
};

} // namespace Folio::Controls
