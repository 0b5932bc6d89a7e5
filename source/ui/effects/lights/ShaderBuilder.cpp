/*
 * Holds the GLSL texts of the lights and pairs them by kind. The vertex stages pass on positions
 * in units of the light's distance, from which the fragment stages work out the brightness.
 */
#include "ui/effects/lights/ShaderBuilder.h"

namespace zu::Lights {

const char* const LightShaders::radialLight_v = R"(
attribute lowp vec4 a_position;
uniform mediump mat4 u_matrix;
varying lowp vec4 v_position;
void main()
{
    gl_Position = a_position * u_matrix;
    v_position = a_position;
}
)";

// Half way out this gives half of u_color. In the square's corners the factor falls to about
// -0.41, which a fixed-point target clamps to 0.
const char* const LightShaders::radialLight_f = R"(
precision lowp float;
uniform lowp vec4 u_color;
varying lowp vec4 v_position;
void main()
{
    gl_FragColor = u_color * (1.0 - length(v_position.xy));
}
)";

// The square becomes a trapezoid: x = -1 keeps the half height 0.8, while x = 1 moves to 0.25 with
// 0.8 - 0.4 = 0.4.
const char* const LightShaders::spotLight_v = R"(
attribute lowp vec4 a_position;
uniform mediump mat4 u_matrix;
varying lowp vec4 v_position;
const float cutSize = 0.4;
const float heightScale = 0.8;
void main()
{
    float cut = max(0.0, sign(a_position.x));
    v_position = vec4(min(0.25, a_position.x), a_position.y * heightScale - cutSize * sign(a_position.y) * cut, 0.0, 1.0);
    gl_Position = v_position * u_matrix;
}
)";

// DistToLine is the distance to the line x = 0.25, so the bright area is a parabola around the
// node. At (-0.5, 0) the factor is (1 + 0.25 * 30) * 0.5 = 4.25, which is why a low intensity
// suffices.
const char* const LightShaders::spotLight_f = R"(
precision lowp float;
uniform lowp vec4 u_color;
varying lowp vec4 v_position;
float DistToLine(vec2 point)
{
    return abs(dot(normalize(vec2(-0.2, 0.0)), vec2(0.25, 0.1) - point));
}
void main()
{
    float len = length(v_position.xy);
    gl_FragColor = u_color * (1.0 - (len - DistToLine(v_position.xy)) * 30.0) * max(1.0 - len, 0.0);
}
)";

// None has no entry, so getShaderCode throws for it.
const std::map<LightKind, ShaderBuilder::Shader> ShaderBuilder::Support::shaders = {
    {LightKind::Spot, {LightShaders::spotLight_v, LightShaders::spotLight_f}},
    {LightKind::Radial, {LightShaders::radialLight_v, LightShaders::radialLight_f}},
};

} // namespace zu::Lights
