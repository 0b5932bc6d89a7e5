#pragma once

#include "platform/engine/input/Listener.h"
#include "platform/engine/render/ProgramState.h"
#include "platform/engine/scene/Sprite.h"
#include "ui/widgets/MCGLProgram.h"

namespace zu {

/// White text with a black outline and a soft shade.
///
/// The effects are computed once, by the fragment shaders "zuother/stroke.fsh" and "zuother/shade.fsh", and again only
/// after a lost GL context. From then on the label is a plain sprite. It is made in three steps, each a texture: the
/// raw text, the same with a transparent margin for the effects to grow into, and the finished picture.
class LabelTTF : public pelio2d::Sprite {
public:
    /// Radius 0 is no outline. Null without the font or the shaders.
    static LabelTTF* create(const std::string& text, const std::string& fontFile, float fontSize, float strokeRadius);
    bool initWithString(const std::string& text, const std::string& fontFile, float fontSize, float strokeRadius);

    /// Each builds its program unless it exists.
    static void makeProgram_stroke();
    static void makeProgram_shade();
    inline static MCGLProgram program_stroke, program_shade;

    [[nodiscard]] bool makeRawTex();
    [[nodiscard]] bool makeRawTexEx();
    [[nodiscard]] bool makeEffectTex();
    /// Shows the whole texture of that sprite.
    void useTex(pelio2d::Sprite* sprite);

    /// With the margin texture it draws the two effects, with the finished one plainly, with any other nothing.
    void draw(pelio2d::Renderer& renderer, const pelio2d::Mat4& transform, uint32_t flags) override;

protected:
    LabelTTF() = default;
    ~LabelTTF() override;

private:
    bool makeTextures();
    /// Shared by both effects: a state of its own for each, since uniforms are read only when the queue runs.
    pelio2d::ProgramState* effectState(const MCGLProgram& program) const;

    const pelio2d::Ref<Sprite> rawSprite = Sprite::create(), marginSprite = Sprite::create(),
                               effectSprite = Sprite::create();
    std::string text = "text", fontFile = "Arial.ttf";
    float fontSize = 50, strokeRadius = 2, shadeRadius = 1;
    /// The shaders get these as they are, from 0 to 255.
    pelio2d::ByteColour fontColour{255, 255, 255, 255}, strokeColour{0, 0, 0, 1}, shadeColour{0, 0, 0, 1};
    /// 35 degrees above the x axis.
    pelio2d::Vec2 shadeDirection{0.81915206f, 0.57357645f};
    pelio2d::Ref<pelio2d::NoticeListener> contextListener;
};

} // namespace zu
