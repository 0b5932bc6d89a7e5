#include "scripting/nodes/PointConverter.h"

#include "platform/engine/base/Geometry.h"

#include <boost/python/converter/registry.hpp>
#include <boost/python/converter/rvalue_from_python_data.hpp>
#include <boost/python/to_python_converter.hpp>
#include <boost/python/type_id.hpp>

namespace python = boost::python;
using pelio2d::Vec2;

namespace {

struct PointToPython {
    static PyObject* convert(const Vec2& point) { return Py_BuildValue("(ff)", point.x, point.y); }
};

bool isNumber(PyObject* object)
{
    return PyFloat_Check(object) || PyInt_Check(object) || PyLong_Check(object);
}

void* isPoint(PyObject* object)
{
    const bool pair = PyTuple_Check(object) && PyTuple_GET_SIZE(object) == 2;
    return pair && isNumber(PyTuple_GET_ITEM(object, 0)) && isNumber(PyTuple_GET_ITEM(object, 1)) ? object : nullptr;
}

void makePoint(PyObject* object, python::converter::rvalue_from_python_stage1_data* data)
{
    const auto part = [object](int index) { return float(PyFloat_AsDouble(PyTuple_GET_ITEM(object, index))); };
    void* storage = reinterpret_cast<python::converter::rvalue_from_python_storage<Vec2>*>(data)->storage.bytes;
    data->convertible = new (storage) Vec2(part(0), part(1));
}

} // namespace

void registerPointConverter()
{
    python::to_python_converter<Vec2, PointToPython>();
    python::converter::registry::push_back(isPoint, makePoint, python::type_id<Vec2>());
}
