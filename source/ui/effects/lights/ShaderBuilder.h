#pragma once

#include "ui/effects/lights/LightKind.h"

#include <map>

namespace zu::Lights {

/// The GLSL texts of the two kinds of light, which the package's shader files repeat.
///
/// They take the corners (±1, ±1) as `a_position`, multiply them as row vectors by `u_matrix`, and shine in `u_color`.
///
/// Offered to other books; the sample book doesn't use them.
namespace LightShaders {
extern const char *const spotLight_v, *const spotLight_f, *const radialLight_v, *const radialLight_f;
} // namespace LightShaders

namespace ShaderBuilder {

struct Shader {
    const char *vertex, *fragment;
};

struct Support {
    /// Of the spot light or the radial one.
    static Shader getShaderCode(LightKind kind) { return shaders.at(kind); }
    static const std::map<LightKind, Shader> shaders;
};

} // namespace ShaderBuilder

} // namespace zu::Lights
