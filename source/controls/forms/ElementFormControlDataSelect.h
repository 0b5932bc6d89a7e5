#pragma once

#include "controls/data/DataSourceListener.h"
#include "controls/forms/ElementFormControlSelect.h"

namespace Folio::Controls {

/// A select whose options are the rows of a data source's table. Every change of the table rebuilds them all.
///
/// Attributes: "source" names the table, "fields" the fields of an option's text, "valuefield" the field of its value
/// (by default the first of "fields"), and "formatter" a DataFormatter for the text. Without a formatter the text is
/// the first field alone.
class ElementFormControlDataSelect : public ElementFormControlSelect, public DataSourceListener {
public:
    explicit ElementFormControlDataSelect(const Core::String& tag) : ElementFormControlSelect(tag) {}
    ~ElementFormControlDataSelect() noexcept override { Unbind(); }

    void SetDataSource(const Core::String& name) { SetAttribute("source", name); }

    void OnDataSourceDestroy(DataSource* source) override;
    void OnRowAdd(DataSource* source, const Core::String& table, int, int) override { OnRowChange(source, table); }
    void OnRowRemove(DataSource* source, const Core::String& table, int, int) override { OnRowChange(source, table); }
    void OnRowChange(DataSource* source, const Core::String& table, int, int) override { OnRowChange(source, table); }
    void OnRowChange(DataSource* source, const Core::String& table) override;

protected:
    void OnUpdate() override;
    void OnAttributeChange(const Core::AttributeNameList& changed_attributes) override;

private:
    void Unbind();
    void BuildOptions();
    /// False when the attributes allow no query.
    bool AddOptions();
    void RestoreSelection();

    DataSource* data_source = nullptr;
    Core::String data_table;
    /// Whether "source" was read since it last changed.
    bool initialised = false;
    bool building = false;
    /// The table changed while it was being read; the next update reads it again.
    bool rebuild_due = false;
};

} // namespace Folio::Controls
