/*
 * Reads a shader file and has the base class build the program from it, then looks up uniforms and
 * makes the program current through the engine's shared `GlRecord`.
 */
#include "animation/shaders/GLPShader.h"

#include "platform/engine/render/GlRecord.h"

const char* const GLPShader::TYPE_FLOAT = "float";
const char* const GLPShader::TYPE_INT = "int";
const char* const GLPShader::TYPE_VEC2 = "vec2";
const char* const GLPShader::TYPE_VEC3 = "vec3";
const char* const GLPShader::TYPE_VEC4 = "vec4";
const char* const GLPShader::TYPE_MAT4 = "mat4";

GLPShader::GLPShader(const std::string& name)
{
    initShader(name);
}

bool GLPShader::initShader(const std::string& name)
{
    if (name.empty() || getGLProgram())
        return false;
    _name = name;
    if (!_do.open(name))
        return false;
    build();
    return true;
}

int GLPShader::getUniformLocationForName(const std::string& name) const
{
    // GL gives -1 for an unknown name too, so callers need one test for both cases.
    return getLinked() ? glGetUniformLocation(getGLProgram(), name.c_str()) : -1;
}

bool GLPShader::use()
{
    if (!getGLProgram())
        return false;
    pelio2d::GlRecord::shared().useProgram(getGLProgram());
    return true;
}
