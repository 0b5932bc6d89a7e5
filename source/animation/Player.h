#pragma once

#include "animation/Core.h"
#include "animation/FrameSprite.h"
#include "animation/GLAPLTexture.h"

#include <functional>
#include <memory>
#include <string>

namespace DUD {

/// An animation as a sprite.
///
/// It renders at twice its size and smooths that while it is drawn. Leaving the scene pauses the animation, entering it
/// does not resume it.
///
/// In the background it gives its GL resources up, and it gets them back with the foreground, or when somebody wants
/// to see a frame before that. Callbacks may release the sprite: it lives until its update is over.
class Player : public FrameSprite {
public:
    using EndFunction = std::function<void(pelio2d::Object*)>;

    /// Null, with a log line, for a file that is missing or damaged.
    static Player* create(const std::string& fileName, float scale);
    /// False in the same cases.
    virtual bool init(const std::string& fileName, float scale);
    using Sprite::init;

    /// Places in the timeline of the animation set. `Core::ANIM_SEEK_END` is the last one.
    void play(uint32_t a, uint32_t b);
    void setAB(uint32_t a, uint32_t b) { _core->setAB(a, b); }
    void stop(uint32_t frame);
    void seek(uint32_t frame);
    /// The animation alone: the node's updates and actions go on.
    void pause() override;
    void resumeAnimation() { _core->resume(); }
    bool isPlaying() const { return _core->isPlaying(); }
    uint32_t getCurrentFrame() const { return _core->getCurrentFrame(); }
    uint32_t getFramesCount() const { return _core->getFramesCount(); }
    float getFps() const { return _core->getFps(); }
    void setFps(float fps) { _core->setFps(fps); }
    void setEndAction(unsigned char action) { _core->setEndAction(action); }
    bool getRepeat() const { return _core->getEndAction() == Core::END_ACTION_REPEAT; }
    void setRepeat(bool on) { setEndAction(on ? Core::END_ACTION_REPEAT : Core::END_ACTION_PAUSE); }

    void setAnimSet(const std::string& name);
    void setAnimSet(AnimSet* set);
    AnimSet* getAnimSet() { return _core->getAnimSet(); }
    const std::string& getAnimSetName() const { return _core->getAnimSetName(); }
    void setColorPalette(const std::string& name);
    void setColorPalette(RGBA* colours);
    RGBA* getColorPaletteByName(const std::string& name) { return _core->getColorPaletteByName(name); }
    uint32_t getColorsCount() const { return _core->getColorsCount(); }
    /// Named layers. The next frame that is drawn shows the change.
    void setPseudomaskVisible(const std::string& name, bool visible);
    void disableAllPseudomasks();

    void addCallback(Callback& callback) { _core->addCallback(callback); }
    void removeCallback(Callback& callback) { _core->removeCallback(callback); }
    /// The sprite's own ones too: it then no longer follows the frames.
    void removeCallbacks() { _core->removeCallbacks(); }
    /// Called with this sprite each time the range has ended, at every round when it repeats.
    void setCallback(EndFunction function) { _endFunction = std::move(function); }

    Core* getCore() { return _core.get(); }
    GLAPLTexture* getMainTexture() { return _mainTexture; }
    /// The smoothing program of all players. Null before the first one, and when its file is missing.
    static pelio2d::ShaderProgram* getProgram() { return m_program; }

    void wakeUpFromSleep();
    void updateBoundingBox() override;
    void setupShader() override;
    static void saveRenderState();
    static void returnRenderState();
    bool initializeGLResources();
    static void clearGLResources();

    void update(float seconds) override;
    void setFlippedX(bool flipped) override;
    void setFlippedY(bool flipped) override;

    void applicationDidEnterBackground() override;
    void applicationWillEnterForeground() override;
    void clearGLResource() override;
    void reinitGLResource() override;

protected:
    Player() = default;
    ~Player() override;

    /// As `init`, but what is wrong with the file is thrown.
    bool load(const std::string& fileName, float scale);

private:
    template <class Change>
    void show(Change change);
    void addCallback(const std::string& type, void (Player::*function)(Callback*));
    void endCallbackFunction(Callback* callback);
    void everyFrameCallbackFunction(Callback* callback) { updateBoundingBox(); }
    void dropGl();
    void rebuildGl();

    static pelio2d::ShaderProgram* m_program;

    pelio2d::Ref<GLAPLTexture> _mainTexture;
    std::unique_ptr<Core> _core;
    EndFunction _endFunction;
    bool _destroying = false, _awake = true;
};

} // namespace DUD
