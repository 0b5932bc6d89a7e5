/*
 * Paints outlined and shaded text into a texture once and then shows that texture as an ordinary
 * sprite. Initialising builds the two shader programs, which all labels share, and then makes the
 * raw, margin and effect textures in that order, each painted from the one before. The label
 * paints the last one by drawing itself, so its draw method has two roles and picks one by
 * comparing its current texture with those of the helper sprites. A notice that the renderer was
 * recreated repeats the painting.
 */
#include "ui/widgets/LabelTTF.h"

#include "platform/engine/base/Director.h"
#include "platform/engine/input/EventDispatcher.h"
#include "platform/engine/render/RenderTexture.h"
#include "platform/engine/text/TextLabel.h"
#include "platform/package/Files.h"
#include "platform/package/Log.h"
#include "ui/widgets/TextureFunctions.h"

#include <algorithm>
#include <cmath>

namespace zu {

using namespace pelio2d;

namespace {

// The two defaults are evaluated where the function is called, so a logged GL error names the
// calling method and its line.
void makeProgram(MCGLProgram& holder, const char* file, std::initializer_list<const char*> uniforms,
                 const char* function = __builtin_FUNCTION(), int line = __builtin_LINE())
{
    // A failed attempt leaves the holder null, so the next label tries again.
    if (!holder.isNull())
        return;
    const std::string fragment = Files::text(file);
    ShaderProgram* program =
        fragment.empty() ? nullptr
                         : ShaderProgram::create(ShaderProgram::vertexText(ShaderProgram::Standard::Quad), fragment);
    if (!program || !program->link())
        return logError("The shader %s cannot be used", file);
    program->updateUniforms();
    for (const char* name : uniforms)
        holder.uniformLocations[name] = program->uniform(name);
    holder.setProgram(program);
    if (const GLenum error = glGetError())
        logError("OpenGL error 0x%04X in %s %s %d", error, __FILE__, function, line);
}

/// Gives the sprite a new texture, painted by `paint(renderer, transform)`. The transform turns the picture upside
/// down, since the rows of a render texture run upwards.
template <class Paint>
bool paintInto(Sprite& sprite, const Size& size, Paint paint)
{
    // Fractions are cut off, and an empty extent still gets one pixel. The flip below uses the
    // same whole height, so the picture fills the texture exactly.
    const int width = std::max(1, int(size.width)), height = std::max(1, int(size.height));
    RenderTexture* target = RenderTexture::create(width, height);
    if (!target)
        return false;
    target->begin();
    paint(pelio2d::Director::shared().renderer(), Mat4::translation(0, float(height)) * Mat4::scaling(1, -1));
    target->end();
    Function::setTexAndUseTheRect(&sprite, target->texture());
    return true;
}

void setColour(ProgramState& state, const char* name, const ByteColour& colour)
{
    state.set(name, colour.r, colour.g, colour.b, colour.a);
}

} // namespace

LabelTTF* LabelTTF::create(const std::string& text, const std::string& fontFile, float fontSize, float strokeRadius)
{
    auto* label = pooled(new LabelTTF);
    return label->initWithString(text, fontFile, fontSize, strokeRadius) ? label : nullptr;
}

LabelTTF::~LabelTTF()
{
    // The listener's function holds a bare pointer to this label, so it must not outlive it.
    if (contextListener)
        pelio2d::Director::shared().events().remove(contextListener);
}

bool LabelTTF::initWithString(const std::string& newText, const std::string& font, float size, float radius)
{
    text = newText;
    fontFile = font;
    fontSize = size;
    strokeRadius = radius;
    makeProgram_stroke();
    makeProgram_shade();
    // A label that already has a texture skips the sprite's own init, so this method can run again
    // with another text. The listener below is likewise added only once.
    if (program_stroke.isNull() || program_shade.isNull() || (!getTexture() && !Sprite::init()))
        return false;
    if (!contextListener) {
        contextListener = NoticeListener::create("event_renderer_recreated", [this] { makeTextures(); });
        pelio2d::Director::shared().events().add(contextListener, 1);
    }
    return makeTextures();
}

void LabelTTF::makeProgram_stroke()
{
    makeProgram(program_stroke, "zuother/stroke.fsh", {"texSize", "r_stroke", "strokeColor"});
}

void LabelTTF::makeProgram_shade()
{
    makeProgram(program_shade, "zuother/shade.fsh", {"texSize", "r_shade", "shadeDir", "shadeColor", "fontColor"});
}

bool LabelTTF::makeTextures()
{
    // The order matters, since each step reads the texture of the step before; the first failure
    // ends the chain.
    if (!makeRawTex() || !makeRawTexEx() || !makeEffectTex())
        return false;
    useTex(effectSprite);
    return true;
}

bool LabelTTF::makeRawTex()
{
    TextLabel* label = TextLabel::create(text, fontFile, fontSize);
    if (!label)
        return false;
    // Accents and slanted letters reach beyond a label's box.
    const Vec2 overhang(std::ceil(fontSize / 8), std::ceil(fontSize / 4));
    return paintInto(*rawSprite, label->getContentSize() + Size(overhang * 2),
                     [&](Renderer& renderer, const Mat4& flip) {
                         label->draw(renderer, flip * Mat4::translation(overhang.x, overhang.y), 0);
                     });
}

bool LabelTTF::makeRawTexEx()
{
    // Radius 2 gives a margin of 4 on every side, radius 2.5 one of 5.
    const float margin = std::ceil(strokeRadius) + 2;
    return paintInto(*marginSprite, rawSprite->getContentSize() + Size(margin, margin) * 2,
                     [&](Renderer& renderer, const Mat4& flip) {
                         rawSprite->draw(renderer, flip * Mat4::translation(margin, margin), 0);
                     });
}

bool LabelTTF::makeEffectTex()
{
    // This has to come first: it gives the label the margin texture's size, which the target and
    // the shaders use, and makes draw choose the effects.
    useTex(marginSprite);
    // The owner's flips and blending apply to the finished picture; painted into it, they would act twice.
    const bool flippedX = isFlippedX(), flippedY = isFlippedY();
    const BlendFactors factors = blend();
    setFlippedX(false);
    setFlippedY(false);
    setBlend(BlendFactors::premultiplied);
    const bool painted = paintInto(*effectSprite, getContentSize(),
                                   [&](Renderer& renderer, const Mat4& flip) { draw(renderer, flip, 0); });
    // Restored before the result is returned, so a failed painting does not leave the label with
    // changed flips or blending.
    setFlippedX(flippedX);
    setFlippedY(flippedY);
    setBlend(factors);
    return painted;
}

void LabelTTF::useTex(Sprite* sprite)
{
    Function::setTexAndUseTheRect(this, sprite->getTexture());
}

ProgramState* LabelTTF::effectState(const MCGLProgram& program) const
{
    ProgramState* state = ProgramState::create(program.getProgram());
    // While the effects are painted, this is the size of the margin texture.
    state->set("texSize", Vec2(getContentSize().width, getContentSize().height));
    return state;
}

void LabelTTF::draw(Renderer& renderer, const Mat4& transform, uint32_t flags)
{
    const auto drawWith = [&](ProgramState* state) {
        setProgramState(state);
        Sprite::draw(renderer, transform, flags);
    };
    ProgramState* const plain = ProgramState::standard(ShaderProgram::Standard::Quad);
    // The usual case once the label is finished: the effects are already in the picture and must
    // not be applied again.
    if (getTexture() == effectSprite->getTexture())
        return drawWith(plain);
    if (getTexture() != marginSprite->getTexture())
        return;

    // The outline is drawn first, so that the letters of the second pass lie on top of it. Radius
    // 0 skips the pass.
    if (strokeRadius != 0) {
        ProgramState* stroke = effectState(program_stroke);
        stroke->set("r_stroke", strokeRadius);
        setColour(*stroke, "strokeColor", strokeColour);
        drawWith(stroke);
    }
    // Without a shade the margin texture itself is the second pass, since the outline pass alone
    // does not stand in for the letters.
    if (shadeRadius == 0)
        return drawWith(plain);
    ProgramState* shade = effectState(program_shade);
    shade->set("r_shade", shadeRadius);
    shade->set("shadeDir", shadeDirection);
    setColour(*shade, "shadeColor", shadeColour);
    setColour(*shade, "fontColor", fontColour);
    drawWith(shade);
}

} // namespace zu
