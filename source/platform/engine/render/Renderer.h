#pragma once

#include "platform/engine/base/Colour.h"
#include "platform/engine/base/Geometry.h"
#include "platform/engine/base/Mat4.h"
#include "platform/engine/render/RenderCommand.h"

#include <functional>
#include <memory>
#include <vector>

namespace pelio2d {

class QuadBatch;
class RenderTexture;

/// Queues what a visit wants drawn, then draws it: lowest global z first, equal ones in order of queuing.
///
/// The queue is a tree: all that is queued between a render texture's `begin` and `end` is one entry of the queue
/// around it, and sorted by itself. A renderer may be made before there is a GL context.
class Renderer {
public:
    Renderer();
    ~Renderer();

    /// Quads are taken as they are now, so a node that is visited twice is drawn in both places. Of other commands the
    /// pointer is kept until the frame is drawn. A command queued twice runs twice.
    void add(RenderCommand* command);

    /// One frame, for the director: clears the surface, lets `visit` queue, and draws. The viewport is in pixels and
    /// may begin outside the surface.
    void drawFrame(const Rect& viewport, const Mat4& projection, const std::function<void()>& visit);

    /// What programs get as `pelio_projection`: the frame's, or that of the render texture being drawn.
    static const Mat4& projection();

private:
    friend class RenderTexture;
    struct Entry;
    struct Queue;

    /// Between the two all commands go to the texture. Closed outside a visit, it is drawn at once.
    void openTexture(RenderTexture& target, const FloatColour* clear);
    void closeTexture();

    std::unique_ptr<Queue> freshQueue();
    void run(Queue& queue);
    void runTexture(Queue& queue);

    std::unique_ptr<QuadBatch> _batch;
    /// The frame's queue, then those of the textures that are open, one inside the other.
    std::vector<std::unique_ptr<Queue>> _open;
    std::vector<std::unique_ptr<Queue>> _spare;
    bool _visiting = false;
};

} // namespace pelio2d
