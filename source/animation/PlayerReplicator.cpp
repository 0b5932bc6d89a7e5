/*
 * Shows a player's picture through a second sprite, either by sharing the player's texture or by
 * holding a copy of one frame. init, setFrame and a rebuild after lost GL resources all go through
 * takePicture, which chooses between the two by _frozenFrame. update first carries out a waiting
 * rebuild and then, until the first exit, places the quad for the frame that is shown.
 */
#include "animation/PlayerReplicator.h"

#include "platform/engine/render/ProgramState.h"

namespace DUD {

using pelio2d::ProgramState;

PlayerReplicator* PlayerReplicator::create(Player* player)
{
    auto* replicator = pelio2d::pooled(new PlayerReplicator);
    return replicator->init(player) ? replicator : nullptr;
}

bool PlayerReplicator::init(Player* player)
{
    _player = player;
    if (!initWithTexture(player->getMainTexture()))
        return false;
    initializeGLResources();
    setOpacityModifiesColor(true);
    setBlend(pelio2d::BlendFactors::premultiplied);
    updateBoundingBox();
    return true;
}

void PlayerReplicator::setFrame(uint32_t frame)
{
    _frozenFrame = frame;
    takePicture();
}

void PlayerReplicator::initializeGLResources()
{
    _programState = Player::getProgram() ? ProgramState::create(Player::getProgram()) : nullptr;
    _player->wakeUpFromSleep();
    takePicture();
}

void PlayerReplicator::takePicture()
{
    // Another texture puts anchor and program back to the standard ones.
    const pelio2d::Vec2 anchor = getAnchorPoint();
    // Dropped first, because setupShader takes a missing copy as the sign of live mode.
    _frameCopy = nullptr;
    if (_frozenFrame == live) {
        initWithTexture(_player->getMainTexture());
        if (_programState)
            setProgramState(_programState);
        setupShader();
    } else {
        freeze();
    }
    setAnchorPoint(anchor);
}

void PlayerReplicator::freeze()
{
    const FileHeader& stage = _player->getCore()->getFileHeader();
    uint32_t shown = _player->getCurrentFrame();
    _player->seek(_frozenFrame);
    // Read while the player still stands on the frozen frame; after the seek back it would belong
    // to the shown one.
    _pictureFrame = _player->getCore()->getRealLastRenderedFrame() - 1;
    _frameCopy = _player->getMainTexture()->copy(stage.width, stage.height);
    _player->seek(shown);
    // The copy is smooth already.
    initWithTexture(_frameCopy);
}

void PlayerReplicator::clearGLResources()
{
    // In live mode the texture is the player's own, so it stays set.
    if (_frameCopy)
        setTexture(nullptr);
    _frameCopy = nullptr;
}

void PlayerReplicator::setupShader()
{
    if (!_frameCopy && _programState && programState() == _programState)
        setBlurSize(*_player->getCore());
}

void PlayerReplicator::updateBoundingBox()
{
    if (_exited || !_player)
        return;
    Core& core = *_player->getCore();
    placeFrame(core, _frozenFrame == live ? core.getRealLastRenderedFrame() - 1 : _pictureFrame);
}

void PlayerReplicator::update(float seconds)
{
    // Several requests before one update lead to a single rebuild.
    if (_rebuildPending)
        initializeGLResources();
    _rebuildPending = false;
    Sprite::update(seconds);
    updateBoundingBox();
}

void PlayerReplicator::onExit()
{
    _exited = true;
    FrameSprite::onExit();
    _frameCopy = nullptr;
}

} // namespace DUD
