#include <boost/python.hpp>
#include <gtest/gtest.h>

// The bindings are built by our own set-up; a wrong interpreter or a wrong language level shows here first.
TEST(Interpreter, AnswersThroughTheBindings)
{
    Py_NoSiteFlag = 1;
    Py_Initialize();
    boost::python::dict names;
    names["__builtins__"] = boost::python::import("__builtin__");
    boost::python::exec("answer = 7 / 2", names);
    EXPECT_EQ(boost::python::extract<int>(names["answer"]), 3);
}
