#pragma once

#include "ui/effects/lights/LightKind.h"

#include <map>

class GLPShader;

namespace zu::Lights {

/// The program of each kind of light, from the package's shader files, and which of them is in use. GL thread.
class ShaderCache {
public:
    static ShaderCache* getInstance() { return &instance; }
    ShaderCache(const ShaderCache&) = delete;
    ShaderCache& operator=(const ShaderCache&) = delete;

    /// Loads and links both programs. The first `useShader` calls it.
    void init();
    /// A kind whose program is missing or did not link leaves no program in use.
    void useShader(LightKind kind);
    /// -1 without the program or the uniform.
    int getUniformLocation(LightKind kind, const char* name) const;
    /// To be called before other drawing may change the program.
    void resetCurrentProgram() { current = LightKind::None; }
    LightKind getCurrentProgram() const { return current; }

private:
    ShaderCache() = default;
    unsigned glNameOf(LightKind kind) const;

    static ShaderCache instance;
    /// Owned by the `GLPShaderCache`. Their GL names change with a lost context.
    std::map<LightKind, const GLPShader*> programs;
    LightKind current = LightKind::None;
};

} // namespace zu::Lights
