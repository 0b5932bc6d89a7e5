#pragma once

#include "platform/engine/scene/SlideInFromLeft.h"
#include "screens/book/GridNode.h"

/// Changes scenes like a page: forward the outgoing scene turns away, back the incoming one turns in over it.
class TransitionPageTurn : public pelio2d::SceneTransition {
public:
    /// Raises what `GridNode::create` raises.
    static TransitionPageTurn* create(float seconds, pelio2d::Scene* scene, bool back);
    using SceneTransition::initWithDuration;
    [[nodiscard]] bool initWithDuration(float seconds, pelio2d::Scene* scene, bool back);

    void sceneOrder() override { incomingOnTop = back; }
    void finished();

    void onEnter() override;
    void onExit() override;
    void draw(pelio2d::Renderer& renderer, const pelio2d::Mat4& transform, uint32_t flags) override;

private:
    TransitionPageTurn();

    /// No child, so the transition enters, draws and exits it.
    const pelio2d::Ref<GridNode> grid;
    bool back = false, isFinished = false;
};

/// Slides by the visible width, not the window's. The direction is 1 from the left and -1 from the right.
///
/// Offered to other books; the sample book doesn't use it.
template <int direction>
class TransitionSlideIn : public pelio2d::SlideInFromLeft {
public:
    static TransitionSlideIn* create(float seconds, pelio2d::Scene* scene)
    {
        auto* transition = pelio2d::pooled(new TransitionSlideIn);
        return transition->initWithDuration(seconds, scene) ? transition : nullptr;
    }

protected:
    float distance() const override;
};

using TransitionSlideInL = TransitionSlideIn<1>;
using TransitionSlideInR = TransitionSlideIn<-1>;
