#pragma once

#include "animation/shaders/GLPDo.h"
#include "animation/shaders/GLPProgram.h"

#include <string>

/// One program for nodes that draw with GL calls of their own.
class GLPShader : public GLPProgram {
public:
    /// The kinds of a `GLPUniform`, told apart by their addresses.
    static const char *const TYPE_FLOAT, *const TYPE_INT, *const TYPE_VEC2, *const TYPE_VEC3, *const TYPE_VEC4,
                                                                                                  *const TYPE_MAT4;

    explicit GLPShader(const std::string& name);

    /// False for an empty name, an unreadable file, and when there is a program already.
    bool initShader(const std::string& name);
    int getUniformLocationForName(const std::string& name) const;
    /// Makes it current, and lets the engine know. False without a program.
    bool use();

private:
    const GLPFile& file() const override { return _do; }

    std::string _name;
    GLPDo _do;
};
