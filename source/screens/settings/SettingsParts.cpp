#include "screens/settings/SettingsParts.h"

#include "services/playtime/GameplayTimer.h"
#include "ui/widgets/Mirroring.h"

namespace zu {

using namespace pelio2d;

Label* makeGlyph(const std::string& glyph, float size, const RgbColour& colour)
{
    return makeLabel(glyph, fonts::icons, size, colour);
}

MenuItemText* makeGlyphButton(const std::string& name, const std::string& glyph, float size, const RgbColour& colour,
                              SenderCallback callback)
{
    MenuItemText* button = MenuItemText::create(glyph, std::move(callback), size, colour, fonts::icons);
    button->setName(name);
    return button;
}

void orientQuestionMark(Node& mark, const Vec2& anchor)
{
    // Where the mark is turned over, the anchor stays unmirrored, because the negative scale
    // already flips the mark to the other side of its position. Call this once per mark: a second
    // call would flip it back.
    const bool turnsOver = Shared::isRtlActive() && tr.getLanguage() != "he";
    mark.setAnchorPoint(turnsOver ? anchor : mirroredAnchor(anchor));
    if (turnsOver)
        mark.setScaleX(-mark.getScaleX());
}

Sprite* spriteOrStandIn(const std::string& file, const Size& size)
{
    if (Sprite* sprite = Sprite::create(file))
        return sprite;
    constexpr ByteColour grey{220, 220, 220, 255};
    auto* texture = pooled(new Texture);
    // A single grey pixel covers the whole requested size, so callers can lay out by the sprite's
    // content size as usual.
    texture->initWithData(&grey, PixelFormat::Rgba8888, 1, 1, size);
    return Sprite::create(texture);
}

Translator::Result remainingMinutes(WordOrder order)
{
    const std::string number = std::to_string(GameplayTimer::getInstance()->getTime() / millisecondsPerMinute);
    Translator::Result result = tr["LABEL_MINUTES"];
    // A reference into the result, so the edit changes its text and leaves the rest of the
    // translation as it was.
    std::string& text = result.getText();
    text = order == WordOrder::NumberFirst ? number + " " + text : text + " " + number;
    return result;
}

void goToMenu()
{
    // Without a callback nothing happens.
    if (const Callback callback = AccountServices::current().goToMenu())
        callback();
}

} // namespace zu
