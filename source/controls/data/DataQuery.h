#pragma once

#include "document/values/Types.h"

#include <map>
#include <memory>

namespace Folio::Controls {

class DataSource;

/// The order of a query's rows. Sources give no types to compare by, so no row comes before another.
class DataQuerySort {
public:
    explicit DataQuerySort(const Core::StringList& order_fields) : order_fields(order_fields) {}
    bool operator()(const Core::StringList&, const Core::StringList&) const { return false; }

private:
    Core::StringList order_fields;
};

/// Reads a window of rows from one table, row by row. It ends early when the source is destroyed.
class DataQuery {
public:
    DataQuery() = default;
    DataQuery(DataSource* source, const Core::String& table, const Core::String& fields, int offset = 0, int limit = -1,
              const Core::String& order = "");
    virtual ~DataQuery() = default;

    /// `fields` and `order` are names with commas between them; a limit of -1 reads to the table's end. With an order
    /// the whole window is fetched at once.
    void ExecuteQuery(DataSource* source, const Core::String& table, const Core::String& fields, int offset = 0,
                      int limit = -1, const Core::String& order = "");
    /// Moves to the next row, which is the first one at the first call; false when there is none.
    bool NextRow();

    // The values of the current row, in the order of the fields. A source may give fewer than it was asked for.

    size_t GetNumFields() const;
    bool IsFieldSet(const Core::String& field) const;
    bool GetInto(size_t index, Core::String& value) const;
    Core::String Get(size_t index, const Core::String& default_value) const;
    /// Logs an error for a field that the query did not ask for.
    Core::String Get(const Core::String& field, const Core::String& default_value) const;

private:
    bool FetchRow();

    std::weak_ptr<DataSource> source;
    Core::String table;
    Core::StringList fields;
    std::map<Core::String, size_t> field_indices;
    int offset = -1;
    int limit = -1;
    int current_row = -1;
    std::vector<Core::StringList> rows;
};

} // namespace Folio::Controls
