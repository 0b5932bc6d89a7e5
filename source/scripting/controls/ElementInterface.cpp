/*
 * Describes the controls to Python as script classes, each built on a base that was registered
 * before it: Element comes from the `_foliocore` module, and the form control class from
 * RegisterForm. Plain properties and methods go straight to the engine's objects. The lists `rows`
 * and `options` are small proxies that read the engine's object afresh on each access, and tell
 * the collector of the one object they keep. The second entry runs later, when the engine starts,
 * and puts the classes to use there.
 */
#include "scripting/controls/ElementInterface.h"

#include "controls/ElementTabSet.h"
#include "controls/data/ElementDataGrid.h"
#include "controls/data/ElementDataGridCell.h"
#include "controls/data/ElementDataGridExpandButton.h"
#include "controls/data/ElementDataGridRow.h"
#include "controls/forms/ElementForm.h"
#include "controls/forms/ElementFormControlDataSelect.h"
#include "controls/forms/ElementFormControlInput.h"
#include "controls/forms/ElementFormControlTextArea.h"
#include "controls/text/ElementTextSelection.h"
#include "scripting/document/Collector.h"
#include "scripting/document/Converters.h"
#include "scripting/document/ElementInterface.h"
#include "scripting/document/KeptObject.h"

#include <boost/mpl/vector.hpp>
#include <boost/python/make_function.hpp>

namespace python = boost::python;

namespace Folio::Controls::Python {

using namespace Core;

using namespace Core::Python;

namespace {

// Proxies and copies of options keep their elements alive: a script may hold them longer than the page does.

struct DataGridRowProxy {
    int Traverse(visitproc visit, void* arg) const { return grid.Traverse(visit, arg); }
    int Len() const { return grid->GetNumRows(); }
    python::object GetItem(const python::object& key) const
    {
        if (!PyInt_Check(key.ptr()))
            Throw(PyExc_KeyError, "Invalid key.");
        // With 5 rows, -1 becomes 4. Below the first row, -7 becomes -2 and yields None; only an
        // index past the end raises an IndexError.
        const long given = PyInt_AS_LONG(key.ptr()), index = given < 0 ? given + Len() : given;
        // A script's `for` loop counts up from 0 and ends at this IndexError.
        if (index >= Len())
            Throw(PyExc_IndexError, "Index out of range.");
        return index < 0 ? python::object() : MakeObject(grid->GetRow(int(index)));
    }

    KeptObject<ElementDataGrid> grid;
};

// What a script gets for one option. The value is the one from the moment of reading and doesn't
// follow later changes; the element is the live one.
struct OptionCopy {
    int Traverse(visitproc visit, void* arg) const { return element.Traverse(visit, arg); }
    python::object GetElement() const { return element.GetScriptObject(); }
    String GetValue() const { return value; }

    KeptObject<Element> element;
    String value;
};

struct SelectOptionProxy {
    int Traverse(visitproc visit, void* arg) const { return select.Traverse(visit, arg); }
    int Len() const { return select->GetNumOptions(); }
    OptionCopy GetItem(int index) const
    {
        // With 3 options, -1 asks for number 2. The bounds are left to GetOption, whose null
        // becomes the IndexError.
        const SelectOption* option = select->GetOption(index < 0 ? index + Len() : index);
        if (!option)
            Throw(PyExc_IndexError, "Index out of range.");
        return {option->GetElement(), option->GetValue()};
    }

    KeptObject<ElementFormControlSelect> select;
};

// Gives a proxy `len()`, indexing and, through `__getitem__`, `for` loops. Scripts can't make one
// themselves; the properties return them by value, so a proxy must be copyable.
template <typename Proxy>
void RegisterSequence(const char* name)
{
    python::class_<Proxy> definition(name, python::no_init);
    definition.def("__len__", &Proxy::Len).def("__getitem__", &Proxy::GetItem);
    ShowToCollector<Proxy, &Proxy::Traverse>(definition.ptr());
}

void RegisterGrid()
{
    using Grid = ElementDataGrid;
    using Row = ElementDataGridRow;
    // The `+` makes a lambda a plain function pointer, whose signature Boost.Python can read by
    // itself.
    RegisterElementClass<Grid, Element>("ElementDataGrid")
        .def("AddColumn",
             static_cast<bool (Grid::*)(const String&, const String&, float, const String&)>(&Grid::AddColumn))
        .def("SetDataSource", &Grid::SetDataSource)
        .add_property(
            "rows", +[](Grid& grid) { return DataGridRowProxy{&grid}; });
    ConverterScriptObject<Grid>::Register();

    RegisterElementClass<Row, Element>("ElementDataGridRow")
        .add_property(
            "row_expanded", &Row::IsRowExpanded,
            +[](Row& row, bool expand) { expand ? row.ExpandRow() : row.CollapseRow(); })
        .add_property("parent_grid", python::make_function(&Row::GetParentGrid, ScriptObjectResult()))
        .add_property("parent_row", python::make_function(&Row::GetParentRow, ScriptObjectResult()))
        .add_property("parent_relative_index", &Row::GetParentRelativeIndex)
        .add_property("table_relative_index", &Row::GetTableRelativeIndex);
    RegisterSequence<DataGridRowProxy>("DataGridRowProxy");
    ConverterScriptObject<Row>::Register();

    RegisterElementClass<ElementDataGridCell, Element>("ElementDataGridCell");
    RegisterElementClass<ElementDataGridExpandButton, Element>("ElementDataGridExpand");
}

void RegisterForm()
{
    // A member pointer carries no default arguments, so the second `Submit` serves the call
    // without any.
    RegisterElementClass<ElementForm, Element>("Form")
        .def("Submit", &ElementForm::Submit)
        .def(
            "Submit", +[](ElementForm& form) { form.Submit(); });

    using Control = ElementFormControl;
    // Must be registered before the fields and selects, which name it as their base: Boost.Python
    // refuses a class whose base it doesn't know yet.
    python::class_<Control, python::bases<Element>, boost::noncopyable>("IElementFormControl", python::no_init)
        .add_property("name", &Control::GetName, &Control::SetName)
        .add_property("value", &Control::GetValue, &Control::SetValue)
        .add_property("disabled", &Control::IsDisabled, &Control::SetDisabled);
}

// The attribute counts by its presence, as the getter of `checked` shows; one that is set to false
// would still read as True.
void SetChecked(ElementFormControlInput& input, bool checked)
{
    if (checked)
        input.SetAttribute("checked", true);
    else
        input.RemoveAttribute("checked");
}

void RegisterTextFields()
{
    using Input = ElementFormControlInput;
    auto input_class = RegisterElementClass<Input, ElementFormControl>("ElementFormControlInput");
    input_class.add_property(
        "checked", +[](Input& input) { return input.HasAttribute("checked"); }, &SetChecked);

    // The numbers are what the getter returns while the attribute is absent: `size` reads 20 on an
    // input that doesn't set it.
    static constexpr std::pair<const char*, int> attributes_with_defaults[] = {
        {"maxlength", -1}, {"size", 20}, {"min", 0}, {"max", 100}, {"step", 1}};
    for (const auto& attribute : attributes_with_defaults) {
        // The lambdas outlive the loop inside the class, so they copy the pair.
        const auto get = [attribute](Input& input) {
            return input.GetAttribute<int>(attribute.first, attribute.second);
        };
        const auto set = [attribute](Input& input, int value) { input.SetAttribute(attribute.first, value); };
        // Lambdas that capture can't become function pointers, so the signature is spelled out for
        // Boost.Python: result first, then the arguments.
        input_class.add_property(
            attribute.first,
            python::make_function(get, python::default_call_policies(), boost::mpl::vector<int, Input&>()),
            python::make_function(set, python::default_call_policies(), boost::mpl::vector<void, Input&, int>()));
    }

    using Area = ElementFormControlTextArea;
    RegisterElementClass<Area, ElementFormControl>("ElementFormControlTextArea")
        .add_property("cols", &Area::GetNumColumns, &Area::SetNumColumns)
        .add_property("rows", &Area::GetNumRows, &Area::SetNumRows)
        .add_property("wordwrap", &Area::GetWordWrap, &Area::SetWordWrap)
        .add_property("maxlength", &Area::GetMaxLength, &Area::SetMaxLength);
    // Only style sheets meet it.
    class_definitions[typeid(ElementInstancerGeneric<ElementTextSelection>)] = nullptr;
}

SelectOptionProxy GetOptions(ElementFormControlSelect& select)
{
    // Asking turns the children that still wait into options.
    select.GetNumOptions();
    return {&select};
}

void RegisterSelects()
{
    // GetItem returns its options by value, which needs a class that may be copied; hence no
    // `noncopyable` here.
    python::class_<OptionCopy> option_class("SelectOption", python::no_init);
    option_class.add_property("element", &OptionCopy::GetElement).add_property("value", &OptionCopy::GetValue);
    ShowToCollector<OptionCopy, &OptionCopy::Traverse>(option_class.ptr());
    RegisterSequence<SelectOptionProxy>("SelectOptionProxy");

    using Select = ElementFormControlSelect;
    // The shorter `Add` leaves the remaining arguments to the engine's defaults. This class comes
    // before the data select, which derives from it.
    RegisterElementClass<Select, ElementFormControl>("ElementFormControlSelect")
        .def("Add", &Select::Add)
        .def(
            "Add", +[](Select& select, const String& rml, const String& value) { return select.Add(rml, value); })
        .def("Remove", &Select::Remove)
        .add_property("options", &GetOptions)
        .add_property("selection", &Select::GetSelection, &Select::SetSelection);
    RegisterElementClass<ElementFormControlDataSelect, Select>("ElementFormControlDataSelect")
        .def("SetDataSource", &ElementFormControlDataSelect::SetDataSource);
}

void RegisterTabSet()
{
    using SetMarkup = void (ElementTabSet::*)(int, const String&);
    // The cast picks the overload that takes the content as text.
    RegisterElementClass<ElementTabSet, Element>("ElementTabSet")
        .add_property("num_tabs", &ElementTabSet::GetNumTabs)
        .def("SetTab", static_cast<SetMarkup>(&ElementTabSet::SetTab))
        .def("SetPanel", static_cast<SetMarkup>(&ElementTabSet::SetPanel))
        .add_property("active_tab", &ElementTabSet::GetActiveTab, &ElementTabSet::SetActiveTab);
}

} // namespace

void ElementInterface::InitialisePythonInterface()
{
    RegisterGrid();
    RegisterForm();
    RegisterTextFields();
    RegisterSelects();
    RegisterTabSet();
}

// Called after Controls::Initialise, since the script classes are to take the place of the
// instancers that the controls bring.
void ElementInterface::InitialiseFolioInterface()
{
    Core::Python::ElementInterface::InitialiseFolioInterface();
}

} // namespace Folio::Controls::Python
