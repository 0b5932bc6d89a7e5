#pragma once

#include <cstdint>
#include <vector>

class GLPShader;

/// The value of one uniform, copied.
///
/// Offered to other books; the sample book doesn't use it.
class GLPUniform {
public:
    /// One of the types of `GLPShader`. Before `set`.
    void setType(const char* type);
    /// Null leaves the elements as they are, or 0.
    void set(const void* data, uint32_t count);
    /// Uploads it, where the program has that name.
    void use(GLPShader* program, const char* name) const;

private:
    const char* _type = nullptr;
    uint32_t _elementSize = 0, _count = 0;
    std::vector<unsigned char> _data;
};
