/*
 * Turns a light's stored transform, distance and colour into the uniforms of its kind's program. A
 * create function makes the light and joins it to a light node, which sets `owner`; drawing the
 * light in the scene then only stores its transform. The light node later calls setShader and
 * applyUniform while it renders its map, in that order, because uniforms go to the program in use.
 */
#include "ui/effects/lights/Light.h"

#include "ui/effects/lights/LightNode.h"
#include "ui/effects/lights/ShaderCache.h"

namespace zu::Lights {

using namespace pelio2d;

Light::~Light()
{
    // The light node nulls `owner` in its own destructor, so a light that outlives it skips this.
    if (owner)
        owner->unregisterLight(*this);
}

bool Light::joinLightNode(LightNode* node)
{
    if (node)
        node->registerLight(this);
    return node != nullptr;
}

void Light::setIntensity(float value)
{
    intensity = value;
    multiplyColor();
}

void Light::setColor(const FloatColour& value)
{
    ownColour = value;
    multiplyColor();
}

void Light::multiplyColor()
{
    effectiveColour = {ownColour.r * intensity, ownColour.g * intensity, ownColour.b * intensity,
                       ownColour.a * intensity};
}

void Light::draw(Renderer& renderer, const Mat4& transform, uint32_t flags)
{
    lastTransform = transform;
}

void Light::setShader()
{
    ShaderCache::getInstance()->useShader(kind);
}

void Light::applyMatrix()
{
    if (!owner)
        return;
    const auto [width, height] = owner->getContentSize();
    const float* m = lastTransform.m;
    // Clip space is 2 wide, so a distance of 200 in a width of 1000 gives 0.4 to each side of the
    // centre. A light at x = 750 has its centre at 2 * 750 / 1000 - 1 = 0.5.
    const float x = 2 * distance / width, y = 2 * distance / height;
    // Each four numbers give one coordinate in clip space, since the shaders multiply a row vector. The shape is turned
    // by half, so that a beam shines along +x, and the map lies upside down.
    const float shape[4][4] = {{-x * m[0], -x * m[4], 0, 2 * m[12] / width - 1},
                               {y * m[1], y * m[5], 0, 1 - 2 * m[13] / height},
                               {0, 0, 1, 0},
                               {0, 0, 0, 1}};
    glUniformMatrix4fv(ShaderCache::getInstance()->getUniformLocation(kind, "u_matrix"), 1, GL_FALSE, shape[0]);
}

void Light::applyColor()
{
    const auto& [r, g, b, a] = effectiveColour;
    glUniform4f(ShaderCache::getInstance()->getUniformLocation(kind, "u_color"), r, g, b, a);
}

SpotLight* SpotLight::create(LightNode* node)
{
    auto* light = pooled(new SpotLight);
    return light->init(node) ? light : nullptr;
}

bool SpotLight::init(LightNode* node)
{
    setDistance(2400);
    setIntensity(0.15f);
    return joinLightNode(node);
}

void SpotLight::applyUniform()
{
    applyMatrix();
    applyColor();
}

RadialLight* RadialLight::create(LightNode* node)
{
    auto* light = pooled(new RadialLight);
    return light->init(node) ? light : nullptr;
}

void RadialLight::applyUniform()
{
    applyMatrix();
    applyColor();
}

} // namespace zu::Lights
