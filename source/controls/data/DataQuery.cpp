/*
 * Fetches rows from a data source and keeps them, so the getters work on stored values. Without an
 * order NextRow fetches one row at a time; with one, ExecuteQuery fetches the whole window first.
 * The getters read the row at current_row, so NextRow has to succeed before they find anything.
 */
#include "controls/data/DataQuery.h"

#include "controls/data/DataSource.h"
#include "document/values/Log.h"
#include "document/values/StringUtilities.h"

#include <algorithm>

namespace Folio::Controls {

using namespace Core;

DataQuery::DataQuery(DataSource* source, const String& table, const String& fields, int offset, int limit,
                     const String& order)
{
    ExecuteQuery(source, table, fields, offset, limit, order);
}

void DataQuery::ExecuteQuery(DataSource* new_source, const String& new_table, const String& field_names, int new_offset,
                             int new_limit, const String& order)
{
    *this = DataQuery();
    // The query has just been reset, so its limit is -1 and NextRow returns false at once.
    if (!new_source)
        return;
    source = new_source->Watch();
    table = new_table;
    offset = new_offset;
    StringUtilities::ExpandString(fields, field_names);
    for (size_t i = 0; i < fields.size(); ++i)
        field_indices[fields[i]] = i;
    // With 10 rows and offset 4 the limit becomes 6. Offset 12 gives -2, which reads nothing.
    limit = new_limit == -1 ? std::max(new_source->GetNumRows(table), 0) - offset : new_limit;
    if (order.Empty())
        return;

    while (int(rows.size()) < limit && FetchRow()) {
    }
    StringList order_fields;
    StringUtilities::ExpandString(order_fields, order);
    // The comparison finds all rows equal, so the sort has to be stable to keep the source's
    // order.
    std::stable_sort(rows.begin(), rows.end(), DataQuerySort(order_fields));
}

bool DataQuery::NextRow()
{
    return ++current_row < limit && (current_row < int(rows.size()) || FetchRow());
}

bool DataQuery::FetchRow()
{
    DataSource* living = source.lock().get();
    if (!living)
        return false;
    // The next row follows those already held: offset 4 with three rows fetched asks for row 7.
    const int row_index = offset + int(rows.size());
    living->GetRow(rows.emplace_back(), table, row_index, fields);
    return true;
}

size_t DataQuery::GetNumFields() const
{
    // Zero before the first NextRow and after the last row, which makes the getters fall back to
    // their defaults.
    return current_row >= 0 && current_row < int(rows.size()) ? rows[current_row].size() : 0;
}

bool DataQuery::IsFieldSet(const String& field) const
{
    const auto index = field_indices.find(field);
    return index != field_indices.end() && index->second < GetNumFields();
}

bool DataQuery::GetInto(size_t index, String& value) const
{
    if (index >= GetNumFields())
        return false;
    value = rows[current_row][index];
    return true;
}

String DataQuery::Get(size_t index, const String& default_value) const
{
    String value = default_value;
    GetInto(index, value);
    return value;
}

String DataQuery::Get(const String& field, const String& default_value) const
{
    const auto index = field_indices.find(field);
    if (index != field_indices.end())
        return Get(index->second, default_value);
    Log::Message(Log::Error, "Field %s not found in query", field.CString());
    return default_value;
}

} // namespace Folio::Controls
