#pragma once

#include "animation/shaders/GLPShader.h"

#include <map>
#include <string>

/// The programs of nodes that draw for themselves, by file name. They live as long as the process.
class GLPShaderCache {
public:
    static GLPShaderCache& getInstance() { return instance; }

    /// Never null: a missing file gives a shader without a program. Whoever finds it unlinked binds its attributes and
    /// links it.
    GLPShader* getProgram(const std::string& name);
    /// False for a name that is there already.
    bool addProgram(const std::string& name, GLPShader* shader) { return _programs.emplace(name, shader).second; }

private:
    static GLPShaderCache instance;
    std::map<std::string, GLPShader*> _programs;
};
