/*
 * Joins a Core, which renders the animation into a texture, to the sprite that shows this texture.
 * Calls that can change the picture go through show, which first makes sure the GL resources exist
 * and afterwards moves the quad to the frame rendered last. The smoothing program is static and
 * shared by all players, while the texture wrapper and the Core belong to one. GL resources are
 * dropped and rebuilt as a whole, with the Core rebuilt before the sprite, because the sprite asks
 * it for the new texture name.
 */
#include "animation/Player.h"

#include "animation/gl/GlError.h"
#include "animation/gl/HandOver.h"
#include "animation/programs/ShaderCache.h"
#include "animation/shaders/GLPFactory.h"
#include "core/Shared.h"
#include "platform/engine/render/ProgramState.h"
#include "platform/package/Log.h"

namespace DUD {

using pelio2d::ProgramState;
using pelio2d::Ref;
using pelio2d::ShaderProgram;

ShaderProgram* Player::m_program = nullptr;

Player* Player::create(const std::string& fileName, float scale)
{
    auto* player = pelio2d::pooled(new Player);
    return player->init(fileName, scale) ? player : nullptr;
}

bool Player::init(const std::string& fileName, float scale)
{
    try {
        return load(fileName, scale);
    } catch (const std::exception& error) {
        // Other standard exceptions, such as the one std::vector::at throws for a frame without
        // bounds, are logged with code 0.
        auto* known = dynamic_cast<const Exception*>(&error);
        pelio2d::logError("The animation %s cannot be played: %s 0x%04X", fileName.c_str(), error.what(),
                          known ? known->getCode() : 0);
        return false;
    }
}

bool Player::load(const std::string& fileName, float scale)
{
    const int retina = zu::Shared::isRetina() ? 2 : 1;
    {
        HandOver gl;
        // Scale 1 gives a factor of 2, or 4 on a retina screen. The wrapper below is told only
        // stage size times retina, so a stage 300 wide counts as 600 there.
        _core = std::make_unique<Core>(fileName, float((double(scale) + scale) * retina));
    }
    // The Core gets this pair to hand the GL state to the animation and back to the engine.
    _core->setRenderCallbacks(saveRenderState, returnRenderState);
    addCallback(Callback::CALLBACK_TYPE_ENDFRAME, &Player::endCallbackFunction);
    addCallback(Callback::CALLBACK_TYPE_EVERYFRAME, &Player::everyFrameCallbackFunction);

    const FileHeader& stage = _core->getFileHeader();
    _mainTexture = Ref<GLAPLTexture>::adopt(new GLAPLTexture);
    if (!_mainTexture->initWithName(GLuint(_core->getTexture()->getName()), stage.width * retina,
                                    stage.height * retina) ||
        !initWithTexture(_mainTexture))
        return false;
    initializeGLResources();
    // Premultiplied blending needs the colour lowered along with the alpha; otherwise a fading
    // sprite would look too bright.
    setOpacityModifiesColor(true);
    setBlend(pelio2d::BlendFactors::premultiplied);
    updateBoundingBox();
    return true;
}

Player::~Player()
{
    // From here on a late callback can neither call the user's function nor move the quad while
    // the Core is being destroyed.
    _destroying = true;
    _endFunction = nullptr;
    _core = nullptr;
}

void Player::addCallback(const std::string& type, void (Player::*function)(Callback*))
{
    _core->addCallback(*new Callback(type, [this, function](Callback* callback) { (this->*function)(callback); }));
}

void Player::endCallbackFunction(Callback* callback)
{
    // The function may replace itself.
    if (EndFunction function = _endFunction)
        function(this);
}

/// Whatever draws a frame needs the GL resources, and moves the quad.
template <class Change>
void Player::show(Change change)
{
    // Must come first: after a stay in the background the change would otherwise have no texture
    // to draw into.
    wakeUpFromSleep();
    change(*_core);
    updateBoundingBox();
}

void Player::play(uint32_t a, uint32_t b)
{
    show([&](Core& core) { core.play(a, b); });
}

void Player::stop(uint32_t frame)
{
    show([&](Core& core) { core.stop(frame); });
}

void Player::seek(uint32_t frame)
{
    show([&](Core& core) { core.seek(frame); });
}

void Player::pause()
{
    // Doesn't go through show, so pausing wakes nothing. There is no Core before load or after a
    // failed one.
    if (_core)
        _core->pause();
}

void Player::setAnimSet(const std::string& name)
{
    show([&](Core& core) { core.setAnimSet(name); });
}

void Player::setAnimSet(AnimSet* set)
{
    show([&](Core& core) { core.setAnimSet(set); });
}

void Player::setColorPalette(const std::string& name)
{
    show([&](Core& core) { core.setColorPalette(name); });
}

void Player::setColorPalette(RGBA* colours)
{
    show([&](Core& core) { core.setColorPalette(colours); });
}

void Player::setPseudomaskVisible(const std::string& name, bool visible)
{
    show([&](Core& core) { core.getVisibilitySet()->setVisibility(name, visible); });
}

void Player::disableAllPseudomasks()
{
    show([](Core& core) { core.getVisibilitySet()->setAllVisible(); });
}

void Player::update(float seconds)
{
    Ref<Player> alive(this);
    Sprite::update(seconds);
    // Asleep there is nothing to draw into.
    if (_core->getTexture())
        _core->update(seconds);
    checkGl("update");
}

void Player::updateBoundingBox()
{
    // The Core counts rendered frames from 1 and the table of offsets starts at 0: frame 5 uses
    // entry 4.
    if (!_destroying && _core)
        placeFrame(*_core, _core->getRealLastRenderedFrame() - 1);
}

void Player::setupShader()
{
    // Without the file the node draws with a state that all plain sprites share.
    if (_core && m_program && programState()->program() == m_program)
        setBlurSize(*_core);
}

bool Player::initializeGLResources()
{
    // A rebuilt Core has a new texture name, and the wrapper would go on showing the old one.
    _mainTexture->setTextureName(GLuint(_core->getTexture()->getName()));
    // Only the first player to get here builds the program; the others find it and just make their
    // own state for it.
    if (!m_program) {
        m_program = GLPFactory::createGLPPLProgram("zuGLP/GLMAA.glp");
        if (m_program) {
            m_program->bindAttribLocation(0, "a_position");
            m_program->bindAttribLocation(1, "a_color");
            m_program->bindAttribLocation(2, "a_texCoord");
            m_program->link();
            m_program->updateUniforms();
        }
    }
    if (m_program)
        setProgramState(ProgramState::create(m_program));
    // Comes after the state is set, since setupShader writes the blur only if the state uses the
    // shared program.
    setupShader();
    return true;
}

void Player::clearGLResources()
{
    if (m_program)
        m_program->release();
    // Null makes the next initializeGLResources build the program anew, and makes a second call
    // from another player harmless to the count of references.
    m_program = nullptr;
}

void Player::saveRenderState()
{
    HandOver::toAnimation();
}

void Player::returnRenderState()
{
    HandOver::toEngine();
}

void Player::dropGl()
{
    GLP::ShaderCache::getInstance().clear();
    if (_core)
        _core->clearGLResources();
    clearGLResources();
}

void Player::rebuildGl()
{
    if (!_core)
        return;
    // The order matters: the next call reads the name of the texture that this one makes.
    _core->initializeGLResources();
    initializeGLResources();
}

void Player::wakeUpFromSleep()
{
    // Whichever comes first, the foreground or a call through show, rebuilds; the other then finds
    // the player awake and does nothing.
    if (_awake)
        return;
    rebuildGl();
    _awake = true;
}

void Player::applicationDidEnterBackground()
{
    dropGl();
    _awake = false;
}

void Player::applicationWillEnterForeground()
{
    wakeUpFromSleep();
}

void Player::clearGLResource()
{
    // Leaves _awake as it is, so an awake player isn't rebuilt by show afterwards;
    // reinitGLResource has to follow.
    dropGl();
}

void Player::reinitGLResource()
{
    rebuildGl();
}

void Player::setFlippedX(bool flipped)
{
    Sprite::setFlippedX(flipped);
    // Goes through the override, which ends in updateBoundingBox and so mirrors the quad at once.
    // The rectangle and size are passed as copies, because setTextureRect takes references and may
    // change the members they come from.
    setTextureRect(pelio2d::Rect(textureRect()), isTextureRectRotated(), pelio2d::Size(getContentSize()));
}

void Player::setFlippedY(bool flipped)
{
    Sprite::setFlippedY(flipped);
    setTextureRect(pelio2d::Rect(textureRect()), isTextureRectRotated(), pelio2d::Size(getContentSize()));
}

} // namespace DUD
