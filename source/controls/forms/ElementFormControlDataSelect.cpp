/*
 * Fills a drop-down box with one option for each row of a data source's table. The update binds
 * the source after "source" has changed, and BuildOptions then clears the options, queries the
 * table and puts the selection back. A change that arrives during a rebuild only sets rebuild_due,
 * which ends the reading early and leaves the work to the next update.
 */
#include "controls/forms/ElementFormControlDataSelect.h"

#include "controls/data/DataFormatter.h"
#include "controls/data/DataQuery.h"
#include "controls/data/DataSource.h"
#include "document/values/Log.h"
#include "document/values/ScopedFlag.h"

#include <algorithm>

namespace Folio::Controls {

using namespace Core;

void ElementFormControlDataSelect::OnUpdate()
{
    if (building)
        return;
    // Set even if the parsing fails, so a name that leads nowhere is tried once and not at every
    // update.
    if (!std::exchange(initialised, true) &&
        ParseDataSource(data_source, data_table, GetAttribute<String>("source", ""))) {
        data_source->AttachListener(this);
        rebuild_due = true;
    }
    if (rebuild_due)
        BuildOptions();
}

void ElementFormControlDataSelect::OnAttributeChange(const AttributeNameList& changed_attributes)
{
    ElementFormControlSelect::OnAttributeChange(changed_attributes);
    if (changed_attributes.count("source")) {
        Unbind();
        initialised = false;
    } else if (changed_attributes.count("fields") || changed_attributes.count("valuefield") ||
               changed_attributes.count("formatter")) {
        BuildOptions();
    }
}

void ElementFormControlDataSelect::OnDataSourceDestroy(DataSource* source)
{
    if (source != data_source)
        return;
    Unbind();
    BuildOptions();
}

void ElementFormControlDataSelect::OnRowChange(DataSource*, const String& table)
{
    if (data_source && table == data_table)
        BuildOptions();
}

void ElementFormControlDataSelect::Unbind()
{
    if (data_source)
        std::exchange(data_source, nullptr)->DetachListener(this);
    data_table.Clear();
}

void ElementFormControlDataSelect::BuildOptions()
{
    rebuild_due = building;
    if (building)
        return;
    // Code that runs during the build may drop the last other reference to the element. Declared
    // before the guard, so that it is released after the guard has reset building, a member.
    const ElementReference keep_alive(this);
    const ScopedFlag guard(building);
    widget.ClearOptions();
    if (data_source && AddOptions())
        RestoreSelection();
}

bool ElementFormControlDataSelect::AddOptions()
{
    const auto fields = GetAttribute<String>("fields", "");
    if (fields.Empty()) {
        Log::Message(Log::Error, "DataQuery failed, no fields specified for %s.", GetTagName().CString());
        return false;
    }
    auto value_field = GetAttribute<String>("valuefield", "");
    if (value_field.Empty())
        value_field = fields.Substring(0, fields.Find(","));

    const auto formatter_name = GetAttribute<String>("formatter", "");
    const std::weak_ptr<DataFormatter> formatter = DataFormatter::Watch(formatter_name);
    if (formatter.expired() && !formatter_name.Empty())
        Log::Message(Log::Warning, "Unable to find data formatter named '%s', formatting skipped.",
                     formatter_name.CString());

    // The value comes first and the text's fields follow: "fields" of "name,age" without a
    // "valuefield" queries "name,name,age", so field 0 is the value and the text starts at field
    // 1.
    DataQuery query(data_source, data_table, value_field + "," + fields);
    // rebuild_due is tested before the next row is fetched, because the source may have been
    // destroyed by then.
    while (!rebuild_due && query.NextRow()) {
        StringList raw_values;
        for (size_t i = 1; i < query.GetNumFields(); ++i)
            raw_values.push_back(query.Get(i, ""));
        String rml = raw_values.empty() ? "" : raw_values.front();
        if (DataFormatter* living = formatter.lock().get())
            living->FormatData(rml, raw_values);
        widget.AddOption(rml, query.Get(0, ""), -1, false, true);
    }
    return !rebuild_due;
}

void ElementFormControlDataSelect::RestoreSelection()
{
    if (GetSelection() < 0)
        return;
    // The choice follows its value to a new row. If the value is gone the index stays, but capped:
    // 4 becomes 2 with three options left, and -1 with none.
    const int same_value = widget.FindOption(GetValue());
    widget.SetSelection(same_value >= 0 ? same_value : std::min(GetSelection(), widget.GetNumOptions() - 1),
                        WidgetDropDown::Notify::ALWAYS);
}

} // namespace Folio::Controls
