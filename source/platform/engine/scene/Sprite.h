#pragma once

#include "platform/engine/base/Colour.h"
#include "platform/engine/base/Geometry.h"
#include "platform/engine/base/Mat4.h"
#include "platform/engine/base/Ref.h"
#include "platform/engine/render/BlendFactors.h"
#include "platform/engine/render/Quad.h"
#include "platform/engine/render/RenderCommand.h"
#include "platform/engine/render/Texture.h"
#include "platform/engine/scene/Node.h"
#include "platform/engine/scene/SpriteFrame.h"

#include <string>

namespace pelio2d {

/// A picture in the tree: one quad of a texture. Without a texture it draws nothing and only holds its children.
class Sprite : public Node {
public:
    /// Null without the picture, the texture or the frame: callers then try another one.
    static Sprite* create(const std::string& file);
    static Sprite* create(const std::string& file, const Rect& rect);
    static Sprite* create(Texture* texture);
    static Sprite* create(Texture* texture, const Rect& rect, bool rotated = false);
    static Sprite* create(SpriteFrame* frame);
    static Sprite* createWithFrameName(const std::string& name);
    static Sprite* create();

    bool init() override;
    virtual bool initWithFile(const std::string& file);
    virtual bool initWithFile(const std::string& file, const Rect& rect);
    /// Shows the whole texture, about its centre, with the standard program, and with the blending and opacity rule
    /// that the texture's colours need.
    virtual bool initWithTexture(Texture* texture);
    virtual bool initWithTexture(Texture* texture, const Rect& rect, bool rotated = false);
    virtual bool initWithSpriteFrame(SpriteFrame* frame);
    virtual bool initWithSpriteFrameName(const std::string& name);

    /// Keeps content size and texture coordinates, so another picture fills the same place.
    virtual void setTexture(Texture* texture);
    virtual Texture* getTexture() const;
    virtual void setSpriteFrame(SpriteFrame* frame);
    /// A sprite made from a file has one too: pressed and disabled looks are made from it.
    virtual SpriteFrame* spriteFrame() const;

    /// The content size becomes the untrimmed size. Rebuilds the quad.
    virtual void setTextureRect(const Rect& rect, bool rotated, const Size& untrimmedSize);
    void setTextureRect(const Rect& rect);
    const Rect& textureRect() const { return _rect; }
    bool isTextureRectRotated() const { return _rotated; }

    virtual void setFlippedX(bool flipped);
    virtual void setFlippedY(bool flipped);
    bool isFlippedX() const { return _flippedX; }
    bool isFlippedY() const { return _flippedY; }

    virtual void setBlend(const BlendFactors& factors);
    const BlendFactors& blend() const { return _blend; }

    void setOpacityModifiesColor(bool on) override;
    void updateDisplayedOpacity(uint8_t parentOpacity) override;
    void updateDisplayedColor(const RgbColour& parentColour) override;
    void draw(Renderer& renderer, const Mat4& transform, uint32_t flags) override;

protected:
    Sprite() = default;
    ~Sprite() override = default;

    /// Also called without a texture: a derived class may bring its own.
    virtual void setTextureCoords(const Rect& rect);

    /// Drawn exactly as written until the next `setTextureRect`; colour and opacity change only its colours.
    Quad quad{};

private:
    void followColoursOf(const Texture& texture);
    void colourQuad();

    Ref<Texture> _texture;
    mutable Ref<SpriteFrame> _frame;
    QuadCommand _command;
    Rect _rect;
    BlendFactors _blend = BlendFactors::premultiplied;
    bool _rotated = false, _flippedX = false, _flippedY = false, _opacityModifiesColour = true;
};

} // namespace pelio2d
