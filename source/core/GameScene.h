#pragma once

#include "core/Services.h"
#include "platform/engine/scene/Layer.h"

namespace zu {

/// Base of play scenes: while one is running, the play time of the day runs, and when it is up the child goes back
/// to the main menu.
///
/// Pausing the scene stops only the check. The time goes on, and so do its actions and other scheduled work.
class GameScene : public pelio2d::Layer {
public:
    /// Runs `first` before the child goes back. Holds until the scene enters the stage again.
    void updateCallback(Callback first);

    void onEnter() override;
    void onEnterTransitionDidFinish() override;
    void onExit() override;
    void pause() override;
    void resume() override;
    void update(float seconds) override;

private:
    Callback timeOut;
};

} // namespace zu
