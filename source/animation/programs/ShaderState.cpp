/*
 * Keeps uniform values by name and sends them to the program when it is applied. Setting a value
 * finds its location, stores the bytes or the caller's pointer, and takes a new number from the
 * program's token for that location. Applying compares that number with the one the program holds
 * and uploads on a difference. The tokens belong to the shared program, so states that draw with
 * it notice each other's uploads.
 */
#include "animation/programs/ShaderState.h"

#include "animation/gl/GlError.h"
#include "animation/math/Log.h"

#include <cstring>

namespace DUD {

namespace {

void upload(const Uniform& uniform)
{
    // The count is in whole vectors or matrices, not floats. Matrices lie column by column
    // already, so they go up untransposed.
    GLint location = uniform.getIndex(), count = uniform.getCount();
    auto* floats = static_cast<const GLfloat*>(uniform.getData());
    switch (uniform.getType()) {
    case Uniform::Int:
        return glUniform1iv(location, count, static_cast<const GLint*>(uniform.getData()));
    case Uniform::Float:
        return glUniform1fv(location, count, floats);
    case Uniform::Vec2:
        return glUniform2fv(location, count, floats);
    case Uniform::Vec3:
        return glUniform3fv(location, count, floats);
    case Uniform::Vec4:
        return glUniform4fv(location, count, floats);
    case Uniform::Mat3:
        return glUniformMatrix3fv(location, count, GL_FALSE, floats);
    case Uniform::Mat4:
        return glUniformMatrix4fv(location, count, GL_FALSE, floats);
    case Uniform::None:
        return;
    }
}

} // namespace

ShaderState::ShaderState(std::shared_ptr<GLP::Shader> program, uint32_t slotCount)
    : _slots(slotCount * VEC4_SIZE), _program(std::move(program))
{
}

Uniform& ShaderState::initUniform(const std::string& name, Uniform::_DATA_TYPE type, uint8_t count, void* data)
{
    Uniform& uniform = _uniforms[name];
    if (!uniform.getData()) {
        int location = _program ? _program->getUniformLocation(name) : -1;
        // Locations have to fit a byte, and 255 is taken as the mark for none, so 254 is the
        // highest usable one.
        bool fits = location >= 0 && location < Uniform::noIndex;
        uniform = Uniform(type, data, fits ? uint8_t(location) : Uniform::noIndex, count);
        // The location is also the slot number: location 3 takes bytes 48 to 63, which needs a
        // slotCount of at least 4.
        if (!data && size_t(uniform.getIndex()) * VEC4_SIZE < _slots.size())
            uniform.setData(getData(uniform.getIndex()));
    } else if (data) {
        uniform.setData(data);
        uniform.setCount(count);
    }
    renew(uniform);
    return uniform;
}

Uniform& ShaderState::copy(const std::string& name, Uniform::_DATA_TYPE type, const void* value, uint32_t size)
{
    Uniform& uniform = initUniform(name, type, 1, nullptr);
    auto* to = static_cast<unsigned char*>(uniform.getData());
    // Only the state's own slots are checked for size. A uniform already tied to a caller's array
    // gets the value written there, so that array must have room for it.
    bool ownSlot = to >= _slots.data() && to < _slots.data() + _slots.size();
    if (!to || (ownSlot && size > VEC4_SIZE)) {
        Log(2, "no room for the uniform %s", name.c_str());
        // Without data, apply skips the uniform, and the next call sets it up anew.
        uniform.setData(nullptr);
        return uniform;
    }
    std::memcpy(to, value, size);
    return uniform;
}

void ShaderState::renew(Uniform& uniform)
{
    // Two states on one program get different numbers, say 1 and 2, so applying them in turn
    // uploads each time.
    if (_program)
        uniform.setToken(_program->getToken(uniform.getIndex()).getNewToken());
}

bool ShaderState::apply()
{
    if (!_program || !_program->use())
        return false;
    checkGl("apply");
    for (auto& [name, uniform] : _uniforms) {
        // A name that the driver has dropped would be an error at every draw.
        if (uniform.getIndex() == Uniform::noIndex || !uniform.getData())
            continue;
        // validate records the number as held when it returns false, so the upload has to follow.
        if (_program->getToken(uniform.getIndex()).validate(uniform.getToken()))
            continue;
        upload(uniform);
        checkGl("apply");
    }
    return true;
}

} // namespace DUD
