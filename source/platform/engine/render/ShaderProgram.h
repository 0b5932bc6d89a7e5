#pragma once

#include "platform/engine/base/Object.h"
#include "platform/engine/render/GlResource.h"

#include <GLES2/gl2.h>
#include <map>
#include <string>

namespace pelio2d {

/// A GL program. Its texts find these declarations in front of them, in both stages:
///
///     uniform mat4 pelio_projection, pelio_modelView, pelio_modelViewProjection;
///     uniform sampler2D pelio_texture;    // unit 0
///
/// and default precisions. Lines with "#extension" stand at the beginning of a text. Attributes 0 to 2 are always
/// `a_position`, `a_color` and `a_texCoord`.
class ShaderProgram : public Object, private GlResource {
public:
    /// Compiled but not linked. Null, with GL's message in the log, when it fails.
    static ShaderProgram* create(const std::string& vertexText, const std::string& fragmentText);

    /// `Quad` expects vertices already in world space, as quad commands bring them, and applies the projection
    /// alone. `TexturedUniform` has no vertex colours and takes `u_color` instead.
    enum class Standard { Quad, Textured, TexturedUniform, Coloured };
    static ShaderProgram* standard(Standard kind);
    /// For callers that bring only a fragment text. Gives `v_fragmentColor` and `v_texCoord`.
    static const std::string& vertexText(Standard kind);

    /// Takes effect at the next `link`.
    void bindAttribLocation(GLuint index, const std::string& name);
    bool link();
    /// Looks the built-in uniforms up.
    void updateUniforms();

    /// -1 for a name that the program does not use.
    GLint uniform(const std::string& name) const;
    GLuint glName() const;
    /// Links first when that is still to be done.
    void use();

    struct BuiltIn {
        GLint projection = -1, modelView = -1, modelViewProjection = -1;
    };
    const BuiltIn& builtIn() const { return _builtIn; }
    /// Changes with every link, after which locations have to be looked up again.
    unsigned linkCount() const { return _linkCount; }

private:
    ShaderProgram(std::string vertexText, std::string fragmentText);
    ~ShaderProgram() override;
    void dropGl() override;
    void makeGl() override;
    bool compile();

    std::string _vertexText, _fragmentText;
    std::map<GLuint, std::string> _attributes;
    GLuint _name = 0;
    bool _linked = false;
    unsigned _linkCount = 0;
    BuiltIn _builtIn;
};

} // namespace pelio2d
