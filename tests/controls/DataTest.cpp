/*
 * Tests the grid and select controls that fill themselves from a Python data source, and the C++
 * query that reads such a source by its name. The data lives in a script dictionary, so a test
 * changes `tables` first and then tells the source which rows were removed, added or changed.
 * Grids load over several frames: Settle runs those frames and counts script errors, and `cells()`
 * reads back the text of a column. The hook `on_row` lets a test act while a row is being
 * requested.
 */
#include "controls/ControlsPage.h"
#include "controls/data/DataQuery.h"
#include "controls/data/DataSource.h"

#include <boost/mpl/vector.hpp>
#include <boost/python/make_function.hpp>

namespace Folio::Core {
namespace {

using testing::HasSubstr;

/// The source "s" serves `tables`: lists of names. A name that is also a table's has that one's rows as children.
/// `on_row` runs whenever a row is asked for, and each takes a millisecond.
class DataControls : public ControlsPage {
protected:
    void SetUp() override
    {
        // The base goes first: it imports the controls' module into the script, and `Source` below
        // derives from that module's DataSource.
        ControlsPage::SetUp();
        names["tick"] = boost::python::make_function(
            [this] { host.time += 0.001f; }, boost::python::default_call_policies(), boost::mpl::vector<void>());
        // GetRow builds the row before it calls on_row, so a hook that changes `tables` doesn't
        // alter the row being answered. A hook that returns something falsy leaves that row in
        // place; anything else is answered instead of it. An empty cell shows as '-' in cells().
        Run("tables = {'top': ['a', 'b', 'c'], 'b': ['b1', 'b2']}\n"
            "on_row = lambda name: None\n"
            "class Source(DataSource):\n"
            "    def GetNumRows(self, table): return len(tables[table])\n"
            "    def GetRow(self, table, index, columns):\n"
            "        name = tables[table][index]\n"
            "        tick()\n"
            "        row = {'name': name, 'half': 0.5, 'yes': True, self.COLUMN_CHILD_SOURCE: 's.' + name if name in "
            "tables else ''}\n"
            "        return on_row(name) or [row[column] for column in columns]\n"
            "source = Source('s')\n"
            "def cells(column=0): return ' '.join(row.child_nodes[column].inner_rml or '-' for row in it.rows)");
    }

    void OpenGrid(const std::string& columns = "<col fields='name'/>", const std::string& style = "")
    {
        Open("<datagrid id='it'>" + columns + "</datagrid>",
             "datagrid { height: 300px; } datagridrow { width: 100%; } " + style);
        Run("it.SetDataSource('s.top')");
    }

    /// Until the grid has nothing more to load; answers how many frames ended with a script's error.
    int Settle(int frames = 8)
    {
        int errors = 0;
        for (; frames > 0; --frames)
            errors += !run("context.Update()\ncontext.Render()").empty();
        return errors;
    }
};

TEST_F(DataControls, NestedRowsLieFlatAndFollowTheirSource)
{
    // The children of b follow it directly, so the flat order is a b b1 b2 c. A column with
    // several fields joins them with commas: b has depth 0, 2 children, 0.5000 for the float and 1
    // for True.
    OpenGrid("<col fields='name' width='40%'>Name</col><col fields='#depth,#num_children,half,yes'/>");
    Settle();
    EXPECT_EQ(value("cells()"), "a b b1 b2 c");
    EXPECT_EQ(value("it.rows[1].child_nodes[1].inner_rml, it.rows[2].child_nodes[1].inner_rml"),
              "('0,2,0.5000,1', '1,0,0.5000,1')");
    EXPECT_EQ(value("it.inner_rml"),
              R"(<col fields="name" width="40%">Name</col><col fields="#depth,#num_children,half,yes"></col>)");
    EXPECT_EQ(value("it.rows[-1].table_relative_index, it.rows[-1].parent_relative_index, it.rows[2].parent_row is "
                    "it.rows[1], it.rows[-9]"),
              "(4, 2, True, None)");
    EXPECT_THAT(value("it.rows['a']"), HasSubstr("Invalid key."));

    Run("it.style.width = '500px'");
    NextFrame();
    EXPECT_EQ(value("it.rows[0].child_nodes[0].offset_width"), "200.0");

    // Events carry flat positions. Removing b1 takes out row 2, and x, inserted at index 2 of
    // 'top', lands at 3 because b2 still lies before it. Changes raise neither event, and those
    // for an unknown table or for rows past the end are ignored.
    Run("listen('rowadd', lambda p: (p['first_row_added'], p['num_rows_added']))\n"
        "listen('rowremove', lambda p: (p['first_row_removed'], -p['num_rows_removed']))\n"
        "del tables['b'][0]; source.NotifyRowRemove('b', 0, 1)\n"
        "tables['top'].insert(2, 'x'); source.NotifyRowAdd('top', 2, 1)\n"
        "tables['top'][0] = 'z'; source.NotifyRowChange('top', 0, 1)\n"
        "source.NotifyRowChange('other'); source.NotifyRowChange('top', 70, 5)");
    EXPECT_EQ(TakeNotes(), "[(2, -1), (3, 1)]");
    Settle();
    EXPECT_EQ(value("cells()"), "z b b2 x c");
    EXPECT_EQ(value("it.rows[1].child_nodes[1].inner_rml[:3]"), "0,1");

    Run("it.AddColumn('name', '', 0, 'More')");
    Settle();
    EXPECT_EQ(value("cells(2)"), "z b b2 x c");
    Run("kept = it.rows[1]\npage.RemoveChild(it)\ndel it");
    Settle();
    EXPECT_EQ(value("kept.parent_grid, kept.table_relative_index, source.NotifyRowChange('b')"), "(None, -1, None)");
}

TEST_F(DataControls, AFormattersButtonExpandsItsRow)
{
    Run("class Button(DataFormatter):\n"
        "    def FormatData(self, values): return '<datagridexpand id=\"%s\"/>' % values[0]\n"
        "formatter = Button('button')");
    OpenGrid("<col fields='name' formatter='button'/>", "datagridexpand { display: block; height: 20px; }");
    Settle();
    for (const char* expected : {"('expanded', 'inline-block')", "('collapsed', 'none')"}) {
        TapOn(Find("b"));
        EXPECT_EQ(value("find('b').class_name, it.rows[2].style.display"), expected);
    }
    Run("del formatter\nsource.NotifyRowChange('top')");
    Settle();
    EXPECT_EQ(value("cells()"), "a b b1 b2 c");
}

TEST_F(DataControls, ALongTableFillsFrameByFrameAndAnErrorCostsOneRow)
{
    Run("tables['top'] = map(str, range(1000))\n"
        "on_row = lambda name: name == '500' and 1 / 0");
    Open("<datagrid id='it' source='s.top'><col fields='name'/></datagrid>",
         "datagrid { height: 300px; min-rows: 35; } datagridrow { width: 100%; }");
    Run("body = it.GetElementsByTagName('datagridbody')[0]");
    Settle(1);
    // At this point 30 to 33 rows have been read, fewer than min-rows: 35, so the body is still
    // hidden. The next frame takes the count past 35 and shows it.
    EXPECT_THAT(value("len(it.rows), 1000 - cells().count('-'), body.style.display"),
                testing::MatchesRegex(R"(\(1000, 3[0-3], 'none'\))"));
    Settle(1);
    EXPECT_EQ(value("body.style.display"), "block");

    // Row 500 divides by zero in its hook, once: it stays empty and is not asked for again, while
    // 499 and 501 load normally.
    EXPECT_EQ(Settle(105), 1);
    EXPECT_EQ(value("cells().count('-'), '499 - 501' in cells()"), "(1, True)");
    EXPECT_THAT(TakeLog(), HasSubstr("Failed to get entries for table top row 500 from python data source"));

    Run("listen('click', lambda p: 0)\nit.rows[900].AddEventListener('click', lambda: note('row'))\n"
        "it.scroll_top += it.rows[900].absolute_top");
    Tap(5, 10);
    EXPECT_EQ(TakeNotes(), "['row', 0]") << "the layout goes on, and rows that come into view are hit";
}

TEST_F(DataControls, ASourceMayChangeFailOrDieWhileTheGridLoads)
{
    const struct {
        const char *at_row_b, *cells;
        int errors;
    } cases[] = {
        {"del tables['top'][0]; source.NotifyRowRemove('top', 0, 1)", "b b1 b2 c", 0},
        {"tables['top'].insert(0, 'n'); source.NotifyRowAdd('top', 0, 1)", "n a b b1 b2 c", 0},
        {"tables['top'] = ['x']; source.NotifyRowChange('top'); source.NotifyRowChange('top', 0, 1)", "x", 0},
        {"source = None", "", 0},
        {"it.AddColumn('name', '', 0, '')", "a b b1 b2 c", 0},
        {"context.Update()", "a b b1 b2 c", 0},
        {"tables['b'] = None", "a - c", 1},
        {"tables['b'] = ['top']", "a b top c", 0},
        {"return ('tuple',)", "a - c", 1},
        {"return [None]", "a - c", 1},
    };
    for (const auto& test : cases) {
        // on_row replaces itself before it runs the case, so a reload of b goes undisturbed. The
        // text ends in an indent because the case becomes the last line of the function.
        Run(std::string("tables = {'top': ['a', 'b', 'c'], 'b': ['b1', 'b2']}\n"
                        "source = Source('s')\n"
                        "def on_row(name):\n"
                        "    global source, on_row\n"
                        "    if name != 'b': return\n"
                        "    on_row = lambda name: None\n    ") +
            test.at_row_b);
        OpenGrid();
        EXPECT_EQ(Settle(), test.errors) << test.at_row_b;
        EXPECT_EQ(value("cells()"), test.cells) << test.at_row_b;
    }
    // The first message is due to the None table, the second to the None entry: b is row 1 of
    // 'top'. The third comes from the row named 'top' below b, which is kept but not expanded into
    // its own ancestor.
    EXPECT_THAT(TakeLog(),
                testing::AllOf(HasSubstr("Failed to get number of rows"), HasSubstr("Failed to convert row 1 entry 0"),
                               HasSubstr("Data source s.top contains itself.")));
}

TEST_F(DataControls, ADataSelectKeepsItsSelectionThroughARebuild)
{
    Open("<dataselect id='it' source='s.top' fields='name,half'/>");
    // The value is set before the listener, so it leaves no note. Then b is found again at its new
    // index 2, ['p', 'q'] has no b and the last row q is taken, and an empty table gives ''.
    Run("it.value = 'b'\nlisten('change', lambda p: p['value'])");
    for (const char* rows : {"['x', 'y', 'b']", "['p', 'q']", "[]"})
        Run(std::string("tables['top'] = ") + rows + "\nsource.NotifyRowChange('top')\nsource.NotifyRowChange('b')");
    EXPECT_EQ(TakeNotes(), "['b', 'q', '']");

    Run("it.SetDataSource('s.b')\nit.SetAttribute('valuefield', 'half')");
    EXPECT_EQ(value("[(option.value, option.element.inner_rml) for option in it.options]"),
              "[('0.5000', 'b1'), ('0.5000', 'b2')]");
    Run("it.SetDataSource('s.b.old')");
    EXPECT_EQ(value("len(it.options)"), "2");
    EXPECT_EQ(TakeLog(), "Bad data source name s.b.old\n");
    Run("it.SetDataSource('s.b')\nit.options\ndel source");
    EXPECT_EQ(value("len(it.options)"), "0");
}

TEST_F(DataControls, AQueryReadsAWindowOfTheSourceThatHasTheName)
{
    using Controls::DataSource;
    // Two sources briefly share the name; deleting the older must not unregister the newer. The
    // hook answers one entry where two columns were asked for.
    Run("first, source = source, Source('s')\ndel first\non_row = lambda name: [name]");
    ASSERT_TRUE(DataSource::GetDataSource("s"));
    for (const char* order : {"", "name"}) {
        // The window starts at row 1, and -1 sets no upper limit, so b and c are read. Before the
        // first NextRow the default '?' comes back, and the missing 'half' yields '-'.
        Controls::DataQuery query(DataSource::GetDataSource("s"), "top", "name, half", 1, -1, order);
        String read = query.Get(0, "?");
        while (query.NextRow())
            read += query.Get("name", "?") + query.Get("half", "-");
        EXPECT_STREQ(read.CString(), "?b-c-");
    }
    Run("del source");
    EXPECT_FALSE(DataSource::GetDataSource("s"));
}

} // namespace
} // namespace Folio::Core
