#pragma once

#include "animation/shaders/GLPAtrribute.h"
#include "animation/shaders/GLPUniform.h"

#include <map>
#include <string>

class GLPShader;

/// One user's attributes and uniforms of a program that several may share.
///
/// Offered to other books; the sample book doesn't use it.
class GLPShaderState {
public:
    explicit GLPShaderState(GLPShader* program) : _program(program) {}

    void setAttribute(const GLPAtrribute& attribute) { _attributes[attribute.getIndex()] = attribute; }
    GLPUniform& getUniform(const std::string& name) { return _uniforms[name]; }
    /// Makes the program current and sets all of them. False without a program.
    bool use();

private:
    GLPShader* _program;
    std::map<GLuint, GLPAtrribute> _attributes;
    std::map<std::string, GLPUniform> _uniforms;
};
