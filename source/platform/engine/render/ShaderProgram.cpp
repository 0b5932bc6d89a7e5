/*
 * Builds GL programs from two texts and keeps the texts, so that a program can be made anew after
 * a lost context. create compiles; attribute names can still be changed before link, which the
 * first use calls if nobody has. A link gives the locations of the built-in uniforms, and
 * _linkCount tells others that theirs are out of date. The standard programs are made on first
 * demand and shared.
 */
#include "platform/engine/render/ShaderProgram.h"

#include "platform/engine/render/GlRecord.h"
#include "platform/package/Log.h"

#include <vector>

namespace pelio2d {

namespace {

// A uniform that both stages declare needs the same precision in both. Places in a large picture need the high one as
// well, which not every device has in the second stage.
const char* const prelude = R"(
#ifdef GL_FRAGMENT_PRECISION_HIGH
#define PELIO_HIGH highp
#else
#define PELIO_HIGH mediump
#endif
uniform PELIO_HIGH mat4 pelio_projection;
uniform PELIO_HIGH mat4 pelio_modelView;
uniform PELIO_HIGH mat4 pelio_modelViewProjection;
uniform lowp sampler2D pelio_texture;
)";

const char* const vertexPrecision = "precision highp float; precision highp int;";
// GLSL ES gives the fragment stage no default precision for floats, so a text without one would
// not compile.
const char* const fragmentPrecision = "precision mediump float; precision mediump int;";

struct StandardTexts {
    std::string vertex, fragment;
};

const StandardTexts& textsOf(ShaderProgram::Standard kind)
{
    static const std::string withTexture = R"(
attribute vec4 a_position;
attribute vec4 a_color;
attribute vec2 a_texCoord;
varying lowp vec4 v_fragmentColor;
varying PELIO_HIGH vec2 v_texCoord;
void main()
{
    gl_Position = MATRIX * a_position;
    v_fragmentColor = a_color;
    v_texCoord = a_texCoord;
}
)";
    static const std::string textured = R"(
varying lowp vec4 v_fragmentColor;
varying PELIO_HIGH vec2 v_texCoord;
void main()
{
    gl_FragColor = v_fragmentColor * texture2D(pelio_texture, v_texCoord);
}
)";
    static const std::string uniformColour = R"(
attribute vec4 a_position;
attribute vec2 a_texCoord;
uniform lowp vec4 u_color;
varying lowp vec4 v_fragmentColor;
varying PELIO_HIGH vec2 v_texCoord;
void main()
{
    gl_Position = MATRIX * a_position;
    v_fragmentColor = u_color;
    v_texCoord = a_texCoord;
}
)";
    static const std::string coloured = R"(
varying lowp vec4 v_fragmentColor;
void main()
{
    gl_FragColor = v_fragmentColor;
}
)";

    // The text must begin with a line break, as the raw strings here do: it ends the define.
    // Otherwise the first declaration would become part of MATRIX.
    auto with = [](const char* matrix, const std::string& text) {
        return "#define MATRIX " + std::string(matrix) + text;
    };
    // In the order of Standard, whose value is the index: Quad is 0 and takes the projection
    // alone, Coloured is 3.
    static const StandardTexts texts[] = {
        {with("pelio_projection", withTexture), textured},
        {with("pelio_modelViewProjection", withTexture), textured},
        {with("pelio_modelViewProjection", uniformColour), textured},
        {with("pelio_modelViewProjection", withTexture), coloured},
    };
    return texts[size_t(kind)];
}

// The GL functions are parameters because shaders and programs have separate ones of the same
// shape. The extra zero byte makes an empty log an empty string.
std::string messageOf(GLuint name, decltype(glGetShaderiv) length, decltype(glGetShaderInfoLog) text)
{
    GLint size = 0;
    length(name, GL_INFO_LOG_LENGTH, &size);
    std::vector<char> message(size + 1);
    text(name, size, nullptr, message.data());
    return message.data();
}

/// A compiled stage, or 0 after a log line.
GLuint compileStage(GLenum stage, const std::string& text)
{
    const char* precision = stage == GL_VERTEX_SHADER ? vertexPrecision : fragmentPrecision;
    // GL wants to hear of extensions before everything else.
    size_t body = 0;
    while (text.compare(body, 10, "#extension") == 0)
        body = text.find('\n', body) + 1;
    // With a first line of "#extension X : enable" body is 22, just past the line break. Without
    // such lines it is 0 and this part is empty.
    const std::string extensions = text.substr(0, body);
    // The caller's text keeps its own line numbers in messages.
    const char* parts[] = {extensions.c_str(), precision, prelude, "#line 1\n", text.c_str() + body};
    GLuint name = glCreateShader(stage);
    // No lengths are given, so GL reads each part up to its zero byte. The 5 has to match the
    // number of parts.
    glShaderSource(name, 5, parts, nullptr);
    glCompileShader(name);

    GLint compiled = GL_FALSE;
    glGetShaderiv(name, GL_COMPILE_STATUS, &compiled);
    if (compiled)
        return name;
    logError("A %s shader does not compile: %s", stage == GL_VERTEX_SHADER ? "vertex" : "fragment",
             messageOf(name, glGetShaderiv, glGetShaderInfoLog).c_str());
    glDeleteShader(name);
    return 0;
}

} // namespace

ShaderProgram* ShaderProgram::create(const std::string& vertexText, const std::string& fragmentText)
{
    auto* program = pooled(new ShaderProgram(vertexText, fragmentText));
    return program->compile() ? program : nullptr;
}

ShaderProgram* ShaderProgram::standard(Standard kind)
{
    static ShaderProgram* programs[4] = {};
    ShaderProgram*& program = programs[size_t(kind)];
    // A failure leaves the slot null, so the next call tries again.
    if (!program) {
        program = create(textsOf(kind).vertex, textsOf(kind).fragment);
        // Shared for the life of the process.
        if (program)
            program->retain();
    }
    return program;
}

const std::string& ShaderProgram::vertexText(Standard kind)
{
    return textsOf(kind).vertex;
}

ShaderProgram::ShaderProgram(std::string vertexText, std::string fragmentText)
    : _vertexText(std::move(vertexText)),
      _fragmentText(std::move(fragmentText)), _attributes{{0, "a_position"}, {1, "a_color"}, {2, "a_texCoord"}}
{
}

ShaderProgram::~ShaderProgram()
{
    ShaderProgram::dropGl();
}

bool ShaderProgram::compile()
{
    joinContext();
    GLuint vertex = compileStage(GL_VERTEX_SHADER, _vertexText);
    GLuint fragment = vertex ? compileStage(GL_FRAGMENT_SHADER, _fragmentText) : 0;
    if (fragment) {
        _name = glCreateProgram();
        glAttachShader(_name, vertex);
        glAttachShader(_name, fragment);
        glDeleteShader(fragment);
    }
    // The program keeps its stages; without one they go at once.
    glDeleteShader(vertex);
    return _name != 0;
}

void ShaderProgram::bindAttribLocation(GLuint index, const std::string& name)
{
    _attributes[index] = name;
}

bool ShaderProgram::link()
{
    if (!_name)
        return false;
    // GL reads these bindings only when it links, so a later change needs another link. Names that
    // the texts do not declare do no harm.
    for (auto& [index, name] : _attributes)
        glBindAttribLocation(_name, index, name.c_str());
    glLinkProgram(_name);

    GLint linked = GL_FALSE;
    glGetProgramiv(_name, GL_LINK_STATUS, &linked);
    _linked = linked;
    // Failed links count too: use does not try again, and locations from before are out of date.
    ++_linkCount;
    if (_linked)
        updateUniforms();
    else
        logError("A shader program does not link: %s", messageOf(_name, glGetProgramiv, glGetProgramInfoLog).c_str());
    return _linked;
}

void ShaderProgram::updateUniforms()
{
    // A name the program does not use gives -1, a location that glUniform calls silently ignore.
    _builtIn = {uniform("pelio_projection"), uniform("pelio_modelView"), uniform("pelio_modelViewProjection")};
    // The sampler needs no look-up: every sampler begins at unit 0.
}

GLint ShaderProgram::uniform(const std::string& name) const
{
    return _linked ? glGetUniformLocation(_name, name.c_str()) : -1;
}

GLuint ShaderProgram::glName() const
{
    return _name;
}

void ShaderProgram::use()
{
    // A program that failed to link once would fail at every use again.
    if (!_linkCount)
        link();
    // GL refuses to use an unlinked program and would go on with the one before.
    GlRecord::shared().useProgram(_linked ? _name : 0);
}

void ShaderProgram::dropGl()
{
    if (_name && isInContext()) {
        // GL puts off deleting a program that is in use, and the record would keep a name that GL
        // may give out again.
        if (GlRecord::shared().program == _name)
            GlRecord::shared().useProgram(0);
        glDeleteProgram(_name);
    }
    _name = 0;
    _linked = false;
}

void ShaderProgram::makeGl()
{
    // The link count outlives dropGl and shows whether the program had been linked. If not, it is
    // only compiled and waits for link or use.
    if (!_name && compile() && _linkCount)
        link();
}

} // namespace pelio2d
