/*
 * Makes the shared program current first, because GL sets uniforms on the current program, then
 * applies this user's attributes and uniforms.
 */
#include "animation/shaders/GLPShaderState.h"

#include "animation/shaders/GLPShader.h"

bool GLPShaderState::use()
{
    if (!_program)
        return false;
    _program->use();
    for (auto& [index, attribute] : _attributes)
        attribute.use();
    for (auto& [name, uniform] : _uniforms)
        uniform.use(_program, name.c_str());
    return true;
}
