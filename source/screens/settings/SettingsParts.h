#pragma once

#include "platform/engine/scene/Sprite.h"
#include "ui/widgets/MenuItemText.h"

/// Small pieces that several dialogs of the settings are built from.
namespace zu {

/// Glyphs of the icon font.
namespace glyphs {
constexpr auto help = "\uF059", info = "\uF05A";
}

/// Pooled; null when its `init` fails.
template <class T, class... Arguments>
T* createAndInit(Arguments... arguments)
{
    T* node = pelio2d::pooled(new T);
    return node->init(arguments...) ? node : nullptr;
}

Label* makeGlyph(const std::string& glyph, float size, const pelio2d::RgbColour& colour);
MenuItemText* makeGlyphButton(const std::string& name, const std::string& glyph, float size,
                              const pelio2d::RgbColour& colour, SenderCallback callback);
/// Makes a question mark lie on the same side of its position as its mirror image in a left-to-right layout. Hebrew
/// keeps the Latin shape; the other right-to-left languages turn it over.
void orientQuestionMark(pelio2d::Node& mark, const pelio2d::Vec2& anchor);

/// Where the picture is missing, a grey rectangle of this size stands in, so that the control can still be used.
pelio2d::Sprite* spriteOrStandIn(const std::string& file, const pelio2d::Size& size);

/// What is left of today's play time, as "12 minutes" or with the unit first.
enum class WordOrder { NumberFirst, UnitFirst };
Translator::Result remainingMinutes(WordOrder order = WordOrder::NumberFirst);

/// Has the main menu built anew, if anybody knows how.
void goToMenu();

} // namespace zu
