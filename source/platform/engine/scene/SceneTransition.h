#pragma once

#include "platform/engine/scene/Scene.h"

namespace pelio2d {

/// A scene that holds two others during a change. Both are alive and entered while it runs, and both scenes'
/// touches rest. Whoever derives it runs the change and calls `finish`.
class SceneTransition : public Scene {
public:
    virtual bool initWithDuration(float seconds, Scene* incoming);
    /// Says in `incomingOnTop` which of the two is drawn last.
    virtual void sceneOrder() { incomingOnTop = true; }
    /// At the next frame the director switches to `incoming`.
    virtual void finish();

    void onEnter() override;
    void onExit() override;
    void draw(Renderer& renderer, const Mat4& transform, uint32_t flags) override;

    Scene* incomingScene() const { return incoming; }
    Scene* outgoingScene() const { return outgoing; }

protected:
    Ref<Scene> incoming;
    /// The running scene; while a transition runs, the one that it brings in; without one, a new empty scene.
    Ref<Scene> outgoing;
    float duration = 0;
    bool incomingOnTop = true;
    bool cleansOutgoing = true;
};

} // namespace pelio2d
