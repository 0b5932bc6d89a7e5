#pragma once

#include "platform/engine/scene/Sprite.h"

/// Small helpers of the labels that are made from textures.
namespace Function {

/// The sprite shows the whole texture, at the texture's size.
void setTexAndUseTheRect(pelio2d::Sprite* sprite, pelio2d::Texture* texture);

/// A texture of one colour, whose parts run from 0 to 1. Where the GPU needs it, the sides are raised to powers of two.
/// Null when it cannot be made.
pelio2d::Ref<pelio2d::Texture> createPLTexture2DWithSize(const pelio2d::Size& size, pelio2d::PixelFormat format,
                                                         float red, float green, float blue, float alpha);

/// Degrees, anticlockwise: more than 0, at most 360.
float calAngleFromCosAndSin(float cosine, float sine);

} // namespace Function
