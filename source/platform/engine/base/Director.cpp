/*
 * Runs the frame loop and owns what it works on: view, renderer, events, schedulers, scenes and
 * matrices. A frame changes the scene, runs functions from other threads, steps the time, draws
 * and then empties the object pool. A new scene or the end is only noted when asked for and takes
 * effect at its place in the frame, so running code does not lose its scene in the middle. A lock
 * guards only the functions handed over; the rest belongs to the GL thread.
 */
#include "platform/engine/base/Director.h"

#include "platform/engine/base/Application.h"
#include "platform/engine/base/Callback.h"
#include "platform/engine/base/GlThread.h"
#include "platform/engine/base/Scheduler.h"
#include "platform/engine/base/View.h"
#include "platform/engine/input/EventDispatcher.h"
#include "platform/engine/render/Renderer.h"
#include "platform/engine/render/ScreenCapture.h"
#include "platform/engine/render/TextureCache.h"
#include "platform/engine/scene/Scene.h"
#include "platform/engine/scene/SceneTransition.h"

#include <algorithm>
#include <chrono>
#include <mutex>
#include <vector>

namespace pelio2d {

namespace {

using Clock = std::chrono::steady_clock;
using Schedulers = std::vector<Ref<Scheduler>>;

Ref<Scheduler> freshScheduler()
{
    return Ref<Scheduler>::adopt(new Scheduler);
}

} // namespace

struct Director::State {
    std::unique_ptr<View> view;
    Renderer renderer;
    EventDispatcher events;

    Ref<Scene> running;
    Ref<Scene> next;
    bool cleansReplaced = false;
    bool ending = false;

    // The first is in force. The others were, during a pause of the main scheduler, and nodes still live by them.
    Schedulers schedulers{freshScheduler()};
    Schedulers setAside;
    // Pauses nest; only the first and the last of them change the schedulers.
    int mainSchedulerPauses = 0;
    // Stepped also while the director is paused.
    Ref<Scheduler> services = freshScheduler();
    bool paused = false;

    std::mutex handedOverLock;
    std::vector<std::function<void()>> handedOver;

    // Never empty: it begins with the identity, and popMatrix keeps the last one.
    std::vector<Mat4> matrices{Mat4::identity};
    float contentScale = 1;

    bool looping = true;
    double interval = 1 / 60.;
    // Above 0 it replaces the measured time.
    double fixedStep = 0;
    Clock::time_point lastFrame;
    // Makes the next frame count no time, at the beginning and after the loop has stood still.
    bool timeStoodStill = true;
    uint64_t frame = 0;
    bool drawing = false;

    void changeScene();
    static void endTransition(Ref<Scene>& scene);
    static void retire(const Ref<Scene>& scene);
    std::vector<std::function<void()>> takeHandedOver();
    void runHandedOver();
    void stepTime(double seconds);
    void step(void (Scheduler::*phase)(double), double seconds);
    void dropUnusedSchedulers();
    void draw(Director& director);
    void finish();
    void releaseAll();
    double passedTime();
};

Director& Director::shared()
{
    // Never deleted, so it can still be reached while static objects are destroyed at exit.
    static Director& director = *new Director;
    return director;
}

Director::Director() : state(new State) {}

Director::~Director() = default;

void Director::runWithScene(Scene* scene)
{
    state->next = scene;
    state->cleansReplaced = state->running;
}

void Director::replaceScene(Scene* scene)
{
    // Until the next frame begins, a later request takes the place of an earlier one.
    state->next = scene;
    state->cleansReplaced = true;
}

Scene* Director::runningScene() const
{
    return state->running;
}

Scene* Director::nextScene() const
{
    return state->next;
}

bool Director::cleansReplacedScene() const
{
    return state->cleansReplaced;
}

void Director::end()
{
    state->ending = true;
}

void Director::pause()
{
    state->paused = true;
}

void Director::resume()
{
    state->paused = false;
}

bool Director::isPaused() const
{
    return state->paused;
}

void Director::pauseMainScheduler()
{
    if (++state->mainSchedulerPauses > 1)
        return;
    // The list set aside is empty at this point, so the swap empties the active one and the fresh
    // scheduler becomes its first.
    state->setAside.swap(state->schedulers);
    state->schedulers.push_back(freshScheduler());
}

void Director::resumeMainScheduler()
{
    if (state->mainSchedulerPauses == 0 || --state->mainSchedulerPauses > 0)
        return;
    Schedulers& all = state->setAside;
    // The old ones go first, so the original main scheduler is in force again. With A set aside
    // and B made for the pause, the list becomes A, B, and B is stepped on for nodes that still
    // hold it.
    all.insert(all.end(), state->schedulers.begin(), state->schedulers.end());
    state->schedulers = std::exchange(all, {});
}

Scheduler& Director::scheduler() const
{
    return *state->schedulers.front();
}

Scheduler& Director::services() const
{
    return *state->services;
}

void Director::runOnGlThread(std::function<void()> function)
{
    // May be called from any thread. The function runs in the next frame that gets to
    // runHandedOver.
    const std::lock_guard lock(state->handedOverLock);
    state->handedOver.push_back(std::move(function));
}

View* Director::view() const
{
    return state->view.get();
}

void Director::setView(std::unique_ptr<View> view)
{
    state->view = std::move(view);
}

Renderer& Director::renderer() const
{
    return state->renderer;
}

EventDispatcher& Director::events() const
{
    return state->events;
}

Rect Director::visibleArea() const
{
    return state->view ? state->view->visibleArea() : Rect({}, windowSize());
}

Size Director::windowSize() const
{
    return state->view ? state->view->designSize() : View::standardDesign;
}

float Director::contentScale() const
{
    return state->contentScale;
}

void Director::setContentScale(float factor)
{
    state->contentScale = factor;
}

Mat4 Director::projection() const
{
    // The eye stands before the point in the middle of the screen. At its distance a design unit is one design unit,
    // and clip-space w is the distance.
    constexpr float distance = 665, nearest = 50, farthest = 2000;
    const Size window = windowSize();
    const Vec2 eye = state->running ? state->running->cameras().front()->getPosition() : Rect({}, window).centre();
    const float depth = nearest - farthest;
    // Columns come one after the other. For a point at z 0, half a window to the right of the eye,
    // x becomes 665 and so does w, which gives 1, the right edge. The clipping planes let through
    // z from 615 down to -1335.
    const Mat4 perspective{{2 * distance / window.width, 0, 0, 0, 0, 2 * distance / window.height, 0, 0, 0, 0,
                            (farthest + nearest) / depth, -1, 0, 0, 2 * farthest * nearest / depth, 0}};
    return perspective * Mat4::translation(-eye.x, -eye.y, -distance);
}

void Director::pushMatrix()
{
    const Mat4 top = matrix();
    state->matrices.push_back(top);
}

void Director::loadMatrix(const Mat4& matrix)
{
    state->matrices.back() = matrix;
}

void Director::popMatrix()
{
    if (PELIO_CHECK(state->matrices.size() > 1))
        state->matrices.pop_back();
}

const Mat4& Director::matrix() const
{
    return state->matrices.back();
}

void Director::setAnimationInterval(double seconds)
{
    state->interval = seconds;
}

double Director::animationInterval() const
{
    return state->interval;
}

void Director::startLoop()
{
    // Starting a loop that already runs must not swallow the time of a frame.
    if (!std::exchange(state->looping, true))
        state->timeStoodStill = true;
}

void Director::stopLoop()
{
    state->looping = false;
}

bool Director::isLoopRunning() const
{
    return state->looping;
}

void Director::setFixedStep(double seconds)
{
    state->fixedStep = seconds;
}

uint64_t Director::frameNumber() const
{
    return state->frame;
}

bool Director::isDrawing() const
{
    return state->drawing;
}

void Director::runFrame()
{
    if (!state->looping)
        return;
    GlThread::claim();
    // Counted before any callback runs, so actions started in this frame carry its number and wait
    // for the next.
    ++state->frame;
    const double seconds = state->passedTime();
    state->changeScene();
    state->runHandedOver();
    state->stepTime(seconds);
    state->draw(*this);
    Object::emptyPool();
    // After the pool is emptied, since objects in it may hold the last references to a scheduler.
    state->dropUnusedSchedulers();
    if (std::exchange(state->ending, false))
        state->finish();
}

double Director::State::passedTime()
{
    const auto now = Clock::now();
    // The clock is read in every frame, also under a fixed step, so a return to measured time does
    // not bring a leap.
    const double seconds = std::chrono::duration<double>(now - std::exchange(lastFrame, now)).count();
    const bool first = std::exchange(timeStoodStill, false);
    return fixedStep > 0 ? fixedStep : first ? 0 : seconds;
}

void Director::State::changeScene()
{
    // Taken out first, so that a scene may ask for the next one while it enters.
    const Ref<Scene> incoming = std::exchange(next, nullptr);
    if (!incoming || incoming == running)
        return;
    Ref<Scene> old = std::exchange(running, incoming);
    endTransition(old);
    const auto* transition = dynamic_cast<SceneTransition*>(incoming.get());
    // When a transition from A to B comes in, A is its outgoing scene and is not retired. When B
    // follows, the transition is retired and old becomes B, which equals the incoming scene and so
    // only enters.
    if (old != incoming && !(transition && transition->outgoingScene() == old))
        retire(old);
    incoming->enter();
}

// The scene that a transition brought in takes its place.
void Director::State::endTransition(Ref<Scene>& scene)
{
    if (const Ref<SceneTransition> transition = dynamic_cast<SceneTransition*>(scene.get())) {
        retire(transition);
        scene = transition->incomingScene();
    }
}

void Director::State::retire(const Ref<Scene>& scene)
{
    if (!scene)
        return;
    scene->leave();
    scene->cleanUp();
}

std::vector<std::function<void()>> Director::State::takeHandedOver()
{
    // The lock is held just for taking the list. The functions run without it and may hand over
    // more, which waits for the next frame.
    const std::lock_guard lock(handedOverLock);
    return std::exchange(handedOver, {});
}

void Director::State::runHandedOver()
{
    for (const auto& function : takeHandedOver())
        guarded("A function of another thread", function);
}

void Director::State::stepTime(double seconds)
{
    // Actions come before updates, so updates see the nodes where this frame's actions have put
    // them.
    step(&Scheduler::stepActions, seconds);
    services->stepActions(seconds);
    services->stepUpdates(seconds);
    step(&Scheduler::stepUpdates, seconds);
}

void Director::State::step(void (Scheduler::*phase)(double), double seconds)
{
    if (paused)
        return;
    // By value: a callback may set the main scheduler aside.
    const Schedulers stepped = schedulers;
    for (const auto& scheduler : stepped)
        (scheduler->*phase)(seconds);
}

void Director::State::dropUnusedSchedulers()
{
    // A count of 1 means that only this list holds the scheduler. The first is spared, as it is in
    // force whether or not a node uses it.
    const auto unused = [](const Ref<Scheduler>& scheduler) { return scheduler->referenceCount() == 1; };
    schedulers.erase(std::remove_if(schedulers.begin() + 1, schedulers.end(), unused), schedulers.end());
}

void Director::State::draw(Director& director)
{
    if (!view)
        return;
    // The renderer queues plain pointers to commands, so what was visited must live until the
    // queue has run.
    const Object::KeepAlive untilDrawn;
    const uint64_t first = Node::visitCount();
    drawing = true;
    renderer.drawFrame(view->viewport(), director.projection(), [&] {
        if (running)
            running->visit(renderer, Mat4::identity, 0);
    });
    drawing = false;
    events.frameDrawn(first, Node::visitCount());
    // Before the swap, after which the content of the back buffer is undefined.
    captureDrawnFrame(view->frameSize());
    view->swapBuffers();
}

void Director::State::finish()
{
    next = nullptr;
    Ref<Scene> last = std::exchange(running, nullptr);
    // If a transition is running, it is retired here and the scene it brought in by the next call.
    endTransition(last);
    retire(last);
    last = nullptr;
    // Nodes need what the application stops next, and its threads may hand over more until they have stopped.
    releaseAll();
    if (Application* application = Application::current())
        guarded("willQuit", [&] { application->willQuit(); });
    releaseAll();
    // Goes after the textures have been released, so that the view is still there for them.
    view = nullptr;
    if (Host* host = Host::current())
        host->quit();
}

void Director::State::releaseAll()
{
    // Functions still waiting are dropped without being run.
    takeHandedOver();
    setAside.clear();
    mainSchedulerPauses = 0;
    // The list must keep a first scheduler, because scheduler() hands it out without a check.
    schedulers = {freshScheduler()};
    services = freshScheduler();
    TextureCache::removeAll();
    Object::emptyPool();
}

} // namespace pelio2d
