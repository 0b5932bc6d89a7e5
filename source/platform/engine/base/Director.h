#pragma once

#include "platform/engine/base/FrameLoop.h"
#include "platform/engine/base/Mat4.h"
#include "platform/engine/base/Ref.h"
#include "platform/engine/base/WeakRef.h"

#include <cstdint>
#include <functional>
#include <memory>
#include <string>

namespace pelio2d {

class EventDispatcher;
class Node;
class Renderer;
class Scene;
class Scheduler;
class View;

/// Runs the frames, and holds what they all share.
///
/// One frame, in this order: a pending scene change; functions that other threads handed over; actions;
/// service updates; per-frame updates and timed calls; the visit of the scene, which only queues drawing;
/// the renderer; the swap; the emptying of the pool. Without a view a frame draws nothing and does the rest.
///
/// Everything but `runOnGlThread` belongs to the GL thread.
class Director final : public FrameLoop {
public:
    /// Also before there is a view. Never destroyed.
    static Director& shared();

    /// Both take effect at the start of the next frame; the last call wins.
    void runWithScene(Scene* scene);
    void replaceScene(Scene* scene);
    /// May be null, may be a transition.
    Scene* runningScene() const;
    /// Waits for the next frame; null when no change is due.
    Scene* nextScene() const;
    /// Whether the scene now being replaced gets a clean-up.
    bool cleansReplacedScene() const;
    /// After this frame the running scene leaves, everything is released, and the host is told to quit.
    void end();

    /// Scheduler and actions stand still. Touches, drawing, services and handed-over functions go on.
    void pause();
    void resume();
    bool isPaused() const;
    /// Sets the scheduler aside and installs a fresh one: all that was made before stands still, what is made
    /// afterwards lives. Pauses are counted: the last resume puts the scheduler back.
    void pauseMainScheduler();
    void resumeMainScheduler();

    /// The one in force. Whoever joins it and is no node keeps a reference, to leave the same one again.
    Scheduler& scheduler() const;
    /// Stepped in every frame, whatever is paused.
    Scheduler& services() const;
    /// Thread-safe. Runs before the next frame's actions, also while paused.
    void runOnGlThread(std::function<void()> function);
    /// The same for an object that may be gone by then: the call is dropped if it is, and else gets the object, which
    /// stays alive meanwhile. Make the weak reference before the worker starts.
    template <class T, class Function>
    void runOnGlThread(WeakRef<T> owner, Function function)
    {
        runOnGlThread([owner = std::move(owner), function = std::move(function)]() mutable {
            if (const Ref<T> alive = owner.lock())
                function(*alive);
        });
    }

    /// Null before start-up and after the end. What owns GL names and dies without a view leaves GL alone.
    View* view() const;
    void setView(std::unique_ptr<View> view);
    Renderer& renderer() const;
    EventDispatcher& events() const;

    Rect visibleArea() const;
    /// The design size.
    Size windowSize() const;
    /// Pixels per content unit of textures.
    float contentScale() const;
    void setContentScale(float factor);
    /// World to clip space, the camera of the running scene counted in.
    Mat4 projection() const;

    /// The model-view stack. On entry to a node's `visit` its top is the parent's transform, inside `draw` the node's
    /// own.
    void pushMatrix();
    void loadMatrix(const Mat4& matrix);
    void popMatrix();
    const Mat4& matrix() const;

    void runFrame() override;
    void setAnimationInterval(double seconds) override;
    double animationInterval() const;
    void startLoop() override;
    /// Frames do nothing until the loop starts again; the first one after that counts no time.
    void stopLoop() override;
    bool isLoopRunning() const;
    /// Every frame counts exactly so long, whatever the clock says. 0 gives the clock back.
    void setFixedStep(double seconds);
    /// Counts the frames that have begun.
    uint64_t frameNumber() const;
    /// True from the visit of the scene to the end of its drawing.
    bool isDrawing() const;

private:
    Director();
    ~Director() override;

    struct State;
    std::unique_ptr<State> state;
};

} // namespace pelio2d
