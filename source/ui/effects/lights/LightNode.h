#pragma once

#include "platform/engine/render/GlResource.h"
#include "platform/engine/render/VertexBuffer.h"
#include "platform/engine/scene/Sprite.h"
#include "ui/effects/lights/LightKind.h"

#include <map>
#include <vector>

namespace zu::Lights {

class Light;

/// Darkens what was drawn before it, and lets its lights shine through.
///
/// Each visit renders the lights at once into a light map of the screen's size. The map is then queued twice:
/// multiplied into the scene, and added to it. With the map's colour T and the darkness d, a pixel D becomes
/// D * (T + 1 - d) + T. The map covers the visible area whatever the node's own transform is, also in a render texture,
/// whose units it takes for design units. A light that is visited after this node shines where it was a frame ago.
class LightNode : public pelio2d::Sprite, private pelio2d::GlResource {
public:
    /// Not dark yet.
    static LightNode* create(int z);
    ~LightNode() override;

    void setDarkness(uint8_t value);
    /// What unlit places are tinted with; black at first.
    void setDarknessColor(const pelio2d::FloatColour& colour) { darknessColour = colour; }
    /// When on, the next visit renders the map for the last time: for lights that never change.
    void setRenderOnce(bool on);

    /// The light is not retained, and leaves the light node that it had before.
    virtual void registerLight(Light* light);
    void unregisterLight(Light& light);

    /// Refused: children would never be visited.
    void addChild(Node* child) override;
    using Sprite::addChild;

    void visit(pelio2d::Renderer& renderer, const pelio2d::Mat4& parentTransform, uint32_t parentFlags) override;
    void draw(pelio2d::Renderer& renderer, const pelio2d::Mat4& transform, uint32_t flags) override;

protected:
    LightNode();
    using Sprite::init;
    virtual bool init(int z);
    void setTextureCoords(const pelio2d::Rect& rect) override;

private:
    void generate();
    void clear();
    void makeGl() override { generate(); }
    void dropGl() override { clear(); }

    void renderLightMap();
    void bindCorners();
    void drawLights(const std::vector<Light*>& ofOneKind);

    std::map<LightKind, std::vector<Light*>> lights;
    uint8_t darkness = 0;
    pelio2d::FloatColour darknessColour{0, 0, 0, 1};
    bool renderOnce = false, regenerate = true;

    /// Pixels.
    const pelio2d::Size mapSize;
    GLuint lightMap = 0, framebuffer = 0;
    pelio2d::VertexBuffer corners;
    /// The sprite's quad with the darkness as its alpha.
    pelio2d::Quad darknessQuad{};
    pelio2d::QuadCommand darknessCommand, lightCommand;
};

} // namespace zu::Lights
