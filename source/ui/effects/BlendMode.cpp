/*
 * Writes a fragment shader for each blend mode out of three pieces: a source for the blend colour,
 * the mode's functions and a result expression. The base constructor stores the colour, or also
 * paints a gradient into a texture; `build`, called from the mode's constructor, then picks the
 * matching colour source, gets the program and sets the uniforms. Programs are shared by their
 * text, while the uniforms live in a program state, so two tints of one mode need only one
 * compilation.
 */
#include "ui/effects/BlendMode.h"

#include "platform/engine/render/Image.h"
#include "platform/engine/render/ShaderProgram.h"

#include <algorithm>
#include <cmath>
#include <map>
#include <vector>

namespace zu {

using namespace pelio2d;

// Two halves give 1 - 0.5 * 0.5 = 0.75. Black as the blend colour leaves the texel's colour alone.
const char* const screenFunc = R"(
vec4 blendScreen(vec4 t, vec4 b) { return vec4(1.0 - (1.0 - t.rgb) * (1.0 - b.rgb), t.a * b.a); })";

const char* const multiplyFunc = R"(
vec4 blendMultiply(vec4 t, vec4 b) { return t * b; })";

// The brightness of the whole texel picks the branch, so its three channels are treated alike. A
// blend colour of 0.5 changes nothing: 0.4 gives 2 * 0.4 * 0.5 = 0.4, and 0.8 gives 1 - 2 * 0.2 *
// 0.5 = 0.8. The blend colour's alpha plays no part.
const char* const overlayFunc = R"(
vec4 blendOverlay(vec4 t, vec4 b)
{
    if (t.a < 0.95)
        return t;
    if (dot(t.rgb, vec3(0.299, 0.587, 0.114)) < 0.5)
        return min(2.0 * vec4(t.rgb * b.rgb, t.a), 1.0);
    return vec4(min(1.0 - 2.0 * (1.0 - t.rgb) * (1.0 - b.rgb), 1.0), t.a);
})";

// Hue, saturation and value, each from 0 to 1; pure green gives (1/3, 1, 1). The tiny addends keep
// the divisions defined for greys, where `d` is 0, and for black, where `q.x` is 0 too.
const char* const rgb2hsv = R"(
highp vec3 rgb2hsv(highp vec3 c)
{
    highp vec4 p = c.g >= c.b ? vec4(c.g, c.b, 0.0, -1.0 / 3.0) : vec4(c.b, c.g, -1.0, 2.0 / 3.0);
    highp vec4 q = c.r >= p.x ? vec4(c.r, p.yzx) : vec4(p.xyw, c.r);
    highp float d = q.x - min(q.w, q.y);
    return vec3(abs(q.z + (q.w - q.y) / (6.0 * d + 1.0e-10)), d / (q.x + 1.0e-10), q.x);
})";

const char* const hsv2rgb = R"(
vec3 hsv2rgb(vec3 c)
{
    vec3 k = abs(fract(c.x + vec3(1.0, 2.0 / 3.0, 1.0 / 3.0)) * 6.0 - 3.0);
    return c.z * (1.0 + (clamp(k - 1.0, 0.0, 1.0) - 1.0) * c.y);
})";

const char* const colorFunc = R"(
vec4 colorFunc(vec4 t, vec4 b) { return vec4(hsv2rgb(vec3(rgb2hsv(b.rgb).xy, rgb2hsv(t.rgb).z)), t.a * b.a); })";

const char* const negativFunc = R"(
vec4 blendNegativ(vec4 t) { return vec4(1.0 - t.rgb, t.a); })";

// The grey lies midway between the smallest and the largest channel: (0.2, 0.4, 0.6) gives 0.4.
const char* const colorFuncDesaturate = R"(
vec4 desaturate(vec4 t, float power)
{
    float grey = (min(t.r, min(t.g, t.b)) + max(t.r, max(t.g, t.b))) * 0.5;
    return vec4(grey + t.rgb * (1.0 - power), t.a);
})";

namespace {

// Sprites arrive in world space.
constexpr auto vertexSource = R"(
attribute vec4 a_position;
attribute vec2 a_texCoord;
varying highp vec2 texCoord;
void main()
{
    texCoord = a_texCoord;
    gl_Position = pelio_projection * a_position;
})";

constexpr auto plainColour = R"(
uniform mediump vec4 u_blendColor;
vec4 blendColour() { return u_blendColor; })";

// Turns the texture coordinate about the sprite's middle and uses the turned x to look up the
// gradient. At 0 degrees that is `texCoord.x`, at 90 degrees 1 - `texCoord.y`. A linear gradient
// has a single row, so its second coordinate doesn't matter.
constexpr auto gradientColour = R"(
uniform highp float u_blendAngle;
uniform highp sampler2D u_blendTexture;
vec4 blendColour()
{
    vec2 c = 2.0 * texCoord - 1.0;
    return texture2D(u_blendTexture, vec2((cos(u_blendAngle) * c.x - sin(u_blendAngle) * c.y + 1.0) / 2.0, texCoord.y));
})";

std::string fragmentText(const char* blendColour, const std::string& functions, const std::string& result)
{
    return "varying highp vec2 texCoord;\nuniform highp float u_power;" + (blendColour + functions) +
           "\nvoid main() { vec4 t = texture2D(pelio_texture, texCoord), b = blendColour(); gl_FragColor = " + result +
           "; }";
}

/// Compiling takes milliseconds, and a button bar has dozens of blended sprites.
ShaderProgram* sharedProgram(const std::string& fragment)
{
    // The map is never destroyed, so no program is released during the teardown of statics at
    // exit. A program that failed to compile stays null in it and is tried again at the next
    // request.
    static auto& programs = *new std::map<std::string, Ref<ShaderProgram>>;
    Ref<ShaderProgram>& program = programs[fragment];
    if (!program)
        program = ShaderProgram::create(vertexSource, fragment);
    return program;
}

std::string hueFunctions()
{
    // GLSL wants a function declared before its use, so `colorFunc` comes last.
    return std::string(rgb2hsv) + hsv2rgb + colorFunc;
}

constexpr auto screen = "blendScreen(t, b)", multiply = "blendMultiply(t, b)", overlay = "blendOverlay(t, b)",
               hue = "colorFunc(t, b)";

} // namespace

BlendMode::BlendMode(const FloatColour& colour) : fragmentSource(fragmentText(plainColour, "", "t")), colour(colour) {}

BlendMode::BlendMode(const Gradient& value) : BlendMode(value.startColor)
{
    gradient = value;
    generateBlendTexture();
}

void BlendMode::initShaderProgram()
{
    ShaderProgram* program = sharedProgram(fragmentSource);
    programState = program ? ProgramState::create(program) : nullptr;
}

void BlendMode::generateBlendTexture()
{
    gradientTexture = Ref<Texture>::adopt(new Texture);
    // With another type the texture stays without data, but it exists, so `build` still chooses
    // the gradient source.
    if (gradient.type != Gradient::linear && gradient.type != Gradient::radial)
        return;
    const bool isLinear = gradient.type == Gradient::linear;
    const int width = isLinear ? 256 : 64, height = isLinear ? 1 : 64;
    const FloatColour &from = gradient.startColor, &to = gradient.endColor;
    std::vector<uint8_t> bytes;
    for (int row = 0; row < height; ++row) {
        for (int column = 0; column < width; ++column) {
            // From 0 to 255.
            const float way =
                isLinear ? float(column) : float(std::min(32.0, std::hypot(32 - row, 32 - column)) / 32 * 255);
            // The two weights add up to 255, which also scales the parts from 0..1 to bytes. From
            // 0.2 to 1 at 51: 0.2 * 204 + 1 * 51 = 91.8, cut to 91. Parts above 1 wouldn't fit
            // into a byte.
            for (const auto& [start, end] : {std::pair(from.r, to.r), {from.g, to.g}, {from.b, to.b}, {from.a, to.a}})
                bytes.push_back(uint8_t(int(start * (255 - way) + end * way)));
        }
    }
    gradientTexture->initWithData(bytes.data(), PixelFormat::Rgba8888, width, height, Size(width, height));
}

void BlendMode::build(const std::string& functions, const std::string& result, float power)
{
    fragmentSource = fragmentText(gradientTexture ? gradientColour : plainColour, functions, result);
    initShaderProgram();
    // Without a program there is no state to hold uniforms, and `getGLProgramState` stays null.
    if (!programState)
        return;
    programState->set("u_power", power);
    if (!gradientTexture)
        return programState->set("u_blendColor", colour.r, colour.g, colour.b, colour.a);
    programState->set("u_blendTexture", gradientTexture.get());
    programState->set("u_blendAngle", gradient.angle * float(M_PI / 180));
}

// clang-format off
BlendScreen::BlendScreen(const FloatColour& colour) : BlendMode(colour) { build(screenFunc, screen); }
BlendScreen::BlendScreen(const Gradient& gradient) : BlendMode(gradient) { build(screenFunc, screen); }
BlendMultiply::BlendMultiply(const FloatColour& colour) : BlendMode(colour) { build(multiplyFunc, multiply); }
BlendMultiply::BlendMultiply(const Gradient& gradient) : BlendMode(gradient) { build(multiplyFunc, multiply); }
BlendOverlay::BlendOverlay(const FloatColour& colour) : BlendMode(colour) { build(overlayFunc, overlay); }
BlendOverlay::BlendOverlay(const Gradient& gradient) : BlendMode(gradient) { build(overlayFunc, overlay); }
BlendColor::BlendColor(const FloatColour& colour) : BlendMode(colour) { build(hueFunctions(), hue); }
BlendColor::BlendColor(const Gradient& gradient) : BlendMode(gradient) { build(hueFunctions(), hue); }
// clang-format on

BlendColorWithIntensity::BlendColorWithIntensity(const FloatColour& colour, float power) : BlendMode(colour)
{
    build(hueFunctions(), "mix(t, colorFunc(t, b), u_power)", power);
}

void BlendColorWithIntensity::setPower(float power)
{
    // Only the uniform changes; the shader text and the compiled program stay.
    if (getGLProgramState())
        getGLProgramState()->set("u_power", power);
}

BlendNegativ::BlendNegativ() : BlendMode(FloatColour(1, 1, 1, 1))
{
    // The expression doesn't use `b`; the white merely satisfies the base constructor.
    build(negativFunc, "blendNegativ(t)");
}

BlendDesaturate::BlendDesaturate(float power) : BlendMode(FloatColour(0, 0, 0, 1))
{
    build(colorFuncDesaturate, "desaturate(t, u_power)", power);
}

BlendDesaturateOverlay::BlendDesaturateOverlay(float power, const FloatColour& colour) : BlendMode(colour)
{
    // The overlay works on the greyed texel, so the grey decides between its dark and light
    // branch.
    build(std::string(colorFuncDesaturate) + overlayFunc, "blendOverlay(desaturate(t, u_power), b)", power);
}

} // namespace zu
