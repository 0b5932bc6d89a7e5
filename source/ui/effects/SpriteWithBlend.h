#pragma once

#include "platform/engine/scene/Sprite.h"
#include "ui/effects/BlendMode.h"

namespace zu {

/// A sprite that draws its texture through a blend mode; until it gets one it is a plain sprite.
class SpriteWithBlend : public pelio2d::Sprite {
public:
    /// Each is null without its picture.
    static SpriteWithBlend* create();
    static SpriteWithBlend* create(const std::string& file);
    static SpriteWithBlend* create(const std::string& file, const pelio2d::Rect& rect);
    static SpriteWithBlend* createWithTexture(pelio2d::Texture* texture);
    static SpriteWithBlend* createWithTexture(pelio2d::Texture* texture, const pelio2d::Rect& rect,
                                              bool rotated = false);
    static SpriteWithBlend* createWithSpriteFrame(pelio2d::SpriteFrame* frame);
    static SpriteWithBlend* createWithSpriteFrameName(const std::string& name);

    virtual void setBlendMode(const BlendMode& mode);
    BlendMode getBlendMode() const { return blendMode; }

private:
    template <class Initialise>
    static SpriteWithBlend* make(Initialise initialise);

    BlendMode blendMode{pelio2d::FloatColour(1, 1, 1, 1)};
};

} // namespace zu
