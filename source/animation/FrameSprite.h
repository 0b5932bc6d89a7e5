#pragma once

#include "core/AppLifeListener.h"
#include "platform/engine/scene/Sprite.h"

#include <cstdint>

namespace DUD {

class Core;

/// A sprite that shows frames of an animation.
///
/// It is as large as the stage, but the texture holds only a frame's bounding rectangle, which lies elsewhere on the
/// stage in every frame: the quad covers just that. Its program smooths, and looks half a pixel around for it.
class FrameSprite : public pelio2d::Sprite, public zu::AppLifeListener {
public:
    virtual void setupShader() = 0;
    virtual void updateBoundingBox() = 0;

    void setScaleX(float factor) override;
    void setScaleY(float factor) override;
    void setScale(float factor) override;
    void setScale(float x, float y) override;
    void onEnter() override;
    void onExit() override;
    void setTextureRect(const pelio2d::Rect& rect, bool rotated, const pelio2d::Size& untrimmedSize) override;
    using Sprite::setTextureRect;

protected:
    /// Puts the quad where this frame of the file lies. Node space has y up, the stage y down.
    void placeFrame(Core& core, uint32_t frame);
    /// Half a pixel of the stage as it is shown, in texture coordinates.
    void setBlurSize(const Core& core);
};

} // namespace DUD
