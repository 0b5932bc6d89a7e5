#include "document/media/ElementCamera.h"
#include "document/media/ElementDud.h"
#include "document/media/ElementPelio.h"
#include "document/media/ElementSound.h"
#include "scripting/document/ElementInterface.h"
#include "scripting/nodes/NodeObject.h"

#include <boost/python/return_value_policy.hpp>

namespace Folio::Core::Python {

void ElementInterface::RegisterMedia()
{
    RegisterElementClass<ElementDud, Element>("Dud");
    RegisterElementClass<ElementCamera, Element>("Camera");
    RegisterElementClass<ElementSound, Element>("Sound");
    RegisterElementClass<ElementPelio, Element>("Pelio")
        .def("SetNode", &ElementPelio::SetNode)
        .def("GetNode", &ElementPelio::GetNode, boost::python::return_value_policy<pypelio::return_by_intrusive_ptr>());
}

} // namespace Folio::Core::Python
