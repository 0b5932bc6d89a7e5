/*
 * Builds menu items from picture files and routes their activation through the item's own `call`.
 * The constructor stores the callback, and `initWithFiles` gives the base class a function that
 * looks it up only when it runs, so a callback set later takes effect without another init. The
 * shorter `create` overloads end in the longer ones.
 */
#include "ui/widgets/MenuItemImage.h"

#include "platform/engine/scene/Sprite.h"

namespace zu {

using namespace pelio2d;

MenuItemImage* MenuItemImage::create(const std::string& normal, const std::string& selected,
                                     const std::string& disabled, SenderCallback callback)
{
    auto* item = pooled(new MenuItemImage(std::move(callback)));
    return item->initWithFiles(normal, selected, disabled) ? item : nullptr;
}

MenuItemImage* MenuItemImage::create(const std::string& normal, const std::string& selected, SenderCallback callback)
{
    return create(normal, selected, {}, std::move(callback));
}

bool MenuItemImage::initWithFiles(const std::string& normal, const std::string& selected, const std::string& disabled)
{
    return initWithImages(normal, selected, disabled, [this](Object* sender) { call(sender); });
}

void MenuItemImage::replaceImages(const std::string& normal, const std::string& selected, const std::string& disabled)
{
    // All three setters run each time, with null for an empty name, so leaving a name empty is not
    // a way to keep the former picture.
    const auto picture = [](const std::string& file) { return file.empty() ? nullptr : Sprite::create(file); };
    setNormalImage(picture(normal));
    setSelectedImage(picture(selected));
    setDisabledImage(picture(disabled));
}

MenuItemImageInOut* MenuItemImageInOut::create(const char* normal, const char* selected, const char* disabled,
                                               SenderCallback callback)
{
    // A `std::string` must not be built from a null pointer, so null becomes the empty name.
    const auto name = [](const char* file) { return file ? file : ""; };
    auto* item = pooled(new MenuItemImageInOut(std::move(callback)));
    return item->initWithFiles(name(normal), name(selected), name(disabled)) ? item : nullptr;
}

MenuItemImageInOut* MenuItemImageInOut::create(const char* normal, const char* selected, SenderCallback callback)
{
    return create(normal, selected, nullptr, std::move(callback));
}

} // namespace zu
