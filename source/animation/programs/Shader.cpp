/*
 * Loads a shader program file and compiles it; linking is left to a later call, and until then no
 * location is found and the program cannot be used.
 */
#include "animation/programs/Shader.h"

#include "animation/gl/GLState.h"
#include "animation/gl/GlError.h"

namespace DUD::GLP {

Shader::Shader(const std::string& name)
{
    initShader(name);
}

bool Shader::initShader(const std::string& name)
{
    _name = name;
    if (!_dao.open(name))
        return false;
    build();
    checkGl("initShader");
    return true;
}

int Shader::getUniformLocation(const std::string& name) const
{
    int location = getLinked() ? glGetUniformLocation(getGLProgram(), name.c_str()) : -1;
    checkGl("getUniformLocation");
    return location;
}

bool Shader::use()
{
    if (!getLinked())
        return false;
    GL::get()->useProgram(int(getGLProgram()));
    return true;
}

void Shader::dropGl()
{
    GLPProgram::dropGl();
    // A rebuilt program has lost its uniform values; a fresh token matches no number, so the next
    // apply uploads again.
    _tokens.clear();
}

} // namespace DUD::GLP
