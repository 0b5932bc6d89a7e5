/*
 * Lets an animation respond to touches without help from its owner. Both ways of initialising load
 * the file first and then register a listener; they differ only in how it is ranked. A touch
 * passes the enabled and visible checks, then the area test, and only then starts the animation
 * and sound and calls the callback. Leaving the scene stops the latest sound and removes the
 * listener, and entering again does not bring it back.
 */
#include "ui/widgets/YATouchableAnimation.h"

#include "platform/engine/base/Director.h"
#include "platform/engine/input/EventDispatcher.h"
#include "platform/engine/input/Touch.h"
#include "platform/engine/render/Outline.h"
#include "sound/SoundsController.h"

#include <algorithm>
#include <cstdlib>

namespace zu {

using namespace pelio2d;

YATouchableAnimation* YATouchableAnimation::create(const std::string& file, float scale)
{
    auto* animation = pooled(new YATouchableAnimation);
    return animation->init(file, scale) ? animation : nullptr;
}

YATouchableAnimation* YATouchableAnimation::createWithSceneGraphPriority(const std::string& file, float scale)
{
    auto* animation = pooled(new YATouchableAnimation);
    return animation->initWithSceneGraphPriority(file, scale) ? animation : nullptr;
}

bool YATouchableAnimation::init(const std::string& file, float scale)
{
    if (!Player::init(file, scale))
        return false;
    pelio2d::Director::shared().events().add(makeListener(), 1);
    return true;
}

bool YATouchableAnimation::initWithSceneGraphPriority(const std::string& file, float scale)
{
    if (!Player::init(file, scale))
        return false;
    // Ranked by the node here, where `init` uses the fixed number 1.
    pelio2d::Director::shared().events().add(makeListener(), this);
    return true;
}

TouchListener* YATouchableAnimation::makeListener()
{
    // A second initialisation would otherwise leave the earlier listener registered, with closures
    // that point to this object.
    stopListening();
    listener = TouchListener::create();
    listener->setSwallows(true);
    listener->began = [this](Touch& touch, Event& event) { return onTouchBegan(touch, event); };
    listener->moved = [this](Touch& touch, Event& event) { onTouchMoved(touch, event); };
    listener->ended = [this](Touch& touch, Event& event) { onTouchEnded(touch, event); };
    listener->cancelled = [this](Touch& touch, Event& event) { onTouchCancelled(touch, event); };
    return listener;
}

void YATouchableAnimation::stopListening()
{
    // The member is emptied first, so a repeated call, such as the destructor's after `onExit`,
    // does nothing. The local reference keeps the listener alive during its removal.
    if (const Ref<TouchListener> added = std::exchange(listener, nullptr))
        pelio2d::Director::shared().events().remove(added);
}

void YATouchableAnimation::onExit()
{
    Player::onExit();
    SoundsController::shared()->stopEffect(lastSound);
    stopListening();
}

YATouchableAnimation::Rects YATouchableAnimation::touchableArea() const
{
    return touchableRects.empty() ? Rects{Rect({}, getContentSize())} : touchableRects;
}

bool YATouchableAnimation::onTouchBegan(Touch& touch, Event&)
{
    if (!touchEnabled || !isVisible())
        return false;
    const Vec2 point = toNode(touch.location());
    const Rects area = touchableArea();
    if (std::none_of(area.begin(), area.end(), [&](const Rect& rect) { return rect.containsPoint(point); }))
        return false;

    // The callback may remove this animation from its parent, and the object must outlast the
    // call.
    const Ref<Node> alive(this);
    // The lock holds back only the replay and its sound; the touch is still claimed and the
    // callback still told.
    if (internalActionEnabled && !(lockedWhilePlaying && isPlaying()))
        playWithSound();
    // A copy is called, so the callback may set another one while it runs.
    if (const TouchCallback called = touchCallback)
        called(this);
    return true;
}

void YATouchableAnimation::playWithSound()
{
    play(DUD::Core::ANIM_SEEK_START, DUD::Core::ANIM_SEEK_END);
    // The check for an empty list also prevents a division by zero. Only the latest sound's handle
    // is kept, so `onExit` cannot stop earlier ones.
    if (!touchSounds.empty())
        lastSound = SoundsController::playEffect(touchSounds[lrand48() % touchSounds.size()].c_str(), false, 1.0f);
}

void YATouchableAnimation::setEndOnFirstFrameEnabled(bool on)
{
    if (std::exchange(endsOnFirstFrame, on) == on)
        return;
    if (on) {
        // With no frames the maximum keeps the unsigned subtraction from wrapping round. 24 frames
        // give the parts 0 to 23 and then 0 to 0, which is the rest on the first frame.
        const uint32_t lastFrame = std::max(getFramesCount(), 1u) - 1;
        ownSet.clear();
        ownSet.addPart({0, lastFrame});
        ownSet.addPart({0, 0});
    }
    // The set is a member because the player is given its address.
    setAnimSet(on ? &ownSet : nullptr);
}

void YATouchableAnimation::draw()
{
    if (!debugDrawEnabled)
        return;
    for (const Rect& rect : touchableArea())
        drawOutlineNow(rect, {1, 0, 1, 1}, modelView(), 4);
}

} // namespace zu
