/*
 * Collects drawing commands in queues while the scene is visited, then sorts each queue by global
 * z and runs it. The open queues form a stack: the bottom one belongs to the frame, those above it
 * to render textures, and a texture closed during the visit becomes one entry of the queue below.
 * Running a queue gathers neighbouring quads into a batch, which is flushed before anything else
 * draws. Queues that have run are emptied and kept as spares for the next use.
 */
#include "platform/engine/Renderer.h"

#include "platform/engine/Callback.h"
#include "platform/engine/DrawTarget.h"
#include "platform/engine/GlRecord.h"
#include "platform/engine/QuadBatch.h"
#include "platform/engine/RenderTexture.h"

#include <algorithm>
#include <optional>

namespace pelio2d {

/// A command, or everything that goes to one texture.
struct Renderer::Entry {
    float globalZ;
    RenderCommand* command;
    std::unique_ptr<Queue> texture;
};

struct Renderer::Queue {
    std::vector<Entry> entries;
    bool sorted = true;
    Ref<RenderTexture> target;
    std::optional<FloatColour> clear;

    void add(Entry entry)
    {
        // With z values 0, 0, 1 the queue still counts as sorted and needs no sort; a following
        // 0.5 clears the flag until the queue has run.
        sorted = sorted && (entries.empty() || entries.back().globalZ <= entry.globalZ);
        entries.push_back(std::move(entry));
    }
};

Renderer::Renderer() : _batch(std::make_unique<QuadBatch>())
{
    _open.push_back(freshQueue());
}

Renderer::~Renderer() = default;

const Mat4& Renderer::projection()
{
    return DrawTarget::projection();
}

void Renderer::add(RenderCommand* command)
{
    _open.back()->add({command->globalZ(), command, nullptr});
}

void Renderer::drawFrame(const Rect& viewport, const Mat4& projection, const std::function<void()>& visit)
{
    GlRecord::shared().forget();
    DrawTarget::begin(viewport, projection);
    static constexpr FloatColour black{0, 0, 0, 1};
    DrawTarget::clear(&black);

    _visiting = true;
    guarded("The visit of the scene", visit);
    // What an exception left open.
    while (_open.size() > 1)
        closeTexture();
    _visiting = false;

    // Commands may queue others, which belong to the next frame.
    std::unique_ptr<Queue> frame = std::exchange(_open.front(), freshQueue());
    run(*frame);
    _spare.push_back(std::move(frame));
}

void Renderer::openTexture(RenderTexture& target, const FloatColour* clear)
{
    _open.push_back(freshQueue());
    _open.back()->target = &target;
    if (clear)
        _open.back()->clear = *clear;
}

void Renderer::closeTexture()
{
    if (!PELIO_CHECK(_open.size() > 1))
        return;
    std::unique_ptr<Queue> queue = std::move(_open.back());
    _open.pop_back();
    if (_visiting || _open.size() > 1) {
        // The texture gets global z 0, so it is filled before entries of a higher z and in the
        // order of closing among those at 0.
        _open.back()->add({0, nullptr, std::move(queue)});
        return;
    }
    // Outside a visit, with no other texture open, there is no queue that would run soon, so the
    // texture is drawn at once.
    runTexture(*queue);
    _spare.push_back(std::move(queue));
}

std::unique_ptr<Renderer::Queue> Renderer::freshQueue()
{
    if (_spare.empty())
        return std::make_unique<Queue>();
    std::unique_ptr<Queue> queue = std::move(_spare.back());
    _spare.pop_back();
    return queue;
}

void Renderer::run(Queue& queue)
{
    // The sort must be stable: commands of equal z keep the order in which the scene was visited.
    if (!queue.sorted)
        std::stable_sort(queue.entries.begin(), queue.entries.end(),
                         [](const Entry& a, const Entry& b) { return a.globalZ < b.globalZ; });

    for (Entry& entry : queue.entries) {
        if (entry.command && entry.command->kind() == RenderCommand::Kind::Quads) {
            _batch->add(static_cast<const QuadCommand&>(*entry.command));
            continue;
        }
        // Quads gathered so far come earlier in the order, so they are drawn first. It also leaves
        // the shared batch empty for the nested run of a texture.
        _batch->flush();
        if (entry.command) {
            guarded("A drawing command", static_cast<FunctionCommand&>(*entry.command).function);
        } else {
            runTexture(*entry.texture);
            _spare.push_back(std::move(entry.texture));
        }
    }
    _batch->flush();

    queue.entries.clear();
    queue.sorted = true;
}

void Renderer::runTexture(Queue& queue)
{
    {
        // The inner block ends the guard before the queue lets go of its texture below.
        DrawTarget::Guard outside;
        queue.target->enter(queue.clear ? &*queue.clear : nullptr);
        run(queue);
    }
    queue.target = nullptr;
    queue.clear.reset();
}

} // namespace pelio2d
