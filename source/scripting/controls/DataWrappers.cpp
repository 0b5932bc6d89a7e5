/*
 * Lets script subclasses act as the engine's data sources and formatters: a virtual call from the
 * engine becomes a call of the script method with the same name, whose result is checked and
 * turned into engine values. `Call` leaves a script error pending, and `Fail` throws it on or
 * raises its own. The data source throws when anything goes wrong; the formatter throws only when
 * its method raised, and merely logs its other failures.
 */
#include "scripting/controls/DataWrappers.h"

#include "document/values/Log.h"
#include "scripting/document/Converters.h"
#include "scripting/document/Utilities.h"

#include <boost/python/class.hpp>

#include <algorithm>
#include <climits>
#include <cstdarg>
#include <cstdio>
#include <optional>

namespace python = boost::python;

namespace Folio::Controls::Python {

using namespace Core;

using Core::Python::MakeObject;

namespace {

/// "module.Class", for messages. A pending error stays pending.
String GetClassName(const python::object& instance)
{
    // A script class has its bare name in `tp_name`, so the module comes from the class's
    // dictionary; without one the text starts with the dot.
    PyTypeObject* type = Py_TYPE(instance.ptr());
    PyObject* module = PyDict_GetItemString(type->tp_dict, "__module__");
    return String(module && PyString_Check(module) ? PyString_AS_STRING(module) : "") + "." + type->tp_name;
}

/// Logs a warning, and throws the pending script error, or else a RuntimeError with the same text.
[[noreturn]] __attribute__((format(printf, 1, 2))) void Fail(const char* format, ...)
{
    // A longer text is cut to 127 characters.
    char message[128];
    std::va_list arguments;
    va_start(arguments, format);
    std::vsnprintf(message, sizeof message, format, arguments);
    va_end(arguments);

    Log::Message(Log::Warning, "%s", message);
    // What the script raised is what gets thrown; the RuntimeError serves when a method is missing
    // or returned something unusable.
    if (!PyErr_Occurred())
        PyErr_SetString(PyExc_RuntimeError, message);
    throw python::error_already_set();
}

/// Nothing when the method raised an error, which stays pending.
template <typename... Arguments>
std::optional<python::object> Call(const python::object& instance, const char* method, const Arguments&... arguments)
{
    try {
        return instance.attr(method)(arguments...);
    } catch (const python::error_already_set&) {
        return std::nullopt;
    }
}

void RequireMethod(const python::object& source, const char* method)
{
    if (!PyObject_HasAttrString(source.ptr(), method))
        Fail("Function \"%s\" not found on python data source %s.", method, GetClassName(source).CString());
}

// True counts as an integer here and gives "1"; 2.5 gives "2.5000". Nothing comes back for None,
// unicode and long values, which makes GetRow fail.
std::optional<String> ToText(PyObject* item)
{
    if (PyString_Check(item))
        return String(PyString_AS_STRING(item));
    if (PyInt_Check(item))
        return String(32, "%ld", PyInt_AS_LONG(item));
    if (PyFloat_Check(item))
        return String(64, "%.4f", float(PyFloat_AS_DOUBLE(item)));
    return std::nullopt;
}

} // namespace

// Each call holds the instance: the script may drop its last reference meanwhile.

void DataSourceWrapper::InitialisePythonInterface()
{
    Core::Python::ConverterScriptObject<DataSource>::Register();
    // The wrapper's constructor gets the script object first from Boost.Python, so a script passes
    // the name alone.
    python::class_<DataSource, DataSourceWrapper, boost::noncopyable> definition("DataSource", python::init<String>());
    definition.def("NotifyRowAdd", &DataSource::NotifyRowAdd)
        .def("NotifyRowRemove", &DataSource::NotifyRowRemove)
        .def("NotifyRowChange",
             static_cast<void (DataSource::*)(const String&, int, int)>(&DataSource::NotifyRowChange))
        .def("NotifyRowChange", static_cast<void (DataSource::*)(const String&)>(&DataSource::NotifyRowChange));
    definition.attr("COLUMN_CHILD_SOURCE") = CHILD_SOURCE;
    definition.attr("COLUMN_DEPTH") = DEPTH;
    definition.attr("COLUMN_NUM_CHILDREN") = NUM_CHILDREN;
}

// Appends to `row`, so a failure at entry 2 leaves entries 0 and 1 in it. The number of entries
// isn't compared with `columns`.
void DataSourceWrapper::GetRow(StringList& row, const String& table, int row_index, const StringList& columns)
{
    const python::object self = MakeObject(script_object);
    RequireMethod(self, "GetRow");
    const auto entries = Call(self, "GetRow", table, row_index, columns);
    if (!entries || !PyList_Check(entries->ptr()))
        Fail("Failed to get entries for table %s row %d from python data source %s.", table.CString(), row_index,
             GetClassName(self).CString());

    for (int i = 0; i < PyList_GET_SIZE(entries->ptr()); ++i) {
        const auto text = ToText(PyList_GET_ITEM(entries->ptr(), i));
        if (!text)
            Fail("Failed to convert row %d entry %d on data source %s.", row_index, i, GetClassName(self).CString());
        row.push_back(*text);
    }
}

int DataSourceWrapper::GetNumRows(const String& table)
{
    const python::object self = MakeObject(script_object);
    RequireMethod(self, "GetNumRows");
    const auto count = Call(self, "GetNumRows", table);
    // The tests must run in this order: the macro that reads the number checks no type itself. Too
    // large a count fails here instead of wrapping in the cast below.
    if (!count || !PyInt_Check(count->ptr()) || PyInt_AS_LONG(count->ptr()) > INT_MAX)
        Fail("Failed to get number of rows from python data source %s.", GetClassName(self).CString());
    // A negative count, say -1, means no rows.
    return int(std::max(PyInt_AS_LONG(count->ptr()), 0L));
}

void DataFormatterWrapper::InitialisePythonInterface()
{
    python::class_<DataFormatter, DataFormatterWrapper, boost::noncopyable>("DataFormatter", python::init<String>());
}

void DataFormatterWrapper::FormatData(String& formatted_data, const StringList& raw_data)
{
    const python::object self = MakeObject(script_object);
    if (!PyObject_HasAttrString(script_object, "FormatData"))
        return Log::Message(Log::Warning, "Function \"FormatData\" not found on python data formatter %s.",
                            name.CString());

    const auto result = Call(self, "FormatData", raw_data);
    if (result && PyString_Check(result->ptr())) {
        formatted_data = PyString_AS_STRING(result->ptr());
        return;
    }
    // Both a raised error and a result of another type end up here, but only the error travels on;
    // after a wrong type the method returns with `formatted_data` unchanged.
    Log::Message(Log::Error, "Failed to get valid string from data formatter %s.", name.CString());
    if (!result)
        throw python::error_already_set();
}

} // namespace Folio::Controls::Python
