#pragma once

#include "platform/engine/actions/Action.h"
#include "platform/engine/scene/SceneTransition.h"

namespace pelio2d {

/// The incoming scene pushes the outgoing one out to the right, slowing down.
///
/// Offered to other books; the sample book doesn't use it.
class SlideInFromLeft : public SceneTransition {
public:
    /// Places the scenes at the start.
    virtual void initScenes();
    /// The move of each scene.
    virtual IntervalAction* action();

    void onEnter() override;
    void onExit() override;

protected:
    /// Keeps a gap between the scenes from showing.
    static constexpr float overlap = 0.5f;
    /// How far both scenes move to the right.
    virtual float distance() const;
};

} // namespace pelio2d
