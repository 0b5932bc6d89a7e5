/*
 * Takes a parsed shader file through compiling, attribute binding and linking, and can rebuild the
 * result after its GL resources are dropped. Building creates the program and attaches both
 * shaders; the caller then binds attributes and links. Dropping notes how far the program had
 * come, and remaking repeats the same steps from the file's sources and the remembered bindings.
 */
#include "animation/shaders/GLPProgram.h"

#include "platform/package/Log.h"

void GLPProgram::build()
{
    joinContext();
    _program = glCreateProgram();
    compile();
}

bool GLPProgram::compile()
{
    if (file().getState() == 3) {
        pelio2d::logError("GLP Error: glp shader has no source! (%s)", file().getName().c_str());
        return false;
    }
    std::string definitions = file().getDefinitionsSource() + "\n";
    // Definitions come first so that both shaders see them. Shaders are attached only when both
    // have compiled; after a failure the program exists without them.
    _vertexShader = buildShader((definitions + file().getVertexSource()).c_str(), GL_VERTEX_SHADER);
    if (!_vertexShader)
        return false;
    _fragmentShader = buildShader((definitions + file().getFragmentSource()).c_str(), GL_FRAGMENT_SHADER);
    if (!_fragmentShader)
        return false;
    glAttachShader(_program, _vertexShader);
    glAttachShader(_program, _fragmentShader);
    return true;
}

GLuint GLPProgram::buildShader(const char* source, GLenum type)
{
    GLuint shader = glCreateShader(type);
    glShaderSource(shader, 1, &source, nullptr);
    glCompileShader(shader);

    GLint compiled = GL_FALSE;
    glGetShaderiv(shader, GL_COMPILE_STATUS, &compiled);
    if (compiled)
        return shader;
    char message[256] = "";
    glGetShaderInfoLog(shader, sizeof(message), nullptr, message);
    pelio2d::logError("GLP Error: %s (%s)", message, file().getName().c_str());
    glDeleteShader(shader);
    return 0;
}

void GLPProgram::bindAttribLocation(GLuint index, const std::string& name)
{
    // Remembered even without a program, since makeGl binds from this table. A binding takes
    // effect only at the next link.
    _attributes[index] = name;
    if (_program)
        glBindAttribLocation(_program, index, name.c_str());
}

bool GLPProgram::link()
{
    if (!_program)
        return false;
    glLinkProgram(_program);

    GLint linked = GL_FALSE;
    glGetProgramiv(_program, GL_LINK_STATUS, &linked);
    if (linked)
        return _linked = true;
    char message[256] = "";
    glGetProgramInfoLog(_program, sizeof(message), nullptr, message);
    pelio2d::logError("GLP Error: %s (%s)", message, file().getName().c_str());
    glDeleteProgram(_program);
    // With the name at 0, later calls to link fail at once, and dropGl notes no program to
    // rebuild.
    _program = 0;
    return false;
}

void GLPProgram::dropGl()
{
    // Has to be noted before the names and the link flag are reset below, as makeGl depends on
    // both.
    _lostProgram = _program != 0;
    _lostLink = _linked;
    // Names of a lost context mean others in the present one.
    if (isInContext()) {
        glDeleteShader(_vertexShader);
        glDeleteShader(_fragmentShader);
        glDeleteProgram(_program);
    }
    _vertexShader = _fragmentShader = _program = 0;
    _linked = false;
}

void GLPProgram::makeGl()
{
    if (!_lostProgram)
        return;
    build();
    // Bindings belong to the deleted program, so the new one needs them again, and before it is
    // linked.
    for (auto& [index, name] : _attributes)
        glBindAttribLocation(_program, index, name.c_str());
    if (_lostLink)
        link();
}
