/*
 * Checks the embedded Python 2 interpreter itself, without any page: that its standard library is
 * built in, that it starts with no environment, that it leaves signals alone, and that an
 * exception is turned into text once and then cleared.
 */
#include "scripting/Scripts.h"

#include <climits>
#include <csignal>
#include <stdexcept>

#include <spawn.h>
#include <sys/wait.h>
#include <unistd.h>

namespace python = boost::python;

namespace {

class Interpreter : public Scripts {};

TEST_F(Interpreter, BringsItsStandardModules)
{
    // A filled fromlist makes __import__ return encodings.aliases itself rather than its parent.
    // Modules written in C may have no __file__ and pass by the default; any module read from disk
    // would fail here.
    EXPECT_EQ(run(R"(
for name in '''StringIO UserDict __future__ _abcoll _osx_support _sysconfigdata _threading_local _weakrefset abc atexit
    base64 collections contextlib copy copy_reg dummy_thread encodings encodings.aliases functools genericpath hashlib
    io keyword linecache locale logging ntpath os posixpath random re repr site socket sre_compile sre_constants
    sre_parse stat string struct sysconfig tempfile textwrap threading traceback types warnings weakref
    cStringIO cPickle _symtable xxsubtype _functools _struct binascii _collections operator itertools array _io math
    _random _codecs time _socket datetime _bisect _sha _sha256 _sha512 unicodedata'''.split():
    module = __import__(name, fromlist=['x'])
    assert getattr(module, '__file__', '<frozen>').endswith('<frozen>'), module
)"),
              "");
    EXPECT_EQ(value("__import__('hashlib').md5('lantern').hexdigest()"), "9e87ffce6fc80e84029d401822c71013");
    // Codecs are looked up by name at first use, so these calls show that they can be found as
    // well. The é has no ASCII form and is dropped, which leaves the empty string.
    EXPECT_EQ(
        value("u'\\u706f'.encode('utf8'), '\\xe9'.decode('latin-1').encode('ascii', 'ignore'), 'ab'.encode('hex')"),
        "('\\xe7\\x81\\xaf', '', '6162')");
}

// A failure there ends the program before it has begun.
TEST_F(Interpreter, StartsWithAnEmptyEnvironment)
{
    // readlink writes no terminating zero, so the buffer starts zeroed and its last byte is kept
    // out of reach.
    char program[PATH_MAX] = {};
    ASSERT_GT(readlink("/proc/self/exe", program, sizeof program - 1), 0);
    // The filter picks another test for the child; without it the child would come here and start
    // a child of its own.
    std::string choice = "--gtest_filter=Interpreter.BringsItsStandardModules";
    char* arguments[] = {program, choice.data(), nullptr};
    char* environment[] = {nullptr};
    pid_t child;
    ASSERT_EQ(posix_spawn(&child, program, nullptr, nullptr, arguments, environment), 0);
    int status;
    ASSERT_EQ(waitpid(child, &status, 0), child);
    // Zero means that the child exited by itself with code 0, neither failing a test nor ended by
    // a signal.
    EXPECT_EQ(status, 0);
}

TEST_F(Interpreter, LeavesTheInterruptKeyToTheHost)
{
    // Python normally installs its own handler for SIGINT when it starts, which would take the key
    // from the host.
    struct sigaction action;
    sigaction(SIGINT, nullptr, &action);
    EXPECT_EQ(action.sa_handler, SIG_DFL);
}

TEST_F(Interpreter, TellsAnErrorOnce)
{
    // Uses exec directly because run would already consume the error, and pythonException needs it
    // pending.
    EXPECT_THROW(python::exec("def light():\n  raise ValueError('out of oil')\nlight()", names),
                 python::error_already_set);
    EXPECT_EQ(pythonException(), "Traceback (most recent call last):\n"
                                 "  File \"<string>\", line 3, in <module>\n"
                                 "  File \"<string>\", line 2, in light\n"
                                 "ValueError: out of oil\n");
    try {
        // The first call cleared the error, so a second one has nothing to tell and throws.
        pythonException();
        FAIL();
    } catch (const std::runtime_error& error) {
        EXPECT_STREQ(error.what(), "Method processException() was called without exception");
    }
}

} // namespace
