/*
 * Keeps the quad and the blur uniform of a sprite in step with the frame, the stage and the scale.
 * Each scale setter lets the base class store the factor first and calls setupShader after it,
 * because setBlurSize reads the factors in force.
 */
#include "animation/FrameSprite.h"

#include "animation/Core.h"
#include "platform/engine/render/ProgramState.h"

namespace DUD {

void FrameSprite::setScaleX(float factor)
{
    Sprite::setScaleX(factor);
    setupShader();
}

void FrameSprite::setScaleY(float factor)
{
    Sprite::setScaleY(factor);
    setupShader();
}

void FrameSprite::setScale(float factor)
{
    Sprite::setScale(factor);
    setupShader();
}

void FrameSprite::setScale(float x, float y)
{
    Sprite::setScale(x, y);
    setupShader();
}

void FrameSprite::onEnter()
{
    Sprite::onEnter();
    startUpdates();
}

void FrameSprite::onExit()
{
    Sprite::onExit();
    stopUpdates();
}

void FrameSprite::setTextureRect(const pelio2d::Rect& rect, bool rotated, const pelio2d::Size& untrimmedSize)
{
    Sprite::setTextureRect(rect, rotated, untrimmedSize);
    // Has to follow the base class, so that the frame's own place is what the quad ends up with.
    updateBoundingBox();
}

void FrameSprite::placeFrame(Core& core, uint32_t frame)
{
    const vec2 &offset = core.getDaoHandler()->getBoundingOffset(frame),
               &size = core.getDaoHandler()->getBoundingSize();
    const FileHeader& stage = core.getFileHeader();
    // On a stage 800 wide, offset 100 and size 200 give x = 100, or 800 - 100 - 200 = 500 when
    // flipped.
    const float x = isFlippedX() ? stage.width - offset.x - size.x : offset.x;
    const float y = isFlippedY() ? offset.y : stage.height - offset.y - size.y;
    quad.bottomLeft.position = {x, y, 0};
    quad.bottomRight.position = {x + size.x, y, 0};
    quad.topLeft.position = {x, y + size.y, 0};
    quad.topRight.position = {x + size.x, y + size.y, 0};
}

void FrameSprite::setBlurSize(const Core& core)
{
    const FileHeader& stage = core.getFileHeader();
    // A stage 500 wide at scale 0.5 is shown 250 wide, which gives 0.5 / 250 = 0.002.
    programState()->set("u_blurSize",
                        pelio2d::Vec2(0.5f / (stage.width * getScaleX()), 0.5f / (stage.height * getScaleY())));
}

} // namespace DUD
