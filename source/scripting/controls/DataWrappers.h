#pragma once

#include "controls/data/DataFormatter.h"
#include "controls/data/DataSource.h"

#include <Python.h>

namespace Folio::Controls::Python {

/// The data source inside an instance of the script class `DataSource`, whose subclass defines `GetNumRows(table)` and
/// `GetRow(table, index, columns)`. The script keeps the instance for as long as documents use it.
///
/// A failure is logged as a warning and thrown as a script error, to whoever drives the document engine.
class DataSourceWrapper : public DataSource {
public:
    DataSourceWrapper(PyObject* script_object, const Core::String& name)
        : DataSource(name), script_object(script_object)
    {
    }
    static void InitialisePythonInterface();

    void GetRow(Core::StringList& row, const Core::String& table, int row_index,
                const Core::StringList& columns) override;
    int GetNumRows(const Core::String& table) override;
    void* GetScriptObject() const override { return script_object; }

private:
    PyObject* const script_object; // contains this source
};

/// The formatter inside an instance of the script class `DataFormatter`, whose subclass defines `FormatData(values)`.
class DataFormatterWrapper : public DataFormatter {
public:
    DataFormatterWrapper(PyObject* script_object, const Core::String& name)
        : DataFormatter(name), script_object(script_object)
    {
    }
    static void InitialisePythonInterface();

    void FormatData(Core::String& formatted_data, const Core::StringList& raw_data) override;

private:
    PyObject* const script_object; // contains this formatter
};

} // namespace Folio::Controls::Python
