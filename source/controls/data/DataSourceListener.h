#pragma once

#include "document/values/String.h"

namespace Folio::Controls {

class DataSource;

/// Hears of changes in the tables of the data sources that it is attached to.
class DataSourceListener {
public:
    virtual ~DataSourceListener() = default;

    virtual void OnDataSourceDestroy(DataSource* source) {}
    virtual void OnRowAdd(DataSource* source, const Core::String& table, int first_row, int row_count) {}
    virtual void OnRowRemove(DataSource* source, const Core::String& table, int first_row, int row_count) {}
    virtual void OnRowChange(DataSource* source, const Core::String& table, int first_row, int row_count) {}
    /// The whole table has changed.
    virtual void OnRowChange(DataSource* source, const Core::String& table) {}

protected:
    /// Resolves "source.table". On failure both results are emptied, with an error unless the name was empty.
    static bool ParseDataSource(DataSource*& source, Core::String& table, const Core::String& name);
};

} // namespace Folio::Controls
