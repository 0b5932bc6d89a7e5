/*
 * Simulates particles on the processor and draws them as textured quads. `create` reads a JSON
 * description and loads its picture; once both succeed, `update` moves, removes and adds
 * particles, and `draw` turns the living ones into quads for one render command. The description
 * stays as it was read, so what changes from frame to frame is the particle list, the age of the
 * system and the births still due.
 */
#include "platform/engine/scene/ParticleSystem.h"

#include "platform/engine/render/ProgramState.h"
#include "platform/engine/render/Renderer.h"
#include "platform/engine/render/TextureCache.h"
#include "platform/package/Files.h"
#include "platform/package/JsonFile.h"
#include "platform/package/Log.h"

#include <algorithm>
#include <cmath>
#include <rapidjson/document.h>

namespace pelio2d {

namespace {

// Caps both the particles alive and the births that can be due at once.
constexpr size_t mostOfAll = 2000;

/// Reads the keys that are there and of the right kind; the others keep what they have.
class Reader {
public:
    explicit Reader(const rapidjson::Document& json) : _json(json) {}

    void read(const char* key, float& value) const
    {
        if (auto* found = find(key); found && found->IsNumber())
            value = found->GetFloat();
    }
    void read(const char* key, bool& value) const
    {
        if (auto* found = find(key); found && found->IsBool())
            value = found->GetBool();
    }
    void read(const char* key, std::string& value) const
    {
        if (auto* found = find(key); found && found->IsString())
            value = found->GetString();
    }
    // Takes the pair whole or not at all: [1] or [1, 2, 3] leaves both values as they were.
    void read(const char* key, float& first, float& second) const
    {
        auto* found = find(key);
        if (!found || !found->IsArray() || found->Size() != 2 || !(*found)[0].IsNumber() || !(*found)[1].IsNumber())
            return;
        first = (*found)[0].GetFloat();
        second = (*found)[1].GetFloat();
    }
    /// rrggbbaa
    void read(const char* key, ByteColour& value) const
    {
        std::string text;
        read(key, text);
        // Eight hex digits fit into 32 bits, and checking them first keeps `stoul` from throwing
        // or from accepting a sign or a 0x prefix. The text ff8000c0 becomes 255, 128, 0, 192.
        if (text.size() != 8 || text.find_first_not_of("0123456789abcdefABCDEF") != text.npos)
            return;
        auto bits = uint32_t(std::stoul(text, nullptr, 16));
        value = {uint8_t(bits >> 24), uint8_t(bits >> 16), uint8_t(bits >> 8), uint8_t(bits)};
    }

private:
    // FindMember needs a JSON object, so `Description::read` tests `IsObject` before it makes a
    // Reader.
    const rapidjson::Value* find(const char* key) const
    {
        auto member = _json.FindMember(key);
        return member == _json.MemberEnd() ? nullptr : &member->value;
    }

    const rapidjson::Document& _json;
};

} // namespace

bool ParticleSystem::Description::read(const std::string& file)
{
    std::string path = Files::fullPath(file);
    if (path.empty())
        return false;
    const rapidjson::Document json = parseJson(Files::text(path));
    if (json.IsObject()) {
        Reader reader(json);
        // An `end` of -1 stands for a missing size_end, so a negative one in the file counts as
        // missing too.
        float mostAlive = most, end = -1;
        reader.read("picture", picture);
        reader.read("most", mostAlive);
        reader.read("rate", rate);
        reader.read("seconds", seconds);
        reader.read("area", area.width, area.height);
        reader.read("life", life.middle, life.spread);
        reader.read("direction", direction.middle, direction.spread);
        reader.read("speed", speed.middle, speed.spread);
        reader.read("pull", pull.x, pull.y);
        reader.read("size", size.middle, size.spread);
        reader.read("size_end", end);
        reader.read("colour", colour);
        // Must stay between the two reads: a missing colour_end then means the birth colour just
        // read, not white.
        colourEnd = colour;
        reader.read("colour_end", colourEnd);
        reader.read("glow", glow);
        // Clamped before the conversion, because a negative float has no defined value as size_t.
        // 5000 becomes 2000 and -3 becomes 0.
        most = size_t(std::clamp(mostAlive, 0.f, float(mostOfAll)));
        if (end >= 0)
            sizeEnd = end;
    }
    if (picture.empty())
        logError("%s describes no particles: it is damaged or names no picture", path.c_str());
    return !picture.empty();
}

ParticleSystem::ParticleSystem()
{
    // Every system flies in its own way, and in the same way in every run.
    static unsigned made = 0;
    // Counting starts at 1, because this engine treats seed 0 like seed 1 and two systems would
    // fly alike.
    _random.seed(++made);
}

ParticleSystem::~ParticleSystem() = default;

ParticleSystem* ParticleSystem::create(const std::string& descriptionFile)
{
    auto* system = pooled(new ParticleSystem);
    return system->initWithFile(descriptionFile) ? system : nullptr;
}

bool ParticleSystem::initWithFile(const std::string& descriptionFile)
{
    if (!Node::init() || !_description.read(descriptionFile))
        return false;
    _texture = TextureCache::add(_description.picture);
    if (!_texture)
        return false;
    setProgramState(ProgramState::standard(ShaderProgram::Standard::Quad));
    startUpdates();
    return true;
}

// Old particles move and die before new ones are born, so a newborn is first drawn at its
// birthplace with age 0, and the dead free their places for births in the same step.
void ParticleSystem::update(float seconds)
{
    for (Particle& particle : _particles) {
        particle.age += seconds;
        particle.speed = particle.speed + _description.pull * seconds;
        particle.position = particle.position + particle.speed * seconds;
    }
    auto dead = [](const Particle& particle) { return particle.age >= particle.life; };
    _particles.erase(std::remove_if(_particles.begin(), _particles.end(), dead), _particles.end());

    _age += seconds;
    bool gives = _description.seconds < 0 || _age <= _description.seconds;
    // Keeps the fraction of a birth for later frames. At rate 20 and 0.016 seconds a frame it
    // grows by 0.32, so the fourth frame reaches 1.28, bears one particle and keeps 0.28. The cap
    // bounds the loop below after a long pause.
    _due = gives ? std::min(_due + _description.rate * seconds, float(mostOfAll)) : 0;
    // A birth that finds the system full is used up all the same, so births don't pile up and
    // burst out later.
    for (; _due >= 1; --_due)
        if (_particles.size() < _description.most)
            _particles.push_back(born());
}

// Each call of `any` advances the random engine, so changing the order of the calls here changes
// how every system looks.
ParticleSystem::Particle ParticleSystem::born()
{
    Particle particle;
    particle.position = {any({0, _description.area.width / 2}), any({0, _description.area.height / 2})};
    float direction = any(_description.direction) * float(M_PI) / 180, speed = any(_description.speed);
    particle.speed = {std::cos(direction) * speed, std::sin(direction) * speed};
    // `quadOf` divides by the life, so it must stay above 0.
    particle.life = std::max(0.001f, any(_description.life));
    particle.size = std::max(0.f, any(_description.size));
    particle.sizeEnd = _description.sizeEnd.value_or(particle.size);
    return particle;
}

// Maps a random share of 0 to 1 evenly onto middle - spread to middle + spread. For the pair [2,
// 0.5], a share of 0.25 gives 2 + 0.5 * -0.5 = 1.75.
float ParticleSystem::any(const Pair& pair)
{
    // Spelled out, because the library's own distributions differ from one system to the next.
    float share = float(_random() - _random.min()) / float(_random.max() - _random.min());
    return pair.middle + pair.spread * (2 * share - 1);
}

Quad ParticleSystem::quadOf(const Particle& particle) const
{
    // Below 1, because `update` removes a particle as soon as its age reaches its life.
    float share = particle.age / particle.life;
    auto between = [&](float from, float to) { return from + (to - from) * share; };
    const ByteColour &from = _description.colour, &to = _description.colourEnd;
    const RgbColour& tint = displayedColor();
    ByteColour colour(between(from.r, to.r) * tint.r / 255, between(from.g, to.g) * tint.g / 255,
                      between(from.b, to.b) * tint.b / 255, between(from.a, to.a) * displayedOpacity() / 255);
    // Comes after tint and opacity, so that the colour is multiplied by the final alpha, and
    // before glow clears that alpha.
    colour = premultiplied(colour);
    // Light without a body adds to what is behind it.
    if (_description.glow)
        colour.a = 0;

    // Half the width; the height follows the picture's proportions. Halfway from size 16 to 4 the
    // width is 10, so x is 5, and a picture of 32 by 64 pixels gives y = 10.
    float x = between(particle.size, particle.sizeEnd) / 2;
    float y = x * _texture->pixelHeight() / _texture->pixelWidth();
    auto corner = [&](float dx, float dy, float u, float v) {
        return Vertex{{particle.position.x + dx, particle.position.y + dy, 0}, colour, {u, v}};
    };
    return {corner(-x, y, 0, 0), corner(-x, -y, 0, 1), corner(x, y, 1, 0), corner(x, -y, 1, 1)};
}

void ParticleSystem::draw(Renderer& renderer, const Mat4& transform, uint32_t flags)
{
    _quads.clear();
    for (const Particle& particle : _particles)
        _quads.push_back(quadOf(particle));
    // The command gets a pointer into `_quads`, so the vector is filled completely first; growing
    // it afterwards could move its data.
    _command.init(getGlobalZ(), _texture->glName(), programState(), BlendFactors::premultiplied, _quads.data(),
                  _quads.size(), transform, flags);
    renderer.add(&_command);
}

} // namespace pelio2d
