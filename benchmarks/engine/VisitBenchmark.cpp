#include "platform/engine/base/Director.h"
#include "platform/engine/render/Renderer.h"
#include "platform/engine/scene/Node.h"

#include <benchmark/benchmark.h>

using namespace pelio2d;

/// Nodes that did not change since the last frame, in groups of a hundred. The bar is a millisecond for 10,000.
static void visitOfNodesThatDidNotChange(benchmark::State& state)
{
    const Ref<Node> root = Node::create();
    for (int i = 0; i < state.range(0) / 100; ++i) {
        Node* group = Node::create();
        group->setPosition(float(i), 10);
        root->addChild(group);
        for (int k = 1; k < 100; ++k) {
            Node* node = Node::create();
            node->setPosition(float(k), float(i));
            node->setRotation(float(k));
            group->addChild(node);
        }
    }
    Object::emptyPool();
    for (auto _ : state)
        root->visit(Director::shared().renderer(), Mat4::identity, 0);
    state.SetItemsProcessed(state.iterations() * state.range(0));
}
BENCHMARK(visitOfNodesThatDidNotChange)->Arg(10000)->Unit(benchmark::kMicrosecond);

BENCHMARK_MAIN();
