/*
 * Plays an animation file by drawing its frames one at a time. `update` gathers time until a frame
 * is due, `step` chooses the place in the timeline, `internalSeek` moves the reader there if it
 * does not stand there already, and `executeFrame` draws and moves on by one. Callbacks are only
 * queued during a step and run at its end, from `update`. The anim set's position, `_realFrame`
 * and the reader have to advance together, which is why drawing goes through `executeFrame`.
 */
#include "animation/Core.h"

#include "animation/CallbackPool.h"

#include <GLES2/gl2.h>
#include <algorithm>

namespace DUD {

const std::string Core::ANIMSET_ANONYMOUS;
const std::string Core::VISIBILITY_SET_DEFAULT;

namespace {

/// The host's two functions around the drawing of a frame. The second one runs in any case.
class HostBracket {
public:
    HostBracket(const std::function<void()>& before, const std::function<void()>& after) : _after(after)
    {
        if (before)
            before();
    }
    ~HostBracket()
    {
        if (_after)
            _after();
    }

private:
    const std::function<void()>& _after;
};

} // namespace

Core::Core(const std::string& fileName, float renderScale) : _dao(std::make_unique<Dao>(fileName))
{
    _dao->open();
    // This has to come before the sizes and counts are used. A frame count of 0 would wrap to a
    // huge number in `frameCount - 1u` below.
    checkFile();
    _renderScale = fittingScale(renderScale);
    const vec2& bounds = _dao->getBoundingSize();
    _renderer = std::make_unique<Renderer>(bounds.x * _renderScale, bounds.y * _renderScale);
    glDepthRangef(0, 1);
    _processor = std::make_unique<Processor>(this, _dao.get(), _renderer.get());

    const FileHeader& header = getFileHeader();
    _defaultAnimSet.addPart({0, header.frameCount - 1u});
    _frameDuration = float(1.0 / header.framesPerSecond);
    setEndAction(END_ACTION_PAUSE);
    // `setColorPalette` would draw at once here, as nothing plays yet, and no position has been
    // set. The first drawing is left to `stop(0)`.
    usePalette(_dao->getColorDataByName(std::string()));
    stop(0);
}

Core::~Core()
{
    removeCallbacks();
}

/// What every frame relies on.
void Core::checkFile() const
{
    const uint32_t frames = getFileHeader().frameCount;
    const auto require = [](bool isThere, const char* what) {
        if (!isThere)
            throw Exception(Exception::Damaged, std::string(": the file lacks ") + what);
    };
    require(frames, "a frame count, in block 0");
    require(_dao->getFrames() && _dao->getFrames()->getMap().size() >= frames, "frames, in block 4");
    require(_dao->getBoundingOffsetsCount() >= frames, "the bounds of its frames, in block 9");
}

float Core::fittingScale(float wanted) const
{
    GLint most = 0;
    glGetIntegerv(GL_MAX_TEXTURE_SIZE, &most);
    const vec2& bounds = _dao->getBoundingSize();
    float widest = std::max({float(getFileHeader().width), float(getFileHeader().height), bounds.x, bounds.y});
    // With a limit of 4096 and a widest side of 1000, a wanted scale of 5 would need 5000 pixels,
    // so it becomes 4.096.
    return widest * wanted > most ? most / widest : wanted;
}

void Core::clearGLResources()
{
    _processor->clearGLResources();
    _renderer->clearGLResources();
}

void Core::initializeGLResources()
{
    _renderer->initializeGLResources();
    _processor->initializeGLResources();
    // The position lies one past the frame on show, and `getCurrentFrame` takes that one off. The
    // same frame is therefore drawn again, into the new texture.
    seek(getCurrentFrame());
}

void Core::setRenderCallbacks(std::function<void()> before, std::function<void()> after)
{
    _beforeRender = std::move(before);
    _afterRender = std::move(after);
}

void Core::play(uint32_t a, uint32_t b)
{
    setAB(a, b);
    seek(a);
    resume();
}

void Core::setAB(uint32_t a, uint32_t b)
{
    _a = a;
    _b = b;
}

void Core::stop(uint32_t position)
{
    seek(position);
    pause();
}

// Draws at once, even while paused, and leaves the playing state as it is. No callbacks become due
// here; only `step` queues them.
void Core::seek(uint32_t position)
{
    internalSeek(position);
    executeFrame();
    resetTiming();
}

bool Core::update(float seconds)
{
    if (!_playing)
        return false;
    _time += seconds;
    // The negated comparison also turns away a NaN. Time beyond one frame is dropped by
    // `resetTiming`: at 25 frames per second, an update of 0.1 seconds draws one frame, not two.
    if (!(_time / _frameDuration >= 1))
        return false;
    try {
        step();
    } catch (...) {
        // The next update would fail in the same way.
        pause();
        throw;
    }
    // Callbacks see the new frame and the new state.
    CallbackPool::execute(this);
    return true;
}

void Core::step()
{
    const uint32_t next = getCurrentFrame() + 1, count = _animSet->getFramesCount();
    // `count < 2` is tested first because `count - 2` would wrap below zero. With ten frames the
    // end is reached when `next` is 9: a stopping animation draws place 9, a repeating one draws
    // `_a` in its stead.
    const bool atEnd = count < 2 || next > count - 2 || next > _b;
    const bool loops = atEnd && !_stopAtEnd;

    // Where playing goes on after the end, the last frame of the range stays.
    uint32_t position = loops ? _a : std::min(next, std::max(count, 1u) - 1);
    // In plain forward playing the reader and `_realFrame` already stand at the next frame, so the
    // seek is saved. A jump, a gap in the timeline or a drawing that failed makes it necessary.
    if (position != next || _animSet->needToSeek() || !_readerFollows)
        internalSeek(position);
    executeFrame();
    if (atEnd && !loops && _endFunction)
        _endFunction();
    resetTiming();

    // This passes `next`, not the place that a loop jumped to. With ten frames, the step that goes
    // back to 0 still makes the callbacks of place 9 due.
    executeCallbacks(next);
    if (atEnd)
        executeEndCallbacks();
}

void Core::internalSeek(uint32_t position)
{
    // `seekTo` moves nothing past the end, so the position is set here first. It then keeps the
    // value asked for, even though the last frame of the range is shown.
    _animSet->setPosition(position);
    uint32_t frame = _animSet->seekTo(position);
    _dao->seekToFrame(frame);
    // Behind the end of a range lies the range's last frame, not the file's.
    if (frame == AnimSet::noFrame && _animSet->getFramesCount()) {
        frame = _animSet->getTimeline().back();
        _dao->seekToFrame(frame);
    }
    // A range may name frames that the file does not have, and an empty set leaves `noFrame`. The
    // clamp keeps the lookup of the bounds inside what `checkFile` has ensured.
    _realFrame = std::min(frame, getFileHeader().frameCount - 1u);
}

void Core::executeFrame()
{
    // If the drawing throws, this stays false and the next step seeks again instead of reading on
    // from an unknown place.
    _readerFollows = false;
    {
        HostBracket bracket(_beforeRender, _afterRender);
        setProjectionByFrame(_realFrame);
        _processor->processFrame();
    }
    ++_realFrame;
    _animSet->incrementPosition();
    // After the last frame of the file there is nothing to read on to: with ten frames
    // `_realFrame` is now 10, and the next step has to seek.
    _readerFollows = _realFrame < getFileHeader().frameCount;
}

void Core::setProjectionByFrame(uint32_t frame)
{
    // Frames count in twentieths of a pixel. The bounding rectangle fills the whole texture.
    const vec2 &offset = _dao->getBoundingOffset(frame), &size = _dao->getBoundingSize();
    // An offset of 10 pixels and a width of 100 give 200 on the left and 2200 on the right.
    float left = offset.x * 20, bottom = offset.y * 20;
    auto right = float(left + size.x * 20.0), top = float(bottom + size.y * 20.0);
    _renderer->setProjectionMatrix(ortho(left, right, bottom, top, 0, -255.f * 255 * 255));
}

void Core::setEndAction(unsigned char action)
{
    _endAction = action;
    switch (action) {
    case END_ACTION_STOP:
        _stopAtEnd = true;
        _endFunction = [this, start = _a] { stop(start); };
        break;
    case END_ACTION_PAUSE:
        _stopAtEnd = true;
        _endFunction = [this] { pause(); };
        break;
    case END_ACTION_REPEAT:
        _stopAtEnd = false;
        _endFunction = nullptr;
        break;
    }
}

void Core::setAnimSet(AnimSet* set)
{
    _animSet = set ? set : &_defaultAnimSet;
    _animSetName = ANIMSET_ANONYMOUS;
    seek(0);
}

void Core::setAnimSet(const std::string& name)
{
    setAnimSet(_dao->getAnimSetByName(name));
    // The other overload marks the set as anonymous, so the name is stored after it. A name that
    // was not found is stored as well, while the default set plays.
    _animSetName = name;
}

void Core::usePalette(RGBA* colours)
{
    _palette = colours;
    _paletteLength = colours ? _dao->lengthOfPalette(colours) : 0;
}

void Core::setColorPalette(RGBA* colours)
{
    usePalette(colours);
    // While playing, the new colours are left to the next step. A paused animation has no next
    // step, so it redraws the frame on show.
    if (!_playing)
        seek(getCurrentFrame());
}

void Core::setColorPalette(const std::string& name)
{
    setColorPalette(_dao->getColorDataByName(name));
}

const RGBA& Core::getColorByIndex(uint32_t index) const
{
    // Without a palette the length is 0, so every index throws before the null pointer is read.
    if (index >= _paletteLength)
        throw Exception(Exception::BadFrame);
    return _palette[index];
}

void Core::setVisibilitySet(VisibilitySet* set)
{
    _visibilitySet = set ? set : &_defaultVisibilitySet;
    seek(0);
}

void Core::setVisibilitySet(const std::string& name)
{
    setVisibilitySet(_dao->getVisibilitySetByName(name));
}

void Core::addCallback(Callback& callback)
{
    _callbacks.push_back(&callback);
    callback.refInc();
}

void Core::removeCallback(Callback& callback)
{
    // A callback added twice has two entries and two counts, and both go. The entries are erased
    // before `refDec`, which may delete the callback and leave the caller's reference dangling.
    auto first = std::remove(_callbacks.begin(), _callbacks.end(), &callback);
    auto entries = _callbacks.end() - first;
    _callbacks.erase(first, _callbacks.end());
    while (entries--)
        callback.refDec();
}

void Core::removeCallbacks()
{
    std::vector<Callback*> callbacks;
    // The list is empty before the first count is given back, so a function destroyed along with
    // its callback finds no half-released entries here.
    callbacks.swap(_callbacks);
    for (Callback* callback : callbacks)
        callback->refDec();
}

void Core::executeCallbacks(uint32_t position)
{
    // Nothing is called inside this loop, so callbacks may add or remove entries when they run
    // later. The queue holds a count of its own, which keeps a removed callback alive until then.
    for (Callback* callback : _callbacks) {
        bool due = callback->getType() == Callback::CALLBACK_TYPE_EVERYFRAME ||
                   (callback->getType() == Callback::CALLBACK_TYPE_NORMAL && callback->getFrame() == position);
        if (due)
            CallbackPool::push(callback);
    }
}

void Core::executeEndCallbacks()
{
    for (Callback* callback : _callbacks)
        if (callback->getType() == Callback::CALLBACK_TYPE_ENDFRAME)
            CallbackPool::push(callback);
}

} // namespace DUD
