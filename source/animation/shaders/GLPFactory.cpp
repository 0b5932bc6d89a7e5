/*
 * Turns a shader program file into an engine program, reading it anew at each call.
 */
#include "animation/shaders/GLPFactory.h"

pelio2d::ShaderProgram* GLPFactory::createGLPPLProgram(const std::string& name)
{
    GLPDo file;
    if (!file.open(name))
        return nullptr;
    // The line break keeps the last definition apart from the source's first line.
    std::string definitions = file.getDefinitionsSource() + "\n";
    pelio2d::ShaderProgram* program =
        pelio2d::ShaderProgram::create(definitions + file.getVertexSource(), definitions + file.getFragmentSource());
    if (program)
        program->retain();
    return program;
}
