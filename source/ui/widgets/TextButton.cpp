/*
 * Creates a nine-part button from the picture for the device, then colours it and gives it its
 * label.
 */
#include "ui/widgets/TextButton.h"

namespace zu {

using namespace pelio2d;

Button9png* makeTextButton(TextLabel* label, const RgbColour& colour, const Vec2& margin, SenderCallback callback,
                           const Vec2& labelOffset)
{
    const char* image = phoneOrTablet("images/settings/button_phone.png", "images/settings/button_tablet.png");
    // On a phone the insets are one unit wide and start at 39.5, which leaves the round corners
    // outside them.
    const float cap = phoneOrTablet(39.5f, 32.5f);
    Button9png* button = Button9png::create(image, image, std::move(callback), Rect(), Rect(cap, cap, 1, 1));
    if (button) {
        button->setNormalColor(colour);
        button->setLabel(label, margin.x, margin.y, true, labelOffset);
    }
    return button;
}

} // namespace zu
