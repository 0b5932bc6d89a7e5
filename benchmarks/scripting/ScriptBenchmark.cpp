/*
 * Measures the border between the document engine and Python: dispatching an event to a script,
 * calling bound methods, loading a page with handlers, and collecting garbage. One Book, created
 * at its first use, holds the engine, the context and the dictionary in which the scripts run.
 * Show() replaces the page and puts "lamp" and "plain" into that dictionary, so it has to come
 * before code that uses these names.
 */
#include "document/BlankStage.h"
#include "document/elements/Context.h"
#include "document/elements/Core.h"
#include "document/elements/ElementDocument.h"
#include "scripting/GILGuard.h"
#include "scripting/Modules.h"
#include "scripting/document/Utilities.h"

#include <boost/python.hpp>

#include <benchmark/benchmark.h>

#include <chrono>
#include <string>

namespace python = boost::python;
using namespace Folio::Core;

namespace {

using Clock = std::chrono::steady_clock;

/// What a call through the bindings costs when nothing happens behind it.
class Plain {
public:
    std::string Get(const std::string&) const { return text; }
    void Set(const std::string&, const std::string& value) { text = value; }

private:
    std::string text = "3";
};

// Written by the script's arrive() and read in Event() after the dispatch.
Clock::time_point arrived;

/// The document engine with scripts, and names for the measured code.
struct Book {
    Book()
    {
        init_foliocore();
        SetSystemInterface(&host);
        SetRenderInterface(&screen);
        Initialise();
        context = CreateContext("book", Vector2i(1366, 768));
        // Code that runs in a dictionary without this entry finds no built-in names, such as the
        // xrange in Call().
        names["__builtins__"] = python::import("__builtin__");
        names["context"] = Python::MakeObject(context);
        names["Plain"] = python::class_<Plain>("Plain").def("Get", &Plain::Get).def("Set", &Plain::Set);
        names["arrive"] = python::make_function(+[] { arrived = Clock::now(); });
    }

    void Show(const std::string& body)
    {
        names["text"] = "<rml><head/><body>" + body + "</body></rml>";
        python::exec("context.UnloadAllDocuments()\ncontext.Update()\n"
                     "page = context.LoadDocumentFromMemory(text)\npage.Show()\n"
                     "lamp = page.GetElementById('lamp')\nplain = Plain()",
                     names);
    }

    // Declared before the dictionary, because members are initialised in this order and creating a
    // Python object needs the lock.
    GILGuard lock;
    StillHost host;
    BlankScreen screen;
    Context* context;
    python::dict names;
};

Book& book()
{
    // Never deleted, so neither the engine nor the Python objects are torn down while the process
    // exits.
    static auto* const book = new Book;
    return *book;
}

/// From the engine's dispatch to the first line of the handler, on an element four levels deep.
void Event(benchmark::State& state, const char* listener)
{
    book().Show("<div><div><div><div id=\"lamp\" size=\"3\" " + std::string(listener) + "/></div></div></div>");
    // The empty listener gives a page without "onring", and only then is the function added. So
    // each variant has one handler.
    python::exec("def ring(): arrive()\nif not lamp.HasAttribute('onring'): lamp.AddEventListener('ring', ring)",
                 book().names);
    // The handler in the attribute imports __main__ and looks for arrive() there, not in the
    // book's names.
    python::import("__main__").attr("arrive") = book().names["arrive"];
    Element* lamp = python::extract<Element*>(book().names["lamp"]);
    Dictionary parameters;
    for (const char* name : {"mouse_x", "mouse_y", "button", "ctrl_key", "shift_key", "alt_key"})
        parameters.Set(name, 1);
    for (auto _ : state) {
        const auto sent = Clock::now();
        lamp->DispatchEvent("ring", parameters, true);
        // Counts on the handler having run before DispatchEvent() returns; the way back from the
        // handler is left out.
        state.SetIterationTime(std::chrono::duration<double>(arrived - sent).count());
    }
}
BENCHMARK_CAPTURE(Event, Callable, "")->UseManualTime();
BENCHMARK_CAPTURE(Event, Attribute, "onring=\"import __main__; __main__.arrive()\"")->UseManualTime();

/// A thousand times the same statement, so that the loop around it doesn't count.
void Call(benchmark::State& state, const char* statement)
{
    book().Show("<div id=\"lamp\" size=\"3\"/>");
    // Ten rounds of a hundred copies make the thousand statements, with only ten steps of the loop
    // among them.
    std::string code = "def run():\n  for _ in xrange(10):\n";
    for (int i = 0; i < 100; ++i)
        code += "    " + std::string(statement) + "\n";
    python::exec(code.c_str(), book().names);
    const python::object run = book().names["run"];
    for (auto _ : state)
        run();
    // The inverted rate is the time of one statement: if run() takes 2 ms, "each" shows 2
    // microseconds.
    state.counters["each"] =
        benchmark::Counter(1000, benchmark::Counter::kIsIterationInvariantRate | benchmark::Counter::kInvert);
}
BENCHMARK_CAPTURE(Call, PlainGet, "plain.Get('size')");
BENCHMARK_CAPTURE(Call, GetAttribute, "lamp.GetAttribute('size')");
BENCHMARK_CAPTURE(Call, PlainSet, "plain.Set('size', '4')");
BENCHMARK_CAPTURE(Call, SetAttribute, "lamp.SetAttribute('size', '4')");
BENCHMARK_CAPTURE(Call, GetStyle, "lamp.style.width");
BENCHMARK_CAPTURE(Call, GetId, "lamp.id");

/// A page of 200 elements, read and dropped again.
void Page(benchmark::State& state)
{
    std::string body;
    for (int i = 0; i < 100; ++i)
        body += "<div onclick=\"self.SetClass('lit', True)\">A line of text</div>";
    // Show() unloads the page before it, so from the second iteration on each one pays for one
    // load and one unload.
    for (auto _ : state)
        book().Show(body + "<p id=\"lamp\"/>");
}
BENCHMARK(Page)->Unit(benchmark::kMillisecond);

// Times a full collection over what the engine, its bindings and the benchmarks before it keep
// alive. The book is created outside the loop, so its start isn't counted.
void CollectGarbage(benchmark::State& state)
{
    book();
    for (auto _ : state)
        PyGC_Collect();
}
BENCHMARK(CollectGarbage)->Unit(benchmark::kMillisecond);

} // namespace

BENCHMARK_MAIN();
