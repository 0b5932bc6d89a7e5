/*
 * Keeps named uniform values over a shared program and uploads them when apply makes that program
 * current. The set overloads all end in keep, which just stores the value, so a change shows from
 * the next apply on. Locations are looked up late, in apply, and again whenever the program's link
 * count differs from the one remembered.
 */
#include "platform/engine/render/ProgramState.h"

#include "platform/engine/render/GlRecord.h"
#include "platform/engine/render/Renderer.h"

#include <algorithm>

namespace pelio2d {

ProgramState* ProgramState::create(ShaderProgram* program)
{
    return program ? pooled(new ProgramState(program)) : nullptr;
}

ProgramState* ProgramState::standard(ShaderProgram::Standard kind)
{
    static ProgramState* states[4] = {};
    ProgramState*& state = states[size_t(kind)];
    // A failed creation leaves null here, so the next call tries again.
    if (!state) {
        state = create(ShaderProgram::standard(kind));
        // Shared for the life of the process.
        if (state)
            state->retain();
    }
    return state;
}

ProgramState::ProgramState(ShaderProgram* program) : _program(program) {}

void ProgramState::set(const std::string& name, float value)
{
    keep(name, value);
}

void ProgramState::set(const std::string& name, const Vec2& value)
{
    keep(name, value);
}

void ProgramState::set(const std::string& name, float x, float y, float z, float w)
{
    keep(name, std::array<float, 4>{x, y, z, w});
}

void ProgramState::set(const std::string& name, const Mat4& value)
{
    keep(name, value);
}

// Null is kept too; apply then binds name 0 to the unit.
void ProgramState::set(const std::string& name, Texture* texture)
{
    keep(name, Ref<Texture>(texture));
}

// A known name keeps its place and its location, even when the new value has another type.
void ProgramState::keep(const std::string& name, Value value)
{
    auto known = std::find_if(_uniforms.begin(), _uniforms.end(), [&](auto& uniform) { return uniform.name == name; });
    if (known != _uniforms.end()) {
        known->value = std::move(value);
        return;
    }
    _uniforms.push_back({name, std::move(value)});
    // The new uniform starts at location -1, which apply skips; zero marks the locations as stale,
    // so that they are looked up again.
    _linkCount = 0;
}

void ProgramState::findLocations()
{
    if (_linkCount == _program->linkCount())
        return;
    for (Uniform& uniform : _uniforms)
        uniform.location = _program->uniform(uniform.name);
    _linkCount = _program->linkCount();
}

void ProgramState::apply(const Mat4& modelView)
{
    // This comes first, since the glUniform calls below write to the current program.
    _program->use();
    findLocations();

    const auto& builtIn = _program->builtIn();
    const Mat4& projection = Renderer::projection();
    if (builtIn.projection >= 0)
        glUniformMatrix4fv(builtIn.projection, 1, GL_FALSE, projection.m);
    if (builtIn.modelView >= 0)
        glUniformMatrix4fv(builtIn.modelView, 1, GL_FALSE, modelView.m);
    if (builtIn.modelViewProjection >= 0)
        glUniformMatrix4fv(builtIn.modelViewProjection, 1, GL_FALSE, (projection * modelView).m);

    struct Setter {
        GLint location;
        // A reference, because each value gets a fresh Setter and the count must go on: two
        // textures land on units 1 and 2. A texture whose uniform has no location takes no unit.
        int& unit;

        void operator()(float value) const { glUniform1f(location, value); }
        void operator()(const Vec2& value) const { glUniform2f(location, value.x, value.y); }
        void operator()(const std::array<float, 4>& value) const { glUniform4fv(location, 1, value.data()); }
        void operator()(const Mat4& value) const { glUniformMatrix4fv(location, 1, GL_FALSE, value.m); }
        void operator()(const Ref<Texture>& texture) const
        {
            GlRecord::shared().bindTexture(texture ? texture->glName() : 0, unit);
            glUniform1i(location, unit++);
        }
    };
    int unit = 1;
    for (const Uniform& uniform : _uniforms)
        if (uniform.location >= 0)
            std::visit(Setter{uniform.location, unit}, uniform.value);
}

} // namespace pelio2d
