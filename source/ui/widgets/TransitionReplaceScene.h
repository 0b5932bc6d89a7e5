#pragma once

#include "platform/engine/scene/SceneTransition.h"

namespace zu {

/// Changes scenes after a delay, without any effect. The outgoing scene stays on the screen and can be touched until
/// then; the incoming one enters only when it shows.
class TransitionReplaceScene : public pelio2d::SceneTransition {
public:
    /// Null without a scene.
    static TransitionReplaceScene* create(float seconds, pelio2d::Scene* incoming);

    void onEnter() override;
    void onExit() override;

    /// Shows the incoming scene and lets it enter.
    void callback();
    /// Puts both scenes in their plain places; `setNewScene` follows in the next frame.
    void finish() override;
    void setNewScene(float seconds);
};

} // namespace zu
