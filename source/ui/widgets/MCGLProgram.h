#pragma once

#include "platform/engine/base/Ref.h"
#include "platform/engine/render/ShaderProgram.h"

#include <map>
#include <string>

/// Holds one GL program, with the locations of its uniforms by name.
class MCGLProgram {
public:
    virtual ~MCGLProgram() = default;

    void setProgram(pelio2d::ShaderProgram* value) { program = value; }
    pelio2d::ShaderProgram* getProgram() const { return program; }
    bool isNull() const { return !program; }

    std::map<std::string, GLint> uniformLocations;

private:
    pelio2d::Ref<pelio2d::ShaderProgram> program;
};
