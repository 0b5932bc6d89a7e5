#pragma once

#include "animation/math/Matrices.h"
#include "animation/programs/Shader.h"
#include "animation/programs/Uniform.h"

#include <map>
#include <memory>
#include <string>
#include <vector>

namespace DUD {

/// Values for the uniforms of one program, of which `apply` uploads only those that the program does not hold.
///
/// Arrays stay where the caller has them, and must outlive the state; after changing them, say so with
/// `invalidateUniform`. Single values are copied into slots of 16 bytes, one for each location of the program; one that
/// has no room there, such as a matrix, is dropped with a log line.
class ShaderState {
public:
    static constexpr uint32_t VEC4_SIZE = 16;

    ShaderState(std::shared_ptr<GLP::Shader> program, uint32_t slotCount);
    ShaderState(const ShaderState&) = delete;
    ShaderState& operator=(const ShaderState&) = delete;

    unsigned char* getData(uint32_t slot) { return _slots.data() + slot * VEC4_SIZE; }
    /// Type and location stay as they are first set. Without data the value lies in its slot.
    Uniform& initUniform(const std::string& name, Uniform::_DATA_TYPE type, uint8_t count, void* data);

    Uniform& setInt(const std::string& name, int& value) { return copy(name, Uniform::Int, &value, 4); }
    Uniform& setFloat(const std::string& name, float& value) { return copy(name, Uniform::Float, &value, 4); }
    Uniform& setVec2(const std::string& name, vec2& value) { return copy(name, Uniform::Vec2, &value.x, 8); }
    Uniform& setVec3(const std::string& name, vec3& value) { return copy(name, Uniform::Vec3, &value.x, 12); }
    Uniform& setVec4(const std::string& name, vec4& value) { return copy(name, Uniform::Vec4, &value.x, 16); }
    Uniform& setMat3(const std::string& name, mat3& value) { return copy(name, Uniform::Mat3, value.elements, 36); }
    Uniform& setMat4(const std::string& name, mat4& value) { return copy(name, Uniform::Mat4, value.elements, 64); }

    Uniform& setIntV(const std::string& name, int* values, uint8_t count)
    {
        return initUniform(name, Uniform::Int, count, values);
    }
    Uniform& setFloatV(const std::string& name, float* values, uint8_t count)
    {
        return initUniform(name, Uniform::Float, count, values);
    }
    Uniform& setVec2V(const std::string& name, vec2* values, uint8_t count)
    {
        return initUniform(name, Uniform::Vec2, count, values);
    }
    Uniform& setVec3V(const std::string& name, vec3* values, uint8_t count)
    {
        return initUniform(name, Uniform::Vec3, count, values);
    }
    Uniform& setVec4V(const std::string& name, vec4* values, uint8_t count)
    {
        return initUniform(name, Uniform::Vec4, count, values);
    }
    Uniform& setMat3V(const std::string& name, mat3* values, uint8_t count)
    {
        return initUniform(name, Uniform::Mat3, count, values);
    }
    Uniform& setMat4V(const std::string& name, mat4* values, uint8_t count)
    {
        return initUniform(name, Uniform::Mat4, count, values);
    }

    Uniform& getUniform(const std::string& name) { return _uniforms[name]; }
    void invalidateUniform(const std::string& name) { renew(_uniforms[name]); }
    /// False, and nothing is uploaded, without a working program.
    bool apply();

private:
    Uniform& copy(const std::string& name, Uniform::_DATA_TYPE type, const void* value, uint32_t size);
    void renew(Uniform& uniform);

    std::vector<unsigned char> _slots;
    std::shared_ptr<GLP::Shader> _program;
    std::map<std::string, Uniform> _uniforms;
};

} // namespace DUD
