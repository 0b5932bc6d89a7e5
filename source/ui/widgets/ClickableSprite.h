#pragma once

#include "platform/engine/input/Listener.h"
#include "platform/engine/scene/Sprite.h"
#include "ui/widgets/Theme.h"

namespace zu {

/// A sprite that calls back as soon as a finger lands on it. It hears touches before the scene does, and swallows none.
class ClickableSprite : public pelio2d::Sprite {
public:
    /// Each is null without its picture.
    static ClickableSprite* create(const std::string& file, SenderCallback callback = {});
    static ClickableSprite* create(pelio2d::Texture* texture, SenderCallback callback);
    static ClickableSprite* createWithSpriteFrameName(const std::string& name, SenderCallback callback);
    static ClickableSprite* createWithFrameName(const std::string& name, SenderCallback callback);
    static ClickableSprite* create();
    /// Makes any node clickable: it becomes the child of an empty sprite of its size.
    static ClickableSprite* create(pelio2d::Node* node, SenderCallback callback);
    ~ClickableSprite() override { stopListening(); }

    /// Until the sprite leaves the scene. Only while it is in the running scene.
    void setTouchPriority(int priority);
    /// A picture on top, from the lower left corner. It doesn't change what can be touched.
    void addMask(const std::string& file) { addMask(Sprite::create(file)); }
    void addMask(pelio2d::Sprite* mask);

    void onEnter() override;
    void onExit() override;
    virtual bool onTouchBegan(pelio2d::Touch& touch, pelio2d::Event& event);
    virtual void onTouchMoved(pelio2d::Touch&, pelio2d::Event&) {}
    virtual void onTouchEnded(pelio2d::Touch& touch, pelio2d::Event& event);
    virtual void onTouchCancelled(pelio2d::Touch& touch, pelio2d::Event& event);

private:
    explicit ClickableSprite(SenderCallback callback) : callback(std::move(callback)) {}
    void stopListening();

    SenderCallback callback;
    pelio2d::Ref<pelio2d::TouchListener> listener;
};

} // namespace zu
