#pragma once

#include "platform/engine/base/Colour.h"

#include <string>

namespace pelio2d {
class Texture;
}

/// Textures that are cut, masked or tinted pixel by pixel on the CPU.
///
/// Buffers are RGBA, rows from the top, and are changed in place. Each texture has one reference, which belongs to the
/// caller: see `Ref::adopt`. A picture that cannot be loaded or made a texture raises `std::bad_alloc`. GL thread.
namespace zu {

/// The disc that fits the picture's width, with a smooth edge and a ring of that many pixels.
pelio2d::Texture* getRoundTexture(const char* path, float ringWidth, const pelio2d::RgbColour& ringColour);

/// Lowers each alpha to that of the mask. Beyond the mask, and without one, nothing stays.
unsigned char* getIntersectedImageData(unsigned char* pixels, int width, int height, const std::string& maskPath);
pelio2d::Texture* getIntersectedTexture(unsigned char* pixels, int width, int height, const std::string& maskPath);
pelio2d::Texture* getIntersectedTexture(const std::string& path, const std::string& maskPath);

/// Each pixel goes half the way to the colour.
pelio2d::Texture* getColoredTexture(unsigned char* pixels, int width, int height, const pelio2d::RgbColour& colour);
/// Each pixel takes the colour, and keeps only its alpha.
pelio2d::Texture* getSilhouetteTexture(const std::string& path, const pelio2d::RgbColour& colour);

} // namespace zu
