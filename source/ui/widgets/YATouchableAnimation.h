#pragma once

#include "animation/AnimSet.h"
#include "animation/Player.h"
#include "platform/engine/input/Listener.h"

#include <vector>

namespace zu {

/// An animation that answers a touch by itself: it plays from the beginning, with one of its sounds chosen at random.
///
/// It listens, and swallows what it claims, from its creation until it first leaves the scene.
class YATouchableAnimation : public DUD::Player {
public:
    using TouchCallback = std::function<void(YATouchableAnimation*)>;
    using Rects = std::vector<pelio2d::Rect>;

    /// Hears what the scene has left over. Null for a file that is missing or damaged.
    static YATouchableAnimation* create(const std::string& file, float scale);
    /// Hears touches at its place in the scene.
    static YATouchableAnimation* createWithSceneGraphPriority(const std::string& file, float scale);
    bool init(const std::string& file, float scale) override;
    virtual bool initWithSceneGraphPriority(const std::string& file, float scale);
    using Player::init;

    /// Told of every touch that is claimed.
    virtual TouchCallback getTouchCallback() const { return touchCallback; }
    virtual void setTouchCallback(TouchCallback value) { touchCallback = std::move(value); }
    virtual const std::vector<std::string>& getTouchSounds() const { return touchSounds; }
    virtual void setTouchSounds(std::vector<std::string> files) { touchSounds = std::move(files); }
    /// Whether a touch plays the animation and a sound.
    virtual bool getInternalActionEnabled() const { return internalActionEnabled; }
    virtual void setInternalActionEnabled(bool on) { internalActionEnabled = on; }
    /// In its own space. None means all of it.
    virtual const Rects& getTouchableRects() const { return touchableRects; }
    virtual void setTouchableRects(Rects rects) { touchableRects = std::move(rects); }
    virtual bool getTouchEnabled() const { return touchEnabled; }
    virtual void setTouchEnabled(bool on) { touchEnabled = on; }
    virtual bool getDebugDrawEnabled() const { return debugDrawEnabled; }
    virtual void setDebugDrawEnabled(bool on) { debugDrawEnabled = on; }
    virtual bool getInternalActionLockedWhilePlaying() const { return lockedWhilePlaying; }
    virtual void setInternalActionLockedWhilePlaying(bool on) { lockedWhilePlaying = on; }
    /// Only kept: the listener's priority stays as it is.
    int getTouchPriority() const { return touchPriority; }
    void setTouchPriority(int priority) { touchPriority = priority; }
    /// Whether a run comes to rest on the first frame.
    bool getEndOnFirstFrameEnabled() const { return endsOnFirstFrame; }
    void setEndOnFirstFrameEnabled(bool on);

    virtual bool onTouchBegan(pelio2d::Touch& touch, pelio2d::Event& event);
    virtual void onTouchMoved(pelio2d::Touch&, pelio2d::Event&) {}
    virtual void onTouchEnded(pelio2d::Touch&, pelio2d::Event&) {}
    virtual void onTouchCancelled(pelio2d::Touch&, pelio2d::Event&) {}
    void onExit() override;

    /// Outlines what can be touched at once, when debug drawing is on. No frame calls it: do so from a render command.
    virtual void draw();
    using Player::draw;

protected:
    YATouchableAnimation() = default;
    ~YATouchableAnimation() override { stopListening(); }

private:
    pelio2d::TouchListener* makeListener();
    void stopListening();
    Rects touchableArea() const;
    void playWithSound();

    TouchCallback touchCallback;
    std::vector<std::string> touchSounds;
    Rects touchableRects;
    bool internalActionEnabled = true, touchEnabled = true, debugDrawEnabled = false, lockedWhilePlaying = false;
    bool endsOnFirstFrame = false;
    unsigned lastSound = ~0u;
    int touchPriority = 0;
    pelio2d::Ref<pelio2d::TouchListener> listener;
    DUD::AnimSet ownSet;
};

} // namespace zu
