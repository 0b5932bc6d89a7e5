#pragma once

#include "animation/shaders/GLPShader.h"
#include "platform/engine/render/ShaderProgram.h"

#include <string>

/// Makes programs from shader program files. Nothing is kept: every call reads the file.
class GLPFactory {
public:
    /// For the engine's nodes: compiled, and still to be linked once its attributes are bound. The caller owns the one
    /// reference, usually for the life of the process. Null when the file cannot be read or compiled.
    static pelio2d::ShaderProgram* createGLPPLProgram(const std::string& name);
    /// For GL calls of one's own. Never null; the caller owns it.
    static GLPShader* createGLPProgram(const std::string& name) { return new GLPShader(name); }
};
