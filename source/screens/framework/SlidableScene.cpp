/*
 * Moves the content node with the first finger and lets it coast after release. The touch handlers
 * set the position during a drag and measure the speed. `update` then advances the coasting and,
 * in every frame, puts the content back within its limits, so the handlers themselves need no
 * bounds check.
 */
#include "screens/framework/SlidableScene.h"

#include "core/DataStorage.h"
#include "platform/engine/base/Director.h"
#include "platform/package/Log.h"
#include "ui/widgets/Theme.h"

namespace zu {

using namespace pelio2d;

namespace {

/// Points of a drag, and points per second of the coasting.
constexpr int slideThreshold = 150;
// Released at the top speed, the content coasts for about 8.5 seconds unless it meets a limit.
constexpr float deceleration = 350, fastest = 3000;
constexpr int restingSpeed = 9;
/// From the finger's points per millisecond to the coasting's points per second.
constexpr double velocityFactor = 150;

// Null when the finger with id 0 is not among the touches, in which case the handlers do nothing.
const Touch* firstFinger(const Touches& touches)
{
    for (const Ref<Touch>& touch : touches)
        if (touch->id() == 0)
            return touch;
    return nullptr;
}

uint16_t wholePoints(float length)
{
    // Clamped first, because converting a float outside the range of the integer is undefined.
    // 1366.8 becomes 1366, and 70000 becomes 65535.
    return uint16_t(std::clamp<float>(length, 0, UINT16_MAX));
}

} // namespace

Scene* SlidableScene::scene()
{
    auto* layer = pooled(new SlidableScene);
    return layer->init() ? layer->wrapInScene() : nullptr;
}

Scene* SlidableScene::wrapInScene()
{
    Scene* scene = Scene::create();
    scene->addChild(this);
    return scene;
}

bool SlidableScene::init()
{
    Layer::init();
    setTouchEnabled(true);
    contentNode = place(*this, Node::create(), {});
    fixedNode = place(*this, Node::create(), {});
    // This also resets the shared value, which an earlier layer may have left true by leaving in
    // the middle of a slide.
    setSliding(false);
    setContentWidth(Director::shared().visibleArea().size.width);
    return true;
}

void SlidableScene::setContentWidth(float width)
{
    contentWidth = wholePoints(width);
}

void SlidableScene::setLeftLimit(float x)
{
    leftLimit = wholePoints(x);
}

void SlidableScene::setSliding(bool on)
{
    sliding = on;
    TempData["select_sliding"] = on;
}

void SlidableScene::onEnter()
{
    Layer::onEnter();
    startUpdates();
    logLine("slidable on enter");
}

void SlidableScene::onExit()
{
    left = true;
    Layer::onExit();
    contentNode->removeAllChildren();
    fixedNode->removeAllChildren();
    removeAllChildren();
    setTouchEnabled(false);
    stopUpdates();
    logLine("slidable on exit");
}

void SlidableScene::onTouchesBegan(const Touches& touches, Event&)
{
    const Touch* finger = firstFinger(touches);
    if (!finger)
        return;
    dragging = true;
    // A touch stops the coasting, but `sliding` stays as it is. A tap that catches fast content
    // therefore still belongs to the slide, until `coast` finds it slow.
    coasting = false;
    touchStart = lastTouch = finger->location();
    contentStartX = lastSampleX = contentNode->getPositionX();
    releaseVelocity = 0;
    lastSampleTime = 0;
    dragTime.start();
}

void SlidableScene::onTouchesMoved(const Touches& touches, Event&)
{
    const Touch* finger = firstFinger(touches);
    // The same move a millisecond later would count as a finger at rest.
    if (!finger || !dragging || finger->location().distance(lastTouch) == 0)
        return;
    lastTouch = finger->location();
    // Measured from the start of the drag rather than added up, so a clamp by `checkBounds` in
    // between causes no drift. Content at -200 with the finger going from 400 to 250 lands at
    // -350. Those 150 points are not yet a slide, but 151 would be.
    const float distance = lastTouch.x - touchStart.x, x = contentStartX + distance;
    contentNode->setPositionX(x);
    if (std::abs(int(distance)) > slideThreshold)
        setSliding(true);

    const int time = dragTime.getTime();
    // Avoids a division by zero. A move of 12 points in 16 milliseconds gives 0.75 * 150 = 112.5
    // points per second.
    if (time != lastSampleTime)
        releaseVelocity =
            std::clamp<float>(double(x - lastSampleX) / (time - lastSampleTime) * velocityFactor, -fastest, fastest);
    lastSampleTime = time;
    lastSampleX = x;
}

void SlidableScene::onTouchesEnded(const Touches& touches, Event&)
{
    // Clearing the flag here makes a second delivery of the same release do nothing, so the
    // coasting clock is not restarted.
    if (!firstFinger(touches) || !std::exchange(dragging, false))
        return;
    coasting = true;
    coastSeconds = 0;
}

void SlidableScene::update(float seconds)
{
    if (coasting)
        coast(seconds);
    checkBounds();
}

void SlidableScene::coast(float seconds)
{
    // Not below 0: a long frame may step over the resting speed, and the content would then run backwards.
    const float speed = std::max(0.0, std::abs(releaseVelocity) - deceleration * coastSeconds);
    contentNode->setPositionX(contentNode->getPositionX() + std::copysign(speed, releaseVelocity) * seconds);
    coastSeconds += seconds;
    // Released at 1000, the content is slower than 150 after about 2.4 seconds. Buttons work again
    // from then on, while it still creeps to a stop.
    if (int(speed) < slideThreshold)
        setSliding(false);
    coasting = int(speed) > restingSpeed;
}

void SlidableScene::checkBounds()
{
    const float x = contentNode->getPositionX();
    const float least = Director::shared().visibleArea().getMaxX() - contentWidth;
    // The outer maximum lets the right edge win over the left limit. With the visible area ending
    // at 1366, a width of 3000 allows x down to -1634, while a width of 1000 forces x to 366.
    const float allowed = std::max(std::min<float>(x, leftLimit), least);
    if (allowed == x && x <= leftLimit)
        return;
    contentNode->setPositionX(allowed);
    // At a limit the speed drops to 0, so the next `coast` ends both the sliding and the coasting.
    releaseVelocity = 0;
    coastSeconds = 0;
}

} // namespace zu
