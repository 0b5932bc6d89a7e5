#include "scripting/nodes/NodeObject.h"

#include "platform/engine/base/WeakRef.h"
#include "scripting/HeldObject.h"

#include <boost/python/object/inheritance.hpp>
#include <boost/python/object/make_instance.hpp>

#include <vector>

namespace python = boost::python;
using pelio2d::Node;

namespace pypelio {
namespace {

struct NodeClass {
    python::type_info type;
    NodeTest belongs;
};
/// Never destroyed: scripts may run as long as the interpreter lives.
std::vector<NodeClass>& nodeClasses()
{
    static auto& classes = *new std::vector<NodeClass>;
    return classes;
}

struct OwnedNode {
    explicit OwnedNode(Node* node) : node(node) {}
    Node* get() const { return node; }
    pelio2d::Ref<Node> node;
    tessel::python::HeldObject held;
};

struct LentNode {
    explicit LentNode(Node* node) : node(node) {}
    Node* get() const { return node.lock().get(); }
    pelio2d::WeakRef<Node> node;
};

template <class Pointer>
class NodeHolder : public python::instance_holder {
public:
    explicit NodeHolder(Node* node) : pointer(node) {}

private:
    void* holds(python::type_info wanted, bool) override
    {
        // A lent node that has gone matches no signature, which the script hears as an error.
        Node* node = pointer.get();
        if (!node)
            return nullptr;
        const python::type_info own = python::type_id<Node>();
        return wanted == own ? node : python::objects::find_dynamic_type(node, own, wanted);
    }

    Pointer pointer;
};

template <class Holder>
struct MakeNodeObject : python::objects::make_instance_impl<Node, Holder, MakeNodeObject<Holder>> {
    // Bases are registered first, so the last match is the most derived.
    static PyTypeObject* get_class_object(Node* node)
    {
        for (auto entry = nodeClasses().rbegin(); entry != nodeClasses().rend(); ++entry)
            if (entry->belongs(*node))
                return python::converter::registry::lookup(entry->type).get_class_object();
        return nullptr;
    }
    static Holder* construct(void* storage, PyObject*, Node* node) { return new (storage) Holder(node); }
};

template <class Pointer>
PyObject* makeObject(Node* node)
{
    return node ? MakeNodeObject<NodeHolder<Pointer>>::execute(node) : python::incref(Py_None);
}

} // namespace

void addNodeClass(python::type_info type, NodeTest belongs)
{
    nodeClasses().push_back({type, belongs});
}

PyObject* ownNode(Node* node)
{
    return makeObject<OwnedNode>(node);
}

PyObject* lendNode(Node* node)
{
    return makeObject<LentNode>(node);
}

} // namespace pypelio
