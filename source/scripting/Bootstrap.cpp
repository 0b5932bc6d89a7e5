/*
 * Starts the Python interpreter while the global `bootstrap` is constructed and shuts it down in
 * end. The settings, the frozen modules and Boost.Python's class tables come before the start, the
 * built-in extensions after it. Last of all the constructor releases the GIL and keeps the thread
 * state, which end needs to take the lock again before finalising.
 */
#include "scripting/Bootstrap.h"

#include "platform/package/Log.h"
#include "scripting/HeldObject.h"

#include <boost/python/object/inheritance.hpp>
#include <boost/python/object/inheritance_query.hpp>

#include <csignal>
#include <set>
#include <stdexcept>
#include <string>
#include <utility>
#include <vector>

using pelio2d::logError;
using pelio2d::logLine;
using pelio2d::logWarning;

extern "C" {
extern _frozen frozenModules[];

// clang-format off
void initcStringIO(); void initcPickle(); void init_symtable(); void initxxsubtype(); void init_functools();
void init_struct(); void initbinascii(); void init_collections(); void initoperator(); void inititertools();
void initarray(); void init_io(); void initmath(); void init_random(); void init_codecs(); void inittime();
void init_socket(); void initdatetime(); void init_bisect(); void init_sha(); void init_sha256(); void init_sha512();
void initunicodedata(); void init_md5();
// clang-format on
}

namespace tessel::python {
namespace {

using Modules = std::vector<std::pair<std::string, void (*)()>>;

// The names serve only the log, as each function registers its module itself. The table must stay
// above `bootstrap`, whose constructor reads it: globals of one file are built in the order of
// their definitions.
const Modules extraModules{{"cStringIO", initcStringIO},
                           {"cPickle", initcPickle},
                           {"_symtable", init_symtable},
                           {"xxsubtype", initxxsubtype},
                           {"_functools", init_functools},
                           {"_struct", init_struct},
                           {"binascii", initbinascii},
                           {"_collections", init_collections},
                           {"operator", initoperator},
                           {"itertools", inititertools},
                           {"array", initarray},
                           {"_io", init_io},
                           {"math", initmath},
                           {"_random", init_random},
                           {"_codecs", init_codecs},
                           {"time", inittime},
                           {"_socket", init_socket},
                           {"datetime", initdatetime},
                           {"_bisect", init_bisect},
                           {"_sha", init_sha},
                           {"_sha256", init_sha256},
                           {"_sha512", init_sha512},
                           {"unicodedata", initunicodedata},
                           {"_md5", init_md5}};

/// The interpreter's own first, each once, and then ours.
Modules startUpModules()
{
    Modules modules;
    std::set<std::string> seen;
    // The interpreter's table ends with an entry without a name. Entries without a function are
    // copied too, and the constructor skips them.
    for (const _inittab* entry = PyImport_Inittab; entry->name; ++entry)
        if (seen.insert(entry->name).second)
            modules.emplace_back(entry->name, entry->initfunc);
    modules.insert(modules.end(), extraModules.begin(), extraModules.end());
    return modules;
}

/// The interpreter's module "signal" takes Ctrl-C for itself, whatever the interpreter was told.
class KeepInterruptSignal {
public:
    // With no new action given, sigaction only reads the current one.
    KeepInterruptSignal() { sigaction(SIGINT, nullptr, &former); }
    ~KeepInterruptSignal() { sigaction(SIGINT, &former, nullptr); }

private:
    // The keyword is needed, because a function has the same name.
    struct sigaction former;
};

void startInterpreter()
{
    // The 0 keeps the interpreter from installing its signal handlers. The call returns nothing,
    // so success has to be asked for separately.
    Py_InitializeEx(0);
    if (!Py_IsInitialized()) {
        logError("Can't initialize Python interpreter");
        throw std::runtime_error("Can't initialize Python interpreter");
    }
}

struct Base {
    // Looking up an object's dynamic type needs a polymorphic class.
    virtual ~Base() = default;
};
struct Derived : Base {};

/// Boost.Python makes its tables of classes and their bases with the first of them. Scripts run until the interpreter's
/// last moment and need the tables, which therefore must be older than the interpreter.
void makeClassTables()
{
    namespace objects = boost::python::objects;
    // Statics that are complete before `bootstrap` is are destroyed after it, so the tables
    // outlast its destructor. The two classes serve only to touch each table once: the types, the
    // casts up and down, and the search, whose result is dropped.
    objects::register_dynamic_id<Base>();
    objects::register_dynamic_id<Derived>();
    objects::register_conversion<Derived, Base>(false);
    objects::register_conversion<Base, Derived>(true);
    Derived object;
    objects::find_dynamic_type(static_cast<Base*>(&object), boost::python::type_id<Base>(),
                               boost::python::type_id<Derived>());
}

bool holdsLock()
{
    // A thread that Python has never seen has no state. Without the first check, its null would
    // equal the null of a free lock and count as holding it.
    PyThreadState* own = PyGILState_GetThisThreadState();
    return own && own == _PyThreadState_Current;
}

} // namespace

Bootstrap::Bootstrap()
try {
    // Declared first and so destroyed last, after the loop has initialised the modules. It also
    // restores the handler when an exception leaves the constructor.
    const KeepInterruptSignal keepInterruptSignal;
    makeClassTables();
    logLine("Initializing Python interpreter");
    // Python keeps the pointer and makes no copy, so the text must outlive the constructor.
    static char home[] = "/";
    Py_SetPythonHome(home);
    // What the user has installed for another Python is not for the book.
    Py_NoUserSiteDirectory = 1;
    const Modules modules = startUpModules();
    // Must be in place before the start, which already imports modules.
    PyImport_FrozenModules = frozenModules;
    startInterpreter();

    logLine("Initializing Python extensions:");
    for (const auto& [name, initialise] : modules) {
        if (!initialise)
            continue;
        logLine("    %s", name.c_str());
        initialise();
    }

    logLine("Initializing Python threads");
    // This creates the GIL and takes it for the current thread. Unless PyEval_SaveThread released
    // it, a GILGuard on another thread would wait forever.
    PyEval_InitThreads();
    logLine("Saving Python thread state");
    threadState = PyEval_SaveThread();
    logLine("Python interpreter initialized");
} catch (const std::exception& error) {
    // A constructor's function-try-block throws the exception again after its handler, so this
    // only logs it.
    logError("Exception: %s", error.what());
}

// The flag is set last, after the other two checks have passed. A call from a running script
// therefore doesn't use up the one shutdown, and the destructor can still carry it out.
void Bootstrap::end()
{
    // A script that ends the program is still running.
    if (!Py_IsInitialized() || holdsLock() || std::exchange(hasEnded, true))
        return;
    // The flag is already set here, so no later call tries again, even if the count drops to 0.
    if (HeldObject::count() > 0) {
        logWarning("Leaving the Python interpreter as it is: scripts still hold %d objects", HeldObject::count());
        return;
    }
    logLine("Restoring Python thread state");
    // Py_Finalize needs the lock and a current thread state, and the constructor gave up both.
    PyEval_RestoreThread(threadState);
    logLine("Shutting down Python interpreter");
    Py_Finalize();
}

// Constructed when the library is loaded, before any of its functions are called from outside, and
// destroyed at its end.
Bootstrap bootstrap;

} // namespace tessel::python
