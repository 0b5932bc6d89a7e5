#pragma once

#include "platform/engine/widgets/SpriteMenuItem.h"
#include "ui/widgets/MoveInOutProtocol.h"
#include "ui/widgets/Theme.h"

namespace zu {

/// An item made from picture files, with a callback that can be replaced. An empty name is no image.
class MenuItemImage : public pelio2d::ImageMenuItem {
public:
    explicit MenuItemImage(SenderCallback callback) : callback(std::move(callback)) {}

    /// Null when the normal picture is missing.
    static MenuItemImage* create(const std::string& normal, const std::string& selected,
                                 const std::string& disabled = {}, SenderCallback callback = {});
    static MenuItemImage* create(const std::string& normal, const std::string& selected, SenderCallback callback);

    virtual SenderCallback getCallback() const { return callback; }
    virtual void setCallback(SenderCallback value) { callback = std::move(value); }
    virtual void call(pelio2d::Object* sender) { callBack(callback, sender); }
    void replaceImages(const std::string& normal, const std::string& selected, const std::string& disabled);

protected:
    [[nodiscard]] bool initWithFiles(const std::string& normal, const std::string& selected,
                                     const std::string& disabled);

private:
    SenderCallback callback;
};

/// The same with two resting places.
///
/// Offered to other books; the sample book doesn't use it.
class MenuItemImageInOut : public MenuItemImage, public MoveInOutProtocol {
public:
    using MenuItemImage::MenuItemImage;

    /// A null name is no image either.
    static MenuItemImageInOut* create(const char* normal, const char* selected, const char* disabled = nullptr,
                                      SenderCallback callback = {});
    static MenuItemImageInOut* create(const char* normal, const char* selected, SenderCallback callback);
};

} // namespace zu
