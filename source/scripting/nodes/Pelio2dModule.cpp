#include "platform/engine/scene/Layer.h"
#include "platform/engine/scene/ParticleSystem.h"
#include "platform/engine/scene/Sprite.h"
#include "scripting/Modules.h"
#include "scripting/nodes/NodeObject.h"
#include "scripting/nodes/PointConverter.h"
#include "scripting/nodes/ValueBindings.h"

#include <boost/python/list.hpp>
#include <boost/python/module.hpp>
#include <boost/python/return_value_policy.hpp>

namespace python = boost::python;
using namespace pelio2d;

namespace pypelio {
namespace {

using OwnedResult = python::return_value_policy<return_by_intrusive_ptr>;
using ValueResult = python::return_value_policy<python::return_by_value>;

/// Chooses one form of an overloaded member.
template <class... Arguments>
constexpr auto form(void (Node::*member)(Arguments...))
{
    return member;
}

python::list toList(const std::vector<Ref<Node>>& nodes)
{
    python::list list;
    for (const Ref<Node>& node : nodes)
        list.append(python::object(python::handle<>(ownNode(node))));
    return list;
}

struct NodeInterface {
    static python::list getChildren(Node& node) { return toList(node.getChildren()); }
    static Node* getWeakReference(Node& node) { return &node; }
};

void bindNode()
{
    addNodeClass(python::type_id<Node>(), [](const Node&) { return true; });
    const auto cleanup = python::arg("cleanup") = true;
    python::class_<Node, boost::noncopyable>("Node", python::no_init)
        .def("getWeakReference", &NodeInterface::getWeakReference,
             python::return_value_policy<return_without_ownership>())
        .def("getParent", &Node::getParent, OwnedResult())
        .def("addChild", form<Node*>(&Node::addChild))
        .def("addChild", form<Node*, int>(&Node::addChild))
        .def("addChild", form<Node*, int, int>(&Node::addChild))
        .def("addChild", form<Node*, int, const std::string&>(&Node::addChild))
        .def("removeFromParent", &Node::removeFromParent)
        .def("removeFromParentAndCleanup", &Node::removeFromParentAndCleanup)
        .def("removeChild", &Node::removeChild, cleanup)
        .def("removeChildByTag", &Node::removeChildByTag, cleanup)
        .def("removeChildByName", &Node::removeChildByName, cleanup)
        .def("removeAllChildren", &Node::removeAllChildren)
        .def("removeAllChildrenWithCleanup", &Node::removeAllChildrenWithCleanup)
        .def("getChildren", &NodeInterface::getChildren)
        .def("getChildByTag", &Node::getChildByTag, OwnedResult())
        .def("getChildByName", &Node::getChildByName, OwnedResult())
        .def("setContentSize", &Node::setContentSize)
        .def("getContentSize", &Node::getContentSize, ValueResult())
        .def("setPosition", form<const Vec2&>(&Node::setPosition))
        .def("setPosition", form<float, float>(&Node::setPosition))
        .def("setPositionX", &Node::setPositionX)
        .def("setPositionY", &Node::setPositionY)
        .def("getPosition", &Node::getPosition, ValueResult())
        .def("getPositionX", &Node::getPositionX)
        .def("getPositionY", &Node::getPositionY)
        .def("setAnchorPoint", &Node::setAnchorPoint)
        .def("getAnchorPoint", &Node::getAnchorPoint, ValueResult())
        .def("getAnchorPointInPoints", &Node::getAnchorPointInPoints)
        .def("setVisible", &Node::setVisible)
        .def("isVisible", &Node::isVisible)
        .def("setScale", form<float>(&Node::setScale))
        .def("setScale", form<float, float>(&Node::setScale))
        .def("setScaleX", &Node::setScaleX)
        .def("setScaleY", &Node::setScaleY)
        .def("getScale", &Node::getScale)
        .def("getScaleX", &Node::getScaleX)
        .def("getScaleY", &Node::getScaleY)
        .def("setRotation", &Node::setRotation)
        .def("getRotation", &Node::getRotation)
        .def("update", &Node::update);
}

void bindFactories()
{
    nodeClass<Sprite, Node>("Sprite")
        .def("create", static_cast<Sprite* (*)(const std::string&)>(&Sprite::create), OwnedResult())
        .def("create", static_cast<Sprite* (*)(const std::string&, const Rect&)>(&Sprite::create), OwnedResult())
        .staticmethod("create");
    nodeClass<Layer, Node>("Layer").def("create", &Layer::create, OwnedResult()).staticmethod("create");
    nodeClass<ParticleSystem, Node>("ParticleSystem")
        .def("create", &ParticleSystem::create, OwnedResult())
        .staticmethod("create");
}

} // namespace
} // namespace pypelio

BOOST_PYTHON_MODULE(pelio2d)
{
    registerPointConverter();
    pypelio::bindValues();
    pypelio::bindNode();
    pypelio::bindFactories();
}
