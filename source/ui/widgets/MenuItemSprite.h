#pragma once

#include "platform/engine/widgets/SpriteMenuItem.h"
#include "ui/effects/BlendMode.h"
#include "ui/widgets/MoveInOutProtocol.h"
#include "ui/widgets/Theme.h"

namespace pelio2d {
class Sprite;
}

namespace zu {

/// An item with an image for each state and a callback that can be replaced. The callback may destroy the item.
class MenuItemSprite : public pelio2d::SpriteMenuItem {
public:
    using Node = pelio2d::Node;

    static MenuItemSprite* create(Node* normal, Node* selected, Node* disabled, SenderCallback callback = {});
    static MenuItemSprite* create(Node* normal, Node* selected, SenderCallback callback);

    virtual SenderCallback getCallback() const { return callback; }
    virtual void setCallback(SenderCallback value) { callback = std::move(value); }
    /// The pre-callback, then the callback.
    virtual void call(pelio2d::Object* sender);
    void setPreCallback(std::function<void()> value) { preCallback = std::move(value); }
    void replaceCallback(SenderCallback value) { setCallback(std::move(value)); }

    /// By the names of sprite frames. Null removes an image.
    void replaceImages(const char* normal, const char* selected, const char* disabled);
    void replaceImages(Node* normal, Node* selected, Node* disabled);

protected:
    [[nodiscard]] bool initWithCallback(Node* normal, Node* selected, Node* disabled, SenderCallback callback);

    template <class Item>
    static Item* make(Node* normal, Node* selected, Node* disabled, SenderCallback callback)
    {
        auto* item = pelio2d::pooled(new Item);
        return item->initWithCallback(normal, selected, disabled, std::move(callback)) ? item : nullptr;
    }

private:
    SenderCallback callback;
    std::function<void()> preCallback;
};

class MenuItemSpriteInOut : public MenuItemSprite, public MoveInOutProtocol {
public:
    static MenuItemSpriteInOut* create(Node* normal, Node* selected, Node* disabled, SenderCallback callback = {});
    static MenuItemSpriteInOut* create(Node* normal, Node* selected, SenderCallback callback);
};

/// Its pressed and disabled looks are its sprite under two blend modes.
class MenuItemSpriteBlended : public MenuItemSprite {
public:
    /// Null for a null sprite.
    static MenuItemSpriteBlended* create(pelio2d::Sprite* sprite, SenderCallback callback, const BlendMode& selected,
                                         const BlendMode& disabled);
    using MenuItemSprite::init;
    virtual bool init(pelio2d::Sprite* sprite, const BlendMode& selected, const BlendMode& disabled);
};

/// Shows "open" when the application behind the URL is installed, else the badge of the device's store. It opens
/// nothing by itself.
///
/// Offered to other books; the sample book doesn't use it.
class MenuItemStoreButton : public MenuItemSprite {
public:
    static MenuItemStoreButton* create(const std::string& url, SenderCallback callback);

    /// The badge that the last `create` chose.
    inline static std::string button_app_normal, button_app_hover;
};

} // namespace zu
