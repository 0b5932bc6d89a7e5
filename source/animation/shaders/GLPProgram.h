#pragma once

#include "animation/shaders/GLPFile.h"
#include "platform/engine/render/GlResource.h"

#include <GLES2/gl2.h>
#include <map>
#include <string>

/// A GL program built from a shader file, which callers link after they have bound its attributes.
///
/// After a lost context it is built again, with the same attributes, and linked when it was linked before.
class GLPProgram : private pelio2d::GlResource {
public:
    /// Makes both stages and attaches them.
    bool compile();
    /// 0, with GL's message on standard output, for a text that does not compile.
    GLuint buildShader(const char* source, GLenum type);
    /// Before `link`.
    void bindAttribLocation(GLuint index, const std::string& name);
    /// A program that does not link is gone.
    bool link();
    bool getLinked() const { return _linked; }
    /// 0 when there is none.
    GLuint getGLProgram() const { return _program; }

protected:
    GLPProgram() = default;
    ~GLPProgram() override { GLPProgram::dropGl(); }
    virtual const GLPFile& file() const = 0;
    /// An empty program, with both stages when the file's sources compile.
    void build();
    void dropGl() override;

private:
    void makeGl() override;

    GLuint _program = 0, _vertexShader = 0, _fragmentShader = 0;
    std::map<GLuint, std::string> _attributes;
    bool _linked = false;
    /// What there was before the names went.
    bool _lostProgram = false, _lostLink = false;
};
