#pragma once

#include "platform/engine/base/Geometry.h"
#include "platform/engine/base/Mat4.h"
#include "platform/engine/base/Object.h"
#include "platform/engine/base/Ref.h"
#include "platform/engine/render/ShaderProgram.h"
#include "platform/engine/render/Texture.h"

#include <array>
#include <string>
#include <variant>
#include <vector>

namespace pelio2d {

/// The uniforms of one user of a shared program. Whoever holds the same state shares its values.
class ProgramState : public Object {
public:
    static ProgramState* create(ShaderProgram* program);
    /// The one state over a standard program that all plain nodes share, so that their drawing joins.
    static ProgramState* standard(ShaderProgram::Standard kind);

    /// Kept until changed. A name that the compiler dropped is ignored.
    void set(const std::string& name, float value);
    void set(const std::string& name, const Vec2& value);
    void set(const std::string& name, float x, float y, float z, float w);
    void set(const std::string& name, const Mat4& value);
    /// On a unit from 1 up; the state holds the texture.
    void set(const std::string& name, Texture* texture);

    /// Makes the program current, with the built-in uniforms, the values and the textures.
    void apply(const Mat4& modelView);

    ShaderProgram* program() const { return _program.get(); }

private:
    using Value = std::variant<float, Vec2, std::array<float, 4>, Mat4, Ref<Texture>>;
    struct Uniform {
        std::string name;
        Value value;
        GLint location = -1;
    };

    explicit ProgramState(ShaderProgram* program);
    ~ProgramState() override = default;
    void keep(const std::string& name, Value value);
    void findLocations();

    Ref<ShaderProgram> _program;
    std::vector<Uniform> _uniforms;
    unsigned _linkCount = 0;
};

} // namespace pelio2d
