/*
 * Offers the media elements to scripts as classes based on Element, with methods of their own for
 * Spine and Pelio. The free function GetRectangle becomes a method of Spine by taking the element
 * as its first argument.
 */
#include "document/media/ElementCamera.h"
#include "document/media/ElementDud.h"
#include "document/media/ElementPelio.h"
#include "document/media/ElementSound.h"
#include "document/media/ElementSpine.h"
#include "document/media/ElementSpineTrack.h"
#include "scripting/document/ElementInterface.h"
#include "scripting/nodes/NodeObject.h"

#include <boost/python/list.hpp>
#include <boost/python/return_value_policy.hpp>

namespace Folio::Core::Python {

namespace {

/// [left, top, width, height], or None.
boost::python::object GetRectangle(ElementSpine& spine, const char* name)
{
    Vector2f position, size;
    // A script's None arrives as a null name. The vectors are read only after the lookup
    // succeeded.
    if (!name || !spine.GetRectangle(name, position, size))
        return {};
    boost::python::list sides;
    // Size follows position, not the far corner: (10, 20) and (30, 40) give [10.0, 20.0, 30.0,
    // 40.0], with the right edge at 40.
    for (const float side : {position.x, position.y, size.x, size.y})
        sides.append(side);
    return sides;
}

} // namespace

void ElementInterface::RegisterMedia()
{
    RegisterElementClass<ElementDud, Element>("Dud");
    RegisterElementClass<ElementCamera, Element>("Camera");
    RegisterElementClass<ElementSound, Element>("Sound");
    RegisterElementClass<ElementSpine, Element>("Spine").def("GetRectangle", &GetRectangle);
    RegisterElementClass<ElementSpineTrack, Element>("SpineTrack");
    RegisterElementClass<ElementPelio, Element>("Pelio")
        .def("SetNode", &ElementPelio::SetNode)
        .def("GetNode", &ElementPelio::GetNode, boost::python::return_value_policy<pypelio::return_by_intrusive_ptr>());
}

} // namespace Folio::Core::Python
