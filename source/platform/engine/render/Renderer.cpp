/*
 * Queues what the scene wants drawn, sorts it by globalZ and draws it through one shared batch.
 * The visit in drawFrame fills the lowest queue of _open, which is then swapped for a fresh one
 * and run. A texture opened in between puts its own queue on top, which takes the commands until
 * closeTexture either hands it to the queue below as a single entry or runs it at once. Queues
 * that have run are emptied and wait in _spare for their next use.
 */
#include "platform/engine/render/Renderer.h"

#include "platform/engine/base/Callback.h"
#include "platform/engine/render/DrawTarget.h"
#include "platform/engine/render/GlRecord.h"
#include "platform/engine/render/QuadBatch.h"
#include "platform/engine/render/RenderTexture.h"

#include <algorithm>
#include <optional>

namespace pelio2d {

namespace {

// The matrix is stored column by column, with the shift in m[12] to m[14]. It must be affine,
// since no w is worked out.
inline void place(Vertex& to, const Vertex& from, const float* m)
{
    const Vec3& p = from.position;
    to.position = {m[0] * p.x + m[4] * p.y + m[8] * p.z + m[12], m[1] * p.x + m[5] * p.y + m[9] * p.z + m[13],
                   m[2] * p.x + m[6] * p.y + m[10] * p.z + m[14]};
    to.colour = from.colour;
    to.texCoord = from.texCoord;
}

} // namespace

/// A run of quads that look alike, or a function, or everything that goes to one texture.
struct Renderer::Entry {
    float globalZ = 0;
    QuadLook look;
    // Indices into the quads of the queue, so sorting moves entries and leaves the quads in place.
    // They are equal for functions and textures, which is how run tells those from quads.
    size_t begin = 0, end = 0;
    const FunctionCommand* function = nullptr;
    std::unique_ptr<Queue> texture;
};

struct Renderer::Queue {
    std::vector<Entry> entries;
    std::vector<Quad> quads;
    bool sorted = true;
    Ref<RenderTexture> target;
    std::optional<FloatColour> clear;

    // The reference holds until the next entry is added, which may move the vector.
    Entry& add(float globalZ)
    {
        sorted = sorted && (entries.empty() || entries.back().globalZ <= globalZ);
        entries.emplace_back().globalZ = globalZ;
        return entries.back();
    }

    void add(const QuadCommand& command)
    {
        if (!command.count())
            return;
        Entry* run = entries.empty() ? nullptr : &entries.back();
        // Only the last entry can grow, so joining never changes the order of drawing.
        if (!run || run->begin == run->end || !(run->look == command.look()) || run->globalZ != command.globalZ()) {
            run = &add(command.globalZ());
            run->look = command.look();
            run->begin = run->end = quads.size();
        }
        run->end += command.count();

        const float* matrix = command.transform().m;
        for (const Quad *quad = command.quads(), *end = quad + command.count(); quad != end; ++quad) {
            Quad& placed = quads.emplace_back();
            place(placed.topLeft, quad->topLeft, matrix);
            place(placed.bottomLeft, quad->bottomLeft, matrix);
            place(placed.topRight, quad->topRight, matrix);
            place(placed.bottomRight, quad->bottomRight, matrix);
        }
    }
};

Renderer::Renderer() : _batch(std::make_unique<QuadBatch>())
{
    _open.push_back(freshQueue());
}

// Defined here, where Queue is a complete type, as its deletion through unique_ptr needs.
Renderer::~Renderer() = default;

const Mat4& Renderer::projection()
{
    return DrawTarget::projection();
}

void Renderer::add(RenderCommand* command)
{
    Queue& queue = *_open.back();
    if (command->kind() == RenderCommand::Kind::Quads)
        queue.add(static_cast<const QuadCommand&>(*command));
    else
        queue.add(command->globalZ()).function = static_cast<const FunctionCommand*>(command);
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
    // From here on, an outermost texture that a command opens and closes is drawn at once.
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
    // The texture takes its place at globalZ 0 in the queue below; the values of its own commands
    // count just among themselves.
    if (_visiting || _open.size() > 1) {
        _open.back()->add(0).texture = std::move(queue);
        return;
    }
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
    // Stable, so that entries with equal globalZ keep the order in which they were queued.
    if (!queue.sorted)
        std::stable_sort(queue.entries.begin(), queue.entries.end(),
                         [](const Entry& a, const Entry& b) { return a.globalZ < b.globalZ; });

    for (Entry& entry : queue.entries) {
        if (entry.begin != entry.end) {
            _batch->add(entry.look, &queue.quads[entry.begin], entry.end - entry.begin);
            continue;
        }
        // The quads gathered so far belong beneath what follows, and in the framebuffer that is
        // bound now.
        _batch->flush();
        if (entry.function) {
            guarded("A drawing command", entry.function->function);
        } else {
            runTexture(*entry.texture);
            _spare.push_back(std::move(entry.texture));
        }
    }
    // This cannot wait for the caller: runTexture leaves its guard right after, and the quads
    // would land in the outer target.
    _batch->flush();

    queue.entries.clear();
    queue.quads.clear();
    queue.sorted = true;
}

void Renderer::runTexture(Queue& queue)
{
    {
        DrawTarget::Guard outside;
        queue.target->enter(queue.clear ? &*queue.clear : nullptr);
        run(queue);
    }
    // A spare queue must come back blank, or a later openTexture without a colour would clear with
    // this one. Letting go of the target also ends the hold on the render texture.
    queue.target = nullptr;
    queue.clear.reset();
}

} // namespace pelio2d
