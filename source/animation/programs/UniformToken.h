#pragma once

#include <cstdint>

namespace DUD::GLP {

/// Numbers the values of one uniform of one program, and remembers which of them the program holds.
class UniformToken {
public:
    uint32_t getNewToken() { return ++_counter; }
    bool valid(uint32_t token) const { return _current == token; }
    /// False once for each change: the value then has to be uploaded.
    bool validate(uint32_t token)
    {
        if (valid(token))
            return true;
        _current = token;
        return false;
    }

private:
    uint32_t _counter = 0, _current = 0xFFFFFFFF;
};

} // namespace DUD::GLP
