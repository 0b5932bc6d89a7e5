#pragma once

#include "animation/AnimSet.h"
#include "animation/Callback.h"
#include "animation/Dao.h"
#include "animation/Processor.h"
#include "animation/Renderer.h"
#include "animation/VisibilitySet.h"

#include <functional>
#include <memory>
#include <string>
#include <vector>

namespace DUD {

/// One animation that plays into a texture of its own.
///
/// It opens its file, shows frame 0 and waits. Its host calls `update` in every frame of the engine, and gives GL over
/// and back around the drawing (`setRenderCallbacks`; and around construction, which draws too). At most one frame is
/// drawn in an update: where the host is slower than the film, the film slows down and skips nothing.
///
/// Positions are places in the timeline of the present anim set. With the default set, which is the whole file, they
/// are the file's frames.
///
/// A callback may not destroy the animation that calls it; hosts put it aside until `update` has returned. What goes
/// wrong in a frame is thrown, and ends the playing.
class Core {
public:
    static constexpr uint32_t ANIM_SEEK_START = 0;
    static constexpr uint32_t ANIM_SEEK_END = 0xFFFFFFFF;
    static constexpr unsigned char END_ACTION_STOP = 0;
    static constexpr unsigned char END_ACTION_PAUSE = 1;
    static constexpr unsigned char END_ACTION_REPEAT = 2;
    static const std::string ANIMSET_ANONYMOUS, VISIBILITY_SET_DEFAULT;

    /// The scale is texture pixels per stage pixel; it shrinks where GL has no texture of that size.
    Core(const std::string& fileName, float renderScale);
    ~Core();
    Core(const Core&) = delete;
    Core& operator=(const Core&) = delete;

    /// Before the host loses GL, and when it is back. No frame may be drawn between the two.
    void clearGLResources();
    void initializeGLResources();
    /// Another one after each `initializeGLResources`.
    RenderTexture* getTexture() { return _renderer->getTexture(); }
    void setRenderCallbacks(std::function<void()> before, std::function<void()> after);
    /// The render scale. Nothing is multisampled.
    float getMultisamplesCount() const { return _renderScale; }
    Dao* getDaoHandler() { return _dao.get(); }
    const FileHeader& getFileHeader() const { return _dao->getFileHeader(); }

    void play(uint32_t a, uint32_t b);
    /// The new range counts from the next end on.
    void setAB(uint32_t a, uint32_t b);
    void stop(uint32_t position);
    void seek(uint32_t position);
    void pause() { _playing = false; }
    void resume() { _playing = true; }
    bool isPlaying() const { return _playing; }
    /// True when a frame was drawn.
    bool update(float seconds);

    uint32_t getCurrentFrame() const { return _animSet->getPosition() - 1; }
    /// The last place in the timeline, which is one less than the number of frames.
    uint32_t getFramesCount() const { return _animSet->getFramesCount() - 1; }
    /// One more than the file's frame that the texture shows.
    uint32_t getRealLastRenderedFrame() const { return _realFrame; }
    float getFps() const { return 1 / _frameDuration; }
    void setFps(float fps) { _frameDuration = 1 / fps; }
    /// `END_ACTION_STOP` goes back to where the range starts now, whatever it is later.
    void setEndAction(unsigned char action);
    unsigned char getEndAction() const { return _endAction; }

    /// The set stays the caller's. Null, or a name that the file does not have: the whole file.
    void setAnimSet(AnimSet* set);
    void setAnimSet(const std::string& name);
    AnimSet* getAnimSet() { return _animSet; }
    const std::string& getAnimSetName() const { return _animSetName; }

    /// The colours stay the caller's, and are as many as `getColorsCount` says.
    void setColorPalette(RGBA* colours);
    void setColorPalette(const std::string& name);
    RGBA* getColorPaletteByName(const std::string& name) { return _dao->getColorDataByName(name); }
    uint32_t getColorsCount() const { return _dao->getColorsCount(); }
    const RGBA& getColorByIndex(uint32_t index) const;

    void setVisibilitySet(VisibilitySet* set);
    void setVisibilitySet(const std::string& name);
    VisibilitySet* getVisibilitySet() { return _visibilitySet; }

    void addCallback(Callback& callback);
    void removeCallback(Callback& callback);
    void removeCallbacks();

private:
    void checkFile() const;
    void usePalette(RGBA* colours);
    float fittingScale(float wanted) const;
    void step();
    void internalSeek(uint32_t position);
    void executeFrame();
    void resetTiming() { _time = 0; }
    void executeCallbacks(uint32_t position);
    void executeEndCallbacks();
    void setProjectionByFrame(uint32_t frame);

    float _time = 0, _frameDuration = 0;
    bool _playing = false, _stopAtEnd = true;
    std::function<void()> _endFunction;
    unsigned char _endAction = END_ACTION_PAUSE;

    std::unique_ptr<Dao> _dao;
    std::unique_ptr<Renderer> _renderer;
    std::unique_ptr<Processor> _processor;
    std::vector<Callback*> _callbacks;
    std::function<void()> _beforeRender, _afterRender;

    AnimSet _defaultAnimSet;
    AnimSet* _animSet = &_defaultAnimSet;
    std::string _animSetName = ANIMSET_ANONYMOUS;
    VisibilitySet _defaultVisibilitySet{VISIBILITY_SET_DEFAULT};
    VisibilitySet* _visibilitySet = &_defaultVisibilitySet;
    RGBA* _palette = nullptr;
    uint32_t _paletteLength = 0;

    uint32_t _realFrame = 0;
    /// Whether the reader stands at the frame behind the one on show.
    bool _readerFollows = false;
    uint32_t _a = ANIM_SEEK_START, _b = ANIM_SEEK_END;
    float _renderScale;
};

} // namespace DUD
