#pragma once

#include "platform/engine/render/RenderCommand.h"
#include "platform/engine/render/Texture.h"
#include "platform/engine/scene/Node.h"

#include <optional>
#include <random>
#include <string>
#include <vector>

namespace pelio2d {

/// Sparks, smoke and snow: many small pictures that are born around a node and fly by themselves.
///
/// The description is a JSON object. A pair is [middle, spread], and each particle gets a value within middle ± spread.
/// Lengths are design units, times seconds; direction 0 is right, 90 up.
///
///     picture            required; from the package root
///     most, rate         alive at once, at most 2000 (100); born a second (20)
///     seconds            how long particles are born; -1 without end (-1)
///     area [w, h]        born in this rectangle around the node ([0, 0])
///     life, direction, speed   pairs ([1, 0], [90, 0], [50, 0])
///     pull [x, y]        added to the speed each second ([0, 0])
///     size, size_end     pair and number: width at birth and at death ([16, 0], as at birth)
///     colour, colour_end rrggbbaa (ffffffff, as at birth)
///     glow               adds light instead of covering (false)
class ParticleSystem : public Node {
public:
    /// Null when the description or its picture is missing or damaged.
    static ParticleSystem* create(const std::string& descriptionFile);

    virtual bool initWithFile(const std::string& descriptionFile);
    void update(float seconds) override;
    void draw(Renderer& renderer, const Mat4& transform, uint32_t flags) override;

protected:
    ParticleSystem();
    ~ParticleSystem() override;

private:
    /// A value within middle ± spread.
    struct Pair {
        float middle = 0, spread = 0;
    };
    struct Description {
        std::string picture;
        size_t most = 100;
        float rate = 20, seconds = -1;
        Size area;
        Pair life{1, 0}, direction{90, 0}, speed{50, 0}, size{16, 0};
        Vec2 pull;
        std::optional<float> sizeEnd;
        ByteColour colour{255, 255, 255, 255}, colourEnd{255, 255, 255, 255};
        bool glow = false;

        bool read(const std::string& file);
    };
    struct Particle {
        Vec2 position, speed;
        float age = 0, life = 1, size = 0, sizeEnd = 0;
    };

    Particle born();
    float any(const Pair& pair);
    Quad quadOf(const Particle& particle) const;

    Description _description;
    Ref<Texture> _texture;
    std::vector<Particle> _particles;
    std::vector<Quad> _quads;
    QuadCommand _command;
    float _age = 0, _due = 0;
    std::minstd_rand _random;
};

} // namespace pelio2d
