#pragma once

#include "platform/engine/base/Ref.h"
#include "platform/engine/render/Texture.h"

namespace pelio2d {
class ShaderProgram;
}

namespace DUD {

/// Shows the engine a texture that an animation draws into, and that stays the animation's.
class GLAPLTexture : public pelio2d::Texture {
public:
    bool initWithName(GLuint name, int width, int height);
    /// After the animation has rebuilt its GL resources.
    void setTextureName(GLuint name);

    /// The present picture, smoothed, in a texture that the copy owns. -1 stands for the own size; the copy reports
    /// that size in any case.
    pelio2d::Ref<GLAPLTexture> copy(float width, float height) const;

private:
    static pelio2d::ShaderProgram* copyProgram();
};

} // namespace DUD
