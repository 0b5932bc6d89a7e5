/*
 * Builds menu items from ready-made nodes, from one sprite under several blend modes, or from
 * store badges. They all pass through `initWithCallback`, which stores the callback and hands the
 * base class a function that leads to the virtual `call`. That looks up the stored callbacks at
 * the moment of activation, so they can be exchanged at any time.
 */
#include "ui/widgets/MenuItemSprite.h"

#include "device/NativeManager.h"
#include "ui/effects/SpriteWithBlend.h"

namespace zu {

using namespace pelio2d;

MenuItemSprite* MenuItemSprite::create(Node* normal, Node* selected, Node* disabled, SenderCallback callback)
{
    return make<MenuItemSprite>(normal, selected, disabled, std::move(callback));
}

MenuItemSprite* MenuItemSprite::create(Node* normal, Node* selected, SenderCallback callback)
{
    return create(normal, selected, nullptr, std::move(callback));
}

bool MenuItemSprite::initWithCallback(Node* normal, Node* selected, Node* disabled, SenderCallback value)
{
    callback = std::move(value);
    return initWithSprites(normal, selected, disabled, [this](Object* sender) { call(sender); });
}

void MenuItemSprite::call(Object* sender)
{
    // Either callback may drop the last other reference to the item. This one keeps it alive until
    // `call` returns, as `callback` is still read after the pre-callback has run.
    const Ref<MenuItemSprite> alive(this);
    // Called through a copy, so that a callback may replace itself without destroying the function
    // that is running.
    if (const auto first = preCallback)
        first();
    // Read only now: a callback that the pre-callback has just set is the one that runs.
    if (const SenderCallback then = callback)
        then(sender);
}

void MenuItemSprite::replaceImages(const char* normal, const char* selected, const char* disabled)
{
    const auto sprite = [](const char* name) { return name ? Sprite::createWithFrameName(name) : nullptr; };
    replaceImages(sprite(normal), sprite(selected), sprite(disabled));
}

void MenuItemSprite::replaceImages(Node* normal, Node* selected, Node* disabled)
{
    setNormalImage(normal);
    setSelectedImage(selected);
    setDisabledImage(disabled);
}

MenuItemSpriteInOut* MenuItemSpriteInOut::create(Node* normal, Node* selected, Node* disabled, SenderCallback callback)
{
    return make<MenuItemSpriteInOut>(normal, selected, disabled, std::move(callback));
}

MenuItemSpriteInOut* MenuItemSpriteInOut::create(Node* normal, Node* selected, SenderCallback callback)
{
    return create(normal, selected, nullptr, std::move(callback));
}

MenuItemSpriteBlended* MenuItemSpriteBlended::create(Sprite* sprite, SenderCallback callback, const BlendMode& selected,
                                                     const BlendMode& disabled)
{
    auto* item = pooled(new MenuItemSpriteBlended);
    // Stored before `init`, which has no callback parameter and fetches it with `getCallback`.
    item->setCallback(std::move(callback));
    return item->init(sprite, selected, disabled) ? item : nullptr;
}

bool MenuItemSpriteBlended::init(Sprite* sprite, const BlendMode& selected, const BlendMode& disabled)
{
    // A new sprite from the same frame for each mode; the sprite passed in stays the normal look
    // and keeps its own blending.
    const auto blended = [&](const BlendMode& mode) {
        SpriteWithBlend* look = SpriteWithBlend::createWithSpriteFrame(sprite->spriteFrame());
        if (look)
            look->setBlendMode(mode);
        return look;
    };
    // The null test must come first, since `blended` dereferences the sprite. The callback is
    // passed on because `initWithCallback` overwrites the stored one.
    return sprite && initWithCallback(sprite, blended(selected), blended(disabled), getCallback());
}

MenuItemStoreButton* MenuItemStoreButton::create(const std::string& url, SenderCallback callback)
{
    NativeManager& device = *NativeManager::shared();
    const std::string badge = device.isAmazon() ? "images/store/btn_amazonstore" : "images/store/btn_playstore";
    // These names are shared by all store buttons and change with each `create`, even when the
    // "open" pictures are shown instead.
    button_app_normal = badge + "_normal.png";
    button_app_hover = badge + "_hover.png";

    // The URL serves only this test and is not kept; opening it is up to the callback.
    const bool isInstalled = device.canOpenUrl(url);
    const auto look = [&](const char* frame, const std::string& file) {
        return isInstalled ? Sprite::createWithFrameName(frame) : Sprite::create(file);
    };
    // Normal and disabled look alike but need a sprite each, as a node has only one parent.
    constexpr auto open = "more_games/btn_open_normal.png";
    return make<MenuItemStoreButton>(look(open, button_app_normal),
                                     look("more_games/btn_open_hover.png", button_app_hover),
                                     look(open, button_app_normal), std::move(callback));
}

} // namespace zu
