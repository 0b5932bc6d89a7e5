#pragma once

#include "controls/data/Registered.h"
#include "document/values/Types.h"

#include <functional>
#include <map>
#include <vector>

namespace Folio::Controls {

class DataSourceListener;

/// Provides tables of rows to data grids and data selects. Documents name a table as "source.table".
///
/// A subclass answers for the data and calls the Notify operations after changing it. Its exceptions pass through to
/// whoever asked. Listeners may attach, detach and even destroy the source while they are notified.
class DataSource : public Registered<DataSource> {
public:
    /// The field that names the table of a row's children.
    static const Core::String CHILD_SOURCE;
    /// Answered by the grid, never asked of the source: a row's nesting depth, and the number of its children.
    static const Core::String DEPTH;
    static const Core::String NUM_CHILDREN;

    explicit DataSource(const Core::String& name = "") : Registered(this, name) {}
    virtual ~DataSource();

    const Core::String& GetDataSourceName() const { return name; }
    /// Null when none has the name.
    static DataSource* GetDataSource(const Core::String& name) { return Watch(name).lock().get(); }

    /// Appends the row's values, in the order of the columns.
    virtual void GetRow(Core::StringList& row, const Core::String& table, int row_index,
                        const Core::StringList& columns) = 0;
    virtual int GetNumRows(const Core::String& table) = 0;
    virtual void* GetScriptObject() const { return nullptr; }

    void AttachListener(DataSourceListener* listener);
    void DetachListener(DataSourceListener* listener);

    void NotifyRowAdd(const Core::String& table, int first_row, int row_count);
    void NotifyRowRemove(const Core::String& table, int first_row, int row_count);
    void NotifyRowChange(const Core::String& table, int first_row, int row_count);
    /// The whole table has changed.
    void NotifyRowChange(const Core::String& table);

protected:
    /// Fills a row from values by column name. A missing column is logged and left empty.
    static void BuildRowEntries(Core::StringList& row, const std::map<Core::String, Core::String>& values,
                                const Core::StringList& columns);

private:
    void Notify(const std::function<void(DataSourceListener&)>& call);

    std::vector<DataSourceListener*> listeners;
};

} // namespace Folio::Controls
