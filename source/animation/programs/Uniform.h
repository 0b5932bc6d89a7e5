#pragma once

#include <cstdint>

namespace DUD {

/// One uniform of a `ShaderState`: where its value lies, and which version of it that is.
class Uniform {
public:
    enum _DATA_TYPE : int32_t { None = -1, Int, Float, Vec2, Vec3, Vec4, Mat3, Mat4 };
    /// The location of a name that the program does not have.
    static constexpr uint8_t noIndex = 255;

    Uniform() = default;
    Uniform(_DATA_TYPE type, void* data, uint8_t index, uint8_t count)
        : _data(data), _type(type), _index(index), _count(count)
    {
    }

    void setType(_DATA_TYPE type) { _type = type; }
    void setData(void* data) { _data = data; }
    void setIndex(uint8_t index) { _index = index; }
    void setCount(uint8_t count) { _count = count; }
    void setToken(uint32_t token) { _token = token; }
    _DATA_TYPE getType() const { return _type; }
    void* getData() const { return _data; }
    uint8_t getIndex() const { return _index; }
    uint8_t getCount() const { return _count; }
    uint32_t getToken() const { return _token; }

private:
    void* _data = nullptr;
    _DATA_TYPE _type = None;
    uint8_t _index = noIndex, _count = 0;
    uint32_t _token = 0;
};

} // namespace DUD
