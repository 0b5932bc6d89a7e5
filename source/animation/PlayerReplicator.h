#pragma once

#include "animation/Player.h"

namespace DUD {

/// Shows the frames of a player a second time, without an animation of its own: live, or frozen on one frame.
///
/// Offered to other books; the sample book doesn't use it.
class PlayerReplicator : public FrameSprite {
public:
    /// Instead of a frame: follow the player.
    static constexpr uint32_t live = 0xFFFFFFFF;

    static PlayerReplicator* create(Player* player);
    bool init(Player* player);
    using Sprite::init;

    /// The player draws a frozen frame once, and then shows its own again.
    void setFrame(uint32_t frame);
    void setupShader() override;
    void updateBoundingBox() override;
    void initializeGLResources();
    void clearGLResources();

    void onExit() override;
    void update(float seconds) override;

    void applicationDidEnterBackground() override { clearGLResources(); }
    void applicationWillEnterForeground() override { _rebuildPending = true; }
    void clearGLResource() override { clearGLResources(); }
    void reinitGLResource() override { _rebuildPending = true; }

protected:
    PlayerReplicator() = default;
    ~PlayerReplicator() override = default;

private:
    void takePicture();
    void freeze();

    bool _rebuildPending = false;
    pelio2d::Ref<Player> _player;
    pelio2d::Ref<GLAPLTexture> _frameCopy;
    /// From the first exit on the quad stays where it is.
    bool _exited = false;
    /// A place in the player's timeline, and the file's frame that lies there.
    uint32_t _frozenFrame = live, _pictureFrame = 0;
    pelio2d::Ref<pelio2d::ProgramState> _programState;
};

} // namespace DUD
