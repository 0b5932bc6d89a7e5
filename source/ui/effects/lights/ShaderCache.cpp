/*
 * Loads the lights' programs on first use and switches between them, skipping the switch when the
 * kind is already current. GL names and uniform locations are looked up at each call instead of
 * being kept, so they stay right after a lost context.
 */
#include "ui/effects/lights/ShaderCache.h"

#include "animation/shaders/GLPShaderCache.h"
#include "platform/engine/render/GlRecord.h"
#include "ui/effects/lights/GlCheck.h"

namespace zu::Lights {

ShaderCache ShaderCache::instance;

void ShaderCache::init()
{
    static constexpr std::pair<LightKind, const char*> files[] = {{LightKind::Radial, "zuGLP/LightsRadial.glp"},
                                                                  {LightKind::Spot, "zuGLP/LightsSpot.glp"}};
    current = LightKind::None;
    for (const auto& [kind, file] : files) {
        GLPShader* shader = GLPShaderCache::getInstance().getProgram(file);
        if (!shader->getLinked()) {
            // A bound location takes effect only at the next link, so this has to come first. A
            // program that is linked already is taken as it is.
            shader->bindAttribLocation(0, "a_position");
            shader->link();
        }
        programs[kind] = shader;
    }
}

void ShaderCache::useShader(LightKind kind)
{
    if (programs.empty())
        init();
    // This trusts `current`, so without resetCurrentProgram between two maps the lights could be
    // drawn with a program that other code had set.
    if (kind == current)
        return;
    pelio2d::GlRecord::shared().useProgram(glNameOf(kind));
    checkGl("useShader");
    current = kind;
}

int ShaderCache::getUniformLocation(LightKind kind, const char* name) const
{
    const GLuint program = glNameOf(kind);
    const int location = program ? glGetUniformLocation(program, name) : -1;
    checkGl("getUniformLocation");
    return location;
}

unsigned ShaderCache::glNameOf(LightKind kind) const
{
    const auto found = programs.find(kind);
    return found == programs.end() ? 0 : found->second->getGLProgram();
}

} // namespace zu::Lights
