/*
 * Registers a touch listener while the sprite is in a scene and runs the callback at the start of
 * a touch that lands inside it. `onEnter` creates the listener, and `onExit` or the destructor
 * removes it through `stopListening`. The listener's functions hold a bare pointer to the sprite,
 * so it must not stay registered after the sprite is gone.
 */
#include "ui/widgets/ClickableSprite.h"

#include "platform/engine/base/Director.h"
#include "platform/engine/base/View.h"
#include "platform/engine/input/EventDispatcher.h"
#include "platform/engine/input/Touch.h"
#include "platform/package/Log.h"

namespace zu {

using namespace pelio2d;

ClickableSprite* ClickableSprite::create(const std::string& file, SenderCallback callback)
{
    auto* sprite = pooled(new ClickableSprite(std::move(callback)));
    return sprite->initWithFile(file) ? sprite : nullptr;
}

ClickableSprite* ClickableSprite::create(Texture* texture, SenderCallback callback)
{
    auto* sprite = pooled(new ClickableSprite(std::move(callback)));
    return sprite->initWithTexture(texture) ? sprite : nullptr;
}

ClickableSprite* ClickableSprite::createWithSpriteFrameName(const std::string& name, SenderCallback callback)
{
    auto* sprite = pooled(new ClickableSprite(std::move(callback)));
    return sprite->initWithSpriteFrameName(name) ? sprite : nullptr;
}

ClickableSprite* ClickableSprite::createWithFrameName(const std::string& name, SenderCallback callback)
{
    return createWithSpriteFrameName(name, std::move(callback));
}

ClickableSprite* ClickableSprite::create()
{
    auto* sprite = pooled(new ClickableSprite({}));
    return sprite->init() ? sprite : nullptr;
}

ClickableSprite* ClickableSprite::create(Node* node, SenderCallback callback)
{
    // A null node gives null. The callback is set afterwards, because the empty sprite is created
    // without one.
    ClickableSprite* sprite = node ? create() : nullptr;
    if (sprite) {
        sprite->callback = std::move(callback);
        sprite->setContentSize(node->getContentSize());
        sprite->addChild(node);
    }
    return sprite;
}

void ClickableSprite::setTouchPriority(int priority)
{
    // Changes the current listener only. The next `onEnter` makes a new one, which starts at -1
    // again.
    if (listener)
        pelio2d::Director::shared().events().setPriority(listener, priority);
}

void ClickableSprite::addMask(Sprite* mask)
{
    if (place(*this, mask, {}))
        mask->setAnchorPoint({0, 0});
}

void ClickableSprite::onEnter()
{
    Sprite::onEnter();
    listener = TouchListener::create();
    listener->began = [this](Touch& touch, Event& event) { return onTouchBegan(touch, event); };
    listener->moved = [this](Touch& touch, Event& event) { onTouchMoved(touch, event); };
    listener->ended = [this](Touch& touch, Event& event) { onTouchEnded(touch, event); };
    listener->cancelled = [this](Touch& touch, Event& event) { onTouchCancelled(touch, event); };
    pelio2d::Director::shared().events().add(listener, -1);
}

void ClickableSprite::onExit()
{
    stopListening();
    Sprite::onExit();
}

void ClickableSprite::stopListening()
{
    // The field is emptied first, so a second call, as from the destructor after `onExit`, finds
    // nothing to remove.
    if (const Ref<TouchListener> added = std::exchange(listener, nullptr))
        pelio2d::Director::shared().events().remove(added);
}

bool ClickableSprite::onTouchBegan(Touch& touch, Event&)
{
    // Turns the height round, from counting down from the top to counting up from the bottom: a
    // touch at y = 10 becomes the design height minus 10.
    const Vec2 point(touch.viewLocation().x, View::standardDesign.height - touch.viewLocation().y);
    // Without a callback the touch is refused, wherever it lands. The rectangle starts at the
    // origin because the point is converted to the sprite's own coordinates.
    if (!callback || !Rect({}, getBoundingBox().size).containsPoint(toNode(point)))
        return false;
    callBack(callback, this);
    return true;
}

void ClickableSprite::onTouchEnded(Touch&, Event&)
{
    logLine("ClickableSprite ended");
}

void ClickableSprite::onTouchCancelled(Touch&, Event&)
{
    logLine("ClickableSprite cancelled");
}

} // namespace zu
