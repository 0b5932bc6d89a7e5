#pragma once

#include "core/StopWatch.h"
#include "platform/engine/scene/Layer.h"
#include "platform/engine/scene/Scene.h"

namespace zu {

/// A layer whose content the first finger drags sideways, between two limits. Released, it coasts and slows down.
///
/// After a long drag the layer counts as sliding until it is slow again, so that buttons can ignore the tap that ends a
/// slide; the temporary value "select_sliding" tells the same to others. A touch may reach the handlers twice, through
/// the layer and through a menu. The layer drops its content when it leaves the scene, and is not shown again.
class SlidableScene : public pelio2d::Layer {
public:
    static pelio2d::Scene* scene();
    bool init() override;

    pelio2d::Node& getContentNode() const { return *contentNode; }
    /// Both in whole points, up to 65535. Content that is narrower than the screen is shown at its right edge.
    void setContentWidth(float width);
    /// The largest x of the content node.
    void setLeftLimit(float x);
    bool hasLeft() const { return left; }

    void onEnter() override;
    void onExit() override;
    void update(float seconds) override;
    void onTouchesBegan(const pelio2d::Touches& touches, pelio2d::Event& event) override;
    void onTouchesMoved(const pelio2d::Touches& touches, pelio2d::Event& event) override;
    void onTouchesEnded(const pelio2d::Touches& touches, pelio2d::Event& event) override;
    void onTouchesCancelled(const pelio2d::Touches& touches, pelio2d::Event& event) override
    {
        onTouchesEnded(touches, event);
    }
    void checkBounds();

protected:
    /// A new scene that holds this layer.
    pelio2d::Scene* wrapInScene();

    /// The fixed node lies above the content and does not slide.
    pelio2d::Ref<pelio2d::Node> contentNode, fixedNode;
    bool coasting = false, sliding = false;

private:
    void coast(float seconds);
    void setSliding(bool on);

    uint16_t contentWidth = 0, leftLimit = 0;
    bool dragging = false, left = false;
    pelio2d::Vec2 touchStart, lastTouch;
    float contentStartX = 0, lastSampleX = 0, releaseVelocity = 0;
    double coastSeconds = 0;
    int lastSampleTime = 0;
    StopWatch dragTime;
};

/// The base of the level selection with loaders, which slides in just the same way.
using SlidableScene2 = SlidableScene;

} // namespace zu
