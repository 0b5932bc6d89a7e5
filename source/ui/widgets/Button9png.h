#pragma once

#include "platform/engine/scene/NinePatch.h"
#include "platform/engine/text/TextLabel.h"
#include "platform/engine/widgets/MenuItem.h"
#include "ui/widgets/Theme.h"

namespace zu {

/// A text button of any size, drawn from nine-patch pictures that are tinted.
class Button9png : public pelio2d::MenuItem {
public:
    using Rect = pelio2d::Rect;

    /// Each is null when a picture is missing. The label is not used: attach one with `setLabel`.
    static Button9png* create(const std::string& normalFile, const std::string& hoverFile, SenderCallback callback,
                              const Rect& region, const Rect& capInsets, pelio2d::TextLabel* label = nullptr);
    /// An empty name means no disabled look.
    static Button9png* create(const std::string& normalFile, const std::string& hoverFile,
                              const std::string& disabledFile, SenderCallback callback, const Rect& region,
                              const Rect& capInsets, pelio2d::TextLabel* label = nullptr);
    /// With the widths of the picture's borders. A negative right or bottom one is like the left or top one.
    static Button9png* create(const std::string& normalFile, const std::string& hoverFile, const pelio2d::Size& size,
                              SenderCallback callback, float left, float top, float right = -1, float bottom = -1);
    [[nodiscard]] bool initWithNormalImage(const std::string& normalFile, const std::string& hoverFile,
                                           const std::string& disabledFile, const Rect& region, const Rect& capInsets,
                                           pelio2d::TextLabel* label = nullptr);

    void setSize(const pelio2d::Size& size);
    /// Puts the label in the middle, shifted by the offset. Resized, the button fits it with these margins.
    void setLabel(pelio2d::TextLabel* label, float marginX, float marginY, bool resize,
                  const pelio2d::Vec2& offset = {});
    void setText(const std::string& text, bool resize);

    /// The pressed look may follow, half as bright. Colours tint the pictures, not the label.
    void setNormalColor(const pelio2d::RgbColour& colour, bool alsoHover = true);
    void setHoverColor(const pelio2d::RgbColour& colour) { hoverImage->setColor(colour); }
    void setDisabledColor(const pelio2d::RgbColour& colour);

    void setCallback(SenderCallback value) { callback = std::move(value); }
    void call(pelio2d::Object* sender);

    void selected() override;
    void unselected() override;
    void setEnabled(bool on) override;
    void updateImagesVisibility();
    /// The pictures of a button are fixed: this changes nothing.
    void replaceImages(const char* normal, const char* hover, const char* disabled) {}

private:
    void showOnly(const pelio2d::NinePatch* image);

    SenderCallback callback;
    pelio2d::Ref<pelio2d::NinePatch> normalImage, hoverImage, disabledImage;
    pelio2d::Ref<pelio2d::TextLabel> label;
};

} // namespace zu
