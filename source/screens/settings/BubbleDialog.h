#pragma once

#include "ui/dialogs/Abstract_Dialog.h"

namespace zu {

/// A speech bubble without a frame, which a touch that ends outside closes.
///
/// It has no size. Its origin is put on the button that it belongs to, whose glyph it repeats above the dimmer.
class BubbleDialog : public Abstract_Dialog {
public:
    void openAt(const pelio2d::Node& button);
    void onTouchEnded(pelio2d::Touch& touch, pelio2d::Event& event) override;

protected:
    /// Anchor and position are those of a left-to-right layout.
    void addBubble(const pelio2d::Size& size, const pelio2d::Vec2& anchor, const pelio2d::Vec2& position);
    /// Unrotated, it hangs from that point of the bubble.
    void addArrow(const pelio2d::Vec2& position, float rotation);

    pelio2d::Ref<pelio2d::Node> bubble;
};

} // namespace zu
