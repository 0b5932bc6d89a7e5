/*
 * Draws freehand strokes whose edge fade is worked out in the fragment shader, from the length of
 * each vertex's texture coordinate. Both node classes end in initWithState, which takes the
 * finished program state and sets the blending; they differ only in the shaders and uniforms they
 * prepare first. The first successful init also subscribes to the notice of a recreated renderer.
 * That notice calls the virtual init again, so each class rebuilds its own shaders, and the
 * textured one its brush as well.
 */
#include "ui/effects/SmoothDrawNode.h"

#include "platform/engine/base/Director.h"
#include "platform/engine/input/EventDispatcher.h"
#include "platform/engine/input/Listener.h"
#include "platform/package/Log.h"

// The colour is multiplied by its alpha here, because initWithState blends with premultiplied
// factors. The fragment shader can then fade all four channels with one factor.
const char* const zuPositionColorLengthTexture_vert = R"(
attribute vec4 a_position;
attribute vec2 a_texcoord;
attribute vec4 a_color;
varying mediump vec4 v_color;
varying mediump vec2 v_texcoord;
void main()
{
    v_color = vec4(a_color.rgb * a_color.a, a_color.a);
    v_texcoord = a_texcoord;
    gl_Position = pelio_modelViewProjection * a_position;
}
)";

// smoothstep is undefined for equal edges, which the centre line and polygons would give it.
const char* const zuPositionColorLengthTexture_frag = R"(
varying mediump vec4 v_color;
varying mediump vec2 v_texcoord;
void main()
{
    float offset = length(v_texcoord);
    gl_FragColor = v_color * smoothstep(0.0, max(0.25 * offset, 0.001), 1.0 - offset);
}
)";

// On the screen w is the eye's distance, and the brush is sampled at the clip-space position. In a render texture w is
// 1, where that position would stretch two texels over the whole picture.
const char* const zuPositionColorLengthTexture_vertex = R"(
attribute vec4 a_position;
attribute vec2 a_texcoord;
uniform float u_texsize;
varying mediump vec2 v_texcoord;
varying PELIO_HIGH vec2 v_coord;
const float eyeDistance = 665.0;
void main()
{
    v_texcoord = a_texcoord;
    gl_Position = pelio_modelViewProjection * a_position;
    v_coord = gl_Position.xy * (eyeDistance / gl_Position.w) * u_texsize;
}
)";

// The fade is 1 while 1 - offset is at least a quarter of offset, which holds up to an offset of
// 0.8, and it reaches 0 at 1. At 0.9 the upper edge is 0.225 and the value 0.1, which gives about
// 0.42.
const char* const zuPositionColorLengthTexture_fragment = R"(
uniform sampler2D u_texture;
varying mediump vec2 v_texcoord;
varying PELIO_HIGH vec2 v_coord;
void main()
{
    float offset = length(v_texcoord);
    gl_FragColor = texture2D(u_texture, v_coord) * smoothstep(0.0, max(0.25 * offset, 0.001), 1.0 - offset);
}
)";

namespace zu {

using namespace pelio2d;

namespace {

// Returns null when the program cannot be created or linked. initWithState turns that null into a
// failed init.
ProgramState* makeState(const char* vertexText, const char* fragmentText)
{
    ShaderProgram* program = ShaderProgram::create(vertexText, fragmentText);
    if (!program)
        return nullptr;
    // A bound location takes effect only when the program is linked, so this has to come before
    // link().
    program->bindAttribLocation(2, "a_texcoord");
    return program->link() ? ProgramState::create(program) : nullptr;
}

} // namespace

SmoothDrawNode* SmoothDrawNode::create(int lineWidth)
{
    auto* node = pooled(new SmoothDrawNode(lineWidth));
    return node->init() ? node : nullptr;
}

bool SmoothDrawNode::init()
{
    return initWithState(makeState(zuPositionColorLengthTexture_vert, zuPositionColorLengthTexture_frag));
}

bool SmoothDrawNode::initWithState(ProgramState* state)
{
    if (!state)
        return false;
    setBlend(BlendFactors::premultiplied);
    setProgramState(state);
    reserve(512);
    // GL keeps an error until it is read, so the one logged here may stem from an earlier call. It
    // does not make init fail.
    if (const GLenum error = glGetError())
        logError("OpenGL error 0x%04X in %s %s %d", error, "SmoothDrawNode.cpp", "init", __LINE__);

    // The exchange returns the old flag, so only the first successful call adds the listener.
    // Without it every new context would add another one, and each of them would run init.
    if (!std::exchange(listensForNewContext, true))
        Director::shared().events().add(NoticeListener::create("event_renderer_recreated", [this] { init(); }), this);
    return true;
}

SmoothDrawNodeWithTexture* SmoothDrawNodeWithTexture::create(const std::string& brushPath, int lineWidth)
{
    auto* node = pooled(new SmoothDrawNodeWithTexture(brushPath, lineWidth));
    return node->init() ? node : nullptr;
}

bool SmoothDrawNodeWithTexture::init()
{
    // Not from the texture cache: sprites that show the same picture must not repeat it.
    Image image;
    const auto brush = Ref<Texture>::adopt(new Texture);
    if (!image.load(brushPath) || !brush->initWithImage(image)) {
        logError("The brush %s cannot be loaded", brushPath.c_str());
        return false;
    }
    // The shader's coordinates run below 0 and above 1 as strokes move away from the centre, so
    // the brush has to repeat on both axes.
    brush->setParameters(GL_LINEAR, GL_LINEAR, GL_REPEAT, GL_REPEAT);

    ProgramState* state = makeState(zuPositionColorLengthTexture_vertex, zuPositionColorLengthTexture_fragment);
    if (state) {
        state->set("u_texture", brush.get());
        // Scales positions so that the picture repeats once in its own width: with a brush 64
        // pixels wide, a scaled position of 32 samples at 0.5 and one of 128 at 2.
        state->set("u_texsize", 1.f / float(brush->pixelWidth()));
    }
    return initWithState(state);
}

} // namespace zu
