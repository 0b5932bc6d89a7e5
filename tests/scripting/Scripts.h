#pragma once

#include "scripting/GILGuard.h"
#include "scripting/Modules.h"
#include "scripting/PythonException.h"

#include <boost/python/dict.hpp>
#include <boost/python/exec.hpp>
#include <boost/python/extract.hpp>
#include <boost/python/import.hpp>
#include <boost/python/str.hpp>

#include <gtest/gtest.h>

#include <string>

/// The interpreter's lock, and a namespace from which the script modules can be imported.
class ScriptNames {
protected:
    ScriptNames()
    {
        static const bool initialised =
            (initpelio2d(), init_foliocore(), init_foliocontrols(), initassetimport(), !PyErr_Occurred());
        EXPECT_TRUE(initialised);
        names["__builtins__"] = boost::python::import("__builtin__");
    }
    ~ScriptNames() { forget(); }

    void forget()
    {
        names.clear();
        PyGC_Collect();
    }

    /// Runs statements. The result is the error's own first line, or nothing.
    std::string run(const std::string& code)
    {
        return guarded([&] {
            boost::python::exec(code.c_str(), names);
            return std::string();
        });
    }

    /// The value of an expression as text, or the error's own first line.
    std::string value(const std::string& expression)
    {
        return guarded([&] {
            const boost::python::str text(boost::python::eval(expression.c_str(), names));
            return std::string(boost::python::extract<std::string>(text));
        });
    }

private:
    // First, so that everything else is gone when the lock goes.
    GILGuard lock;

protected:
    boost::python::dict names;

private:
    template <class Action>
    static std::string guarded(Action action)
    {
        try {
            return action();
        } catch (const boost::python::error_already_set&) {
            const std::string text = "\n" + pythonException();
            size_t begin = text.rfind("\n  File ");
            begin = begin == std::string::npos ? 0 : begin;
            do
                begin = text.find('\n', begin) + 1;
            while (text[begin] == ' ');
            return text.substr(begin, text.find('\n', begin) - begin);
        }
    }
};

class Scripts : public testing::Test, protected ScriptNames {};
