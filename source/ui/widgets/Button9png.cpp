/*
 * Loads up to three nine-patch pictures as children of one menu item and keeps exactly one of them
 * visible, depending on whether the button is idle, pressed or disabled. The `create` functions
 * end in `initWithNormalImage`, which must succeed before the button can be tinted, because the
 * colour setters for the idle and pressed looks use their pictures unchecked. Size changes go
 * through `setSize`, so that the pictures and the touchable content size stay equal.
 */
#include "ui/widgets/Button9png.h"

#include "platform/engine/render/TextureCache.h"
#include "platform/package/Log.h"

namespace zu {

using namespace pelio2d;

Button9png* Button9png::create(const std::string& normalFile, const std::string& hoverFile, SenderCallback callback,
                               const Rect& region, const Rect& capInsets, TextLabel* label)
{
    return create(normalFile, hoverFile, "", std::move(callback), region, capInsets, label);
}

Button9png* Button9png::create(const std::string& normalFile, const std::string& hoverFile,
                               const std::string& disabledFile, SenderCallback callback, const Rect& region,
                               const Rect& capInsets, TextLabel* label)
{
    auto* button = pooled(new Button9png);
    button->setCallback(std::move(callback));
    return button->initWithNormalImage(normalFile, hoverFile, disabledFile, region, capInsets, label) ? button
                                                                                                      : nullptr;
}

Button9png* Button9png::create(const std::string& normalFile, const std::string& hoverFile, const Size& size,
                               SenderCallback callback, float left, float top, float right, float bottom)
{
    const Texture* picture = TextureCache::add(normalFile);
    if (!picture)
        return nullptr;
    // For a picture of 40 x 30 with left 10, top 8 and the other two negative, the borders take 20
    // x 16, and the stretched middle starts at (10, 8) and measures 20 x 14.
    const Size borders(left + (right < 0 ? left : right), top + (bottom < 0 ? top : bottom));
    Button9png* button =
        create(normalFile, hoverFile, std::move(callback), Rect(), Rect({left, top}, picture->contentSize() - borders));
    if (button)
        button->setSize(size);
    return button;
}

bool Button9png::initWithNormalImage(const std::string& normalFile, const std::string& hoverFile,
                                     const std::string& disabledFile, const Rect& region, const Rect& capInsets,
                                     TextLabel*)
{
    // The action looks the callback up at each press, so `setCallback` also works after this.
    setAction([this](Object* sender) { call(sender); });
    const auto load = [&](Ref<NinePatch>& image, const std::string& file) {
        image = place(*this, NinePatch::create(file, region, capInsets), {});
        if (image)
            image->setAnchorPoint({0, 0});
        return bool(image);
    };
    if (!load(normalImage, normalFile) || !load(hoverImage, hoverFile))
        return false;
    if (!disabledFile.empty()) {
        logLine("disabledImageName");
        if (!load(disabledImage, disabledFile))
            return false;
        logLine("disabledImage");
    }
    // From here on one picture shows. The button starts at the natural size of the normal picture,
    // and the others are stretched to it.
    showOnly(normalImage);
    setSize(Size(normalImage->getContentSize()));
    return true;
}

void Button9png::setSize(const Size& size)
{
    if (!normalImage)
        return;
    for (const auto& image : {normalImage, hoverImage, disabledImage})
        if (image)
            image->setContentSize(size);
    setContentSize(size);
}

void Button9png::setLabel(TextLabel* value, float marginX, float marginY, bool resize, const Vec2& offset)
{
    label = value;
    if (!label)
        return;
    // The margins count on both sides, the offset once: a 100 x 20 label with margins 10 and 5 and
    // offset (0, 4) makes a 120 x 34 button. This comes before the label is placed, since the
    // middle moves with the size.
    if (resize)
        setSize(label->getContentSize() + Size(2 * marginX, 2 * marginY) + offset);
    place(*this, value, middleOf(*this) + offset);
}

void Button9png::setText(const std::string& text, bool resize)
{
    if (!label)
        return;
    label->setString(text);
    if (!resize)
        return;
    // Measured before the resize, so that the shift given to `setLabel` survives it. The margins
    // given there are not kept: the new width is the label's plus 20, the height the label's own.
    const Vec2 offset = label->getPosition() - middleOf(*this);
    setSize(label->getContentSize() + Size(20, 0));
    label->setPosition(middleOf(*this) + offset);
}

void Button9png::setNormalColor(const RgbColour& colour, bool alsoHover)
{
    normalImage->setColor(colour);
    // Shifting halves each channel and rounds down: (200, 101, 50) becomes (100, 50, 25).
    if (alsoHover)
        setHoverColor(RgbColour(colour.r >> 1, colour.g >> 1, colour.b >> 1));
}

void Button9png::setDisabledColor(const RgbColour& colour)
{
    if (disabledImage)
        disabledImage->setColor(colour);
}

void Button9png::call(Object* sender)
{
    // Runs a copy, so the callback may call `setCallback` without destroying the function that is
    // still running.
    if (const SenderCallback called = callback)
        called(sender);
}

void Button9png::showOnly(const NinePatch* shown)
{
    for (const auto& image : {normalImage, hoverImage, disabledImage})
        if (image)
            image->setVisible(image == shown);
}

void Button9png::selected()
{
    MenuItem::selected();
    showOnly(hoverImage);
}

void Button9png::unselected()
{
    MenuItem::unselected();
    showOnly(normalImage);
}

void Button9png::setEnabled(bool on)
{
    if (on == isEnabled())
        return;
    MenuItem::setEnabled(on);
    updateImagesVisibility();
}

void Button9png::updateImagesVisibility()
{
    // Without a disabled picture the normal one stays, so the button never goes blank.
    showOnly(!isEnabled() && disabledImage ? disabledImage : normalImage);
}

} // namespace zu
