#pragma once

#include "platform/engine/base/Colour.h"
#include "platform/engine/render/ProgramState.h"
#include "platform/engine/render/Texture.h"

#include <string>

namespace zu {

struct Gradient {
    static constexpr int linear = 0, radial = 1;

    pelio2d::FloatColour startColor, endColor;
    int type = linear;
    /// Degrees.
    float angle = 0;
};

/// A way to tint, grey or invert a sprite: a small shader program with its uniforms. See `SpriteWithBlend`.
///
/// A value; its copies share the program state. The modes below differ only in their constructors, so they may be
/// sliced to this class. Equal shader texts share one compiled program. A sprite's own colour and opacity don't reach
/// the result. GL thread.
class BlendMode {
public:
    /// These two have no program until `initShaderProgram`, which then shows the texture as it is.
    explicit BlendMode(const pelio2d::FloatColour& colour);
    explicit BlendMode(const Gradient& gradient);

    pelio2d::ProgramState* getGLProgramState() const { return programState; }
    void initShaderProgram();
    void generateBlendTexture();

protected:
    /// Builds the program and sets the colour or gradient. The result is an expression of the texel `t`, the blend
    /// colour `b` and `u_power`.
    void build(const std::string& functions, const std::string& result, float power = 0);

private:
    std::string fragmentSource;
    pelio2d::Ref<pelio2d::ProgramState> programState;
    pelio2d::FloatColour colour;
    Gradient gradient;
    pelio2d::Ref<pelio2d::Texture> gradientTexture;
};

// The shader functions of the modes.
extern const char *const screenFunc,
    *const multiplyFunc, *const overlayFunc, *const rgb2hsv, *const hsv2rgb, *const colorFunc,
                                                                                 *const negativFunc,
                                                                                     *const colorFuncDesaturate;

/// Lightens.
struct BlendScreen : BlendMode {
    explicit BlendScreen(const pelio2d::FloatColour& colour);
    explicit BlendScreen(const Gradient& gradient);
};

/// Darkens.
struct BlendMultiply : BlendMode {
    explicit BlendMultiply(const pelio2d::FloatColour& colour);
    explicit BlendMultiply(const Gradient& gradient);
};

/// Multiplies dark texels and screens light ones. Translucent texels stay as they are.
struct BlendOverlay : BlendMode {
    explicit BlendOverlay(const pelio2d::FloatColour& colour);
    explicit BlendOverlay(const Gradient& gradient);
};

/// The blend colour's hue and saturation with the texel's brightness.
struct BlendColor : BlendMode {
    explicit BlendColor(const pelio2d::FloatColour& colour);
    explicit BlendColor(const Gradient& gradient);
};

/// From the texel at power 0 to `BlendColor` at 1.
struct BlendColorWithIntensity : BlendMode {
    BlendColorWithIntensity(const pelio2d::FloatColour& colour, float power);
    /// For every sprite that has this mode or a copy of it.
    void setPower(float power);
};

struct BlendNegativ : BlendMode {
    BlendNegativ();
};

/// The texel's grey, plus the share 1 - power of its colour.
struct BlendDesaturate : BlendMode {
    explicit BlendDesaturate(float power);
};

struct BlendDesaturateOverlay : BlendMode {
    BlendDesaturateOverlay(float power, const pelio2d::FloatColour& colour);
};

} // namespace zu
