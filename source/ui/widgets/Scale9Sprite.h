#pragma once

#include "platform/engine/scene/Sprite.h"
#include "platform/engine/scene/SpriteBatch.h"

#include <array>

namespace zu {

/// A region of a picture stretched to any size without distorting its borders, as nine sprites in a batch.
///
/// The cap insets are the stretched centre, measured from the top left of the upright region; the zero rectangle cuts
/// it in thirds. The zero region is the whole texture. Unlike `pelio2d::NinePatch` it takes frames of sprite sheets,
/// rotated ones too, and its picture and insets can change.
class CScale9Sprite : public pelio2d::Node {
public:
    using Rect = pelio2d::Rect;
    using Size = pelio2d::Size;

    /// Shows nothing until it gets a texture or a frame.
    static CScale9Sprite* create();
    /// Each is null without its picture.
    static CScale9Sprite* create(const char* file, const Rect& region = {}, const Rect& capInsets = {});
    static CScale9Sprite* create(const Rect& capInsets, const char* file);
    static CScale9Sprite* createWithSpriteFrame(pelio2d::SpriteFrame* frame, const Rect& capInsets = {});
    static CScale9Sprite* createWithSpriteFrameName(const char* name);
    static CScale9Sprite* createWithSpriteFrameName(const char* name, const Rect& capInsets);
    static CScale9Sprite* createWithTexture(pelio2d::Texture* texture, const Rect& capInsets = {});
    /// Another sprite of the same region, taken as not rotated.
    CScale9Sprite* resizableSpriteWithCapInsets(const Rect& capInsets) const;

    bool init() override { return initWithBatchNode(nullptr, {}, {}); }
    virtual bool initWithBatchNode(pelio2d::SpriteBatch* batch, const Rect& region, bool rotated,
                                   const Rect& capInsets);
    virtual bool initWithBatchNode(pelio2d::SpriteBatch* batch, const Rect& region, const Rect& capInsets);
    virtual bool initWithFile(const char* file, const Rect& region = {}, const Rect& capInsets = {});
    virtual bool initWithFile(const Rect& capInsets, const char* file) { return initWithFile(file, {}, capInsets); }
    virtual bool initWithSpriteFrame(pelio2d::SpriteFrame* frame, const Rect& capInsets = {});
    virtual bool initWithSpriteFrameName(const char* name, const Rect& capInsets = {});
    virtual bool initWithTexture(pelio2d::Texture* texture, const Rect& capInsets = {});

    /// Cuts the nine parts anew and takes the region's size. Other children are removed; colour and opacity stay.
    virtual bool updateWithBatchNode(pelio2d::SpriteBatch* batch, const Rect& region, bool rotated,
                                     const Rect& capInsets);
    /// These two cut in thirds, and take the size of the picture.
    void setTexture(pelio2d::Texture* texture) { initWithTexture(texture); }
    virtual void setSpriteFrame(pelio2d::SpriteFrame* frame);

    /// Of the region.
    virtual Size getOriginalSize() const { return region.size; }
    virtual Size getPreferredSize() const { return preferredSize; }
    virtual void setPreferredSize(const Size& size);
    void setContentSize(const Size& size) override;

    /// Changing insets keeps the content size.
    virtual Rect getCapInsets() const { return capInsets; }
    virtual void setCapInsets(const Rect& insets);
    virtual float getInsetLeft() const { return border.left; }
    virtual void setInsetLeft(float inset) { setInset(border.left, inset); }
    virtual float getInsetTop() const { return border.top; }
    virtual void setInsetTop(float inset) { setInset(border.top, inset); }
    virtual float getInsetRight() const { return border.right; }
    virtual void setInsetRight(float inset) { setInset(border.right, inset); }
    virtual float getInsetBottom() const { return border.bottom; }
    virtual void setInsetBottom(float inset) { setInset(border.bottom, inset); }

    /// Without a picture these three are ignored. What a cascading parent hands down replaces the own value.
    void setColor(const pelio2d::RgbColour& value) override;
    void setOpacity(uint8_t value) override;
    void setOpacityModifiesColor(bool on) override;
    const pelio2d::RgbColour& getColor() const override { return partColour; }
    uint8_t getOpacity() const override { return partOpacity; }
    virtual bool isOpacityModifyRGB() const { return opacityModifiesColour; }
    void updateDisplayedColor(const pelio2d::RgbColour& parentColour) override;
    void updateDisplayedOpacity(uint8_t parentOpacity) override;

    void visit(pelio2d::Renderer& renderer, const pelio2d::Mat4& parentTransform, uint32_t parentFlags) override;

private:
    template <class Initialise>
    static CScale9Sprite* make(Initialise initialise);
    void cutParts();
    void updatePositions();
    void setInset(float& side, float inset);
    void updateCapInset();

    pelio2d::Ref<pelio2d::SpriteBatch> batch;
    /// Row by row, from the top left.
    std::array<pelio2d::Ref<pelio2d::Sprite>, 9> parts;
    Rect region, capInsets;
    Size preferredSize;
    struct Border {
        float left = 0, top = 0, right = 0, bottom = 0;
    } border;
    bool rotated = false, positionsDirty = false, opacityModifiesColour = false;
    uint8_t partOpacity = 255;
    pelio2d::RgbColour partColour{255, 255, 255};
};

} // namespace zu
