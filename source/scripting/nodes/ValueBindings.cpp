#include "scripting/nodes/ValueBindings.h"

#include "platform/engine/base/Colour.h"
#include "platform/engine/base/Geometry.h"

#include <boost/python/class.hpp>
#include <boost/python/operators.hpp>
#include <boost/python/return_by_value.hpp>
#include <boost/python/return_value_policy.hpp>

namespace python = boost::python;
using namespace pelio2d;

namespace pypelio {

void bindValues()
{
    using python::self;

    python::class_<Size>("Size")
        .def(python::init<float, float>())
        .def(python::init<Vec2>())
        .def_readwrite("width", &Size::width)
        .def_readwrite("height", &Size::height)
        .def(self + self)
        .def(self - self)
        .def(self * float())
        .def(self / float());

    using Channel = uint8_t;
    python::class_<ByteColour>("ByteColour")
        .def(python::init<Channel, Channel, Channel, Channel>())
        .def_readwrite("r", &ByteColour::r)
        .def_readwrite("g", &ByteColour::g)
        .def_readwrite("b", &ByteColour::b)
        .def_readwrite("a", &ByteColour::a);

    const python::return_value_policy<python::return_by_value> copied;
    python::class_<Rect> rect("Rect");
    rect.def(python::init<float, float, float, float>())
        .add_property("origin", python::make_getter(&Rect::origin, copied), python::make_setter(&Rect::origin))
        .def_readwrite("size", &Rect::size)
        .def("setRect", &Rect::setRect)
        .def("getMinX", &Rect::getMinX)
        .def("getMidX", &Rect::getMidX)
        .def("getMaxX", &Rect::getMaxX)
        .def("getMinY", &Rect::getMinY)
        .def("getMidY", &Rect::getMidY)
        .def("getMaxY", &Rect::getMaxY)
        .def("equals", &Rect::equals)
        .def("containsPoint", &Rect::containsPoint)
        .def("intersectsRect", &Rect::intersectsRect)
        .def("intersectsCircle", &Rect::intersectsCircle)
        .def("unionWithRect", &Rect::unionWithRect)
        .def("merge", &Rect::merge);
    rect.add_static_property("ZERO", python::make_getter(&Rect::ZERO, copied));
}

} // namespace pypelio
