/*
 * Turns the drawing of a document into commands for the engine's renderer. During draw, the
 * document's output is gathered as operations in the current run; the painter draws them when the
 * renderer calls render for that run. A node hosted in the page queues commands of its own, so a
 * new run starts after it and the order on the screen is kept. prepareDrawing must come before all
 * this, since it makes the painter and the bottom of the transform stack.
 */
#include "document/elements/Context.h"
#include "pages/FolioGlue.h"
#include "pages/Painter.h"
#include "pages/ScriptGuard.h"
#include "platform/engine/base/Callback.h"
#include "platform/engine/base/Director.h"
#include "platform/engine/base/View.h"
#include "platform/engine/render/Renderer.h"
#include "scripting/GILGuard.h"

#include <algorithm>

using pelio2d::Mat4;
using pelio2d::Renderer;

void RML::prepareDrawing()
{
    static const auto untransformed = std::make_shared<const Mat4>();
    transformStack.push_back(untransformed);
    painter = std::make_unique<Painter>();
    setProgramState(painter->programState());
}

void RML::draw(Renderer& renderer, const Mat4&, uint32_t flags)
{
    // A script has made the page part of a node that the page shows.
    if (currentRenderer)
        return;
    if (!updatedOnce)
        update(0);
    if (!context)
        return;

    currentRenderer = &renderer;
    currentFlags = flags;
    startRun();
    currentRun->first = true;
    {
        const CurrentNode current(this);
        const GILGuard guard;
        // An error in one document must cost no other node its frame.
        guardScripts("Python error:\n", [this] { context->Render(); });
    }
    // A render that an error cut short may leave transforms on the stack; the next frame must
    // start with the bottom one alone.
    transformStack.resize(1);
    // Without a hosted node this is still the run marked first, which then both begins and ends
    // the painter's work.
    currentRun->last = true;
    currentRun = nullptr;
    currentRenderer = nullptr;
    currentFlags = 0;
}

void RML::startRun()
{
    // A run that has been drawn is filled again. The runs are held by pointer, so growing the list
    // leaves those already queued where they are.
    auto free = std::find_if(renderCommands.begin(), renderCommands.end(), [](auto& run) { return !run->queued; });
    if (free == renderCommands.end())
        free = renderCommands.insert(free, std::make_unique<RenderRun>());

    currentRun = free->get();
    currentRun->command.init(getGlobalZ(), modelView(), currentFlags);
    currentRun->command.function = [this, run = currentRun] { render(*run); };
    currentRun->size = getContentSize();
    currentRun->first = currentRun->last = false;
    currentRun->queued = true;
    // Added while still empty, to take its place ahead of whatever a hosted node queues next.
    currentRenderer->add(&currentRun->command);
}

void RML::render(RenderRun& run)
{
    if (run.first)
        painter->begin(run.command.transform(), run.size);
    else
        painter->resume();

    for (const RenderOperation& operation : run.operations)
        painter->draw(operation);

    if (run.last)
        painter->end();
    else
        painter->pause();
    run.operations.clear();
    run.queued = false;
}

void RML::addRenderOperation(RenderOperation operation)
{
    if (!PELIO_CHECK(currentRun))
        return;
    if (operation.type == RenderOperation::OP_NODE_RETURN)
        startRun();
    else
        currentRun->operations.push_back(std::move(operation));
}

void RML::pushTransform(const Folio::Core::Matrix4f& transform)
{
    auto matrix = std::make_shared<Mat4>();
    // The loop below then clears m[2], m[6] and m[14], while m[10] stays as copied.
    std::copy_n(static_cast<const float*>(transform), 16, matrix->m);
    // The document engine projects by itself and takes pages for flat, also when it looks for what a finger touches.
    // The engine's camera would bend what rises from the page a second time.
    for (int fromPage : {0, 1, 3})
        matrix->m[fromPage * 4 + 2] = 0;
    transformStack.push_back(std::move(matrix));
}

void RML::popTransform()
{
    if (PELIO_CHECK(transformStack.size() > 1))
        transformStack.pop_back();
}

Mat4 RML::getCurrentPelioTransform() const
{
    return modelView() * Mat4::translation(0, getContentSize().height);
}

void RML::setScissorRegion(int x, int y, int width, int height)
{
    pelio2d::Director& director = pelio2d::Director::shared();
    const Mat4 toWorld = director.matrix() * modelView();
    const pelio2d::Vec2 from = toWorld.transform(pelio2d::Vec2(x, y));
    // Both corners are transformed, so the size scales too: at a scale of 2 without a shift, y 10
    // and height 20 give 20 and 60, thus a height of 40.
    const pelio2d::Vec2 to = toWorld.transform(pelio2d::Vec2(x + width, y + height));
    if (director.view())
        director.view()->setScissor({from.x, from.y, to.x - from.x, to.y - from.y});
}
