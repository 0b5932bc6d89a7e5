#pragma once

#include "platform/engine/render/Texture.h"

namespace zu {

/// Copies a texture pixel for pixel, without blending, into the bound framebuffer; x and y are its lower left corner.
///
/// A software rasteriser does this ten times faster than it draws the same picture as a quad. It takes OpenGL ES 3,
/// which most drivers give when asked for 2. False, with nothing done, without that, under a stencil clip and into a
/// multisampled framebuffer: the caller then draws.
[[nodiscard]] bool blit(const pelio2d::Texture& texture, int x, int y);

} // namespace zu
