#pragma once

#include "platform/engine/scene/Node.h"

#include <boost/python/class.hpp>

/// How scripts hold nodes of the scene.
///
/// A script object owns one reference of its node, or none where the node only lends itself. Its class is the most
/// derived registered one that the node belongs to, whatever the called function promised: a child that is a document
/// arrives with the members of documents.
namespace pypelio {

/// A new script object, or None for null.
PyObject* ownNode(pelio2d::Node* node);
PyObject* lendNode(pelio2d::Node* node);

using NodeTest = bool (*)(const pelio2d::Node& node);
void addNodeClass(boost::python::type_info type, NodeTest belongs);

/// Registers a class of nodes, after its base.
template <class T, class Base>
auto nodeClass(const char* name)
{
    addNodeClass(boost::python::type_id<T>(),
                 [](const pelio2d::Node& node) { return dynamic_cast<const T*>(&node) != nullptr; });
    return boost::python::class_<T, boost::python::bases<Base>, boost::noncopyable>(name, boost::python::no_init);
}

template <PyObject* (*wrap)(pelio2d::Node*)>
struct ReturnNode {
    template <class Result>
    struct apply {
        struct type {
            bool convertible() const { return true; }
            PyObject* operator()(Result node) const
            {
                return wrap(const_cast<pelio2d::Node*>(static_cast<const pelio2d::Node*>(node)));
            }
            const PyTypeObject* get_pytype() const { return nullptr; }
        };
    };
};

/// For `boost::python::return_value_policy`, around any pointer to a node.
using return_by_intrusive_ptr = ReturnNode<ownNode>;
using return_without_ownership = ReturnNode<lendNode>;

} // namespace pypelio
