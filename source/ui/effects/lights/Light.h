#pragma once

#include "platform/engine/scene/Node.h"
#include "ui/effects/lights/LightKind.h"

namespace zu::Lights {

class LightNode;

/// A light in the map of a `LightNode`. It is a node that its maker places anywhere in the scene: where it was last
/// drawn, with which rotation and scale, decides where it shines. It may die before or after its light node.
class Light : public pelio2d::Node {
public:
    ~Light() override;

    LightKind getType() const { return kind; }
    /// The radius, in design units.
    virtual void setDistance(float value) { distance = value; }
    /// Multiplies all four parts of the colour.
    virtual void setIntensity(float value);
    virtual void setColor(const pelio2d::FloatColour& value);
    using Node::setColor;

    /// Only notes the transform.
    void draw(pelio2d::Renderer& renderer, const pelio2d::Mat4& transform, uint32_t flags) override;

    /// For the light node, while it renders its map.
    virtual void setShader();
    virtual void applyUniform() = 0;

protected:
    explicit Light(LightKind kind) : kind(kind) {}
    /// False without a light node.
    bool joinLightNode(LightNode* node);
    void applyMatrix();
    void applyColor();

private:
    friend class LightNode;

    void multiplyColor();

    LightNode* owner = nullptr;
    const LightKind kind;
    float distance = 200;
    float intensity = 1;
    pelio2d::FloatColour ownColour{1, 1, 1, 1}, effectiveColour{1, 1, 1, 1};
    pelio2d::Mat4 lastTransform;
};

/// A beam along the node's x axis, which opens from about a seventh of its distance behind the node. At first it
/// reaches 2400 units with the intensity 0.15.
class SpotLight : public Light {
public:
    static SpotLight* create(LightNode* node);
    void applyUniform() override;

private:
    SpotLight() : Light(LightKind::Spot) {}
    using Node::init;
    bool init(LightNode* node);
};

/// A round glow that falls evenly to nothing at its distance: at first 200 units, in white.
class RadialLight : public Light {
public:
    static RadialLight* create(LightNode* node);
    void applyUniform() override;

private:
    RadialLight() : Light(LightKind::Radial) {}
    using Node::init;
    bool init(LightNode* node) { return joinLightNode(node); }
};

} // namespace zu::Lights
