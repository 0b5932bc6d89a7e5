#pragma once

#include <cstdint>
#include <stdexcept>

namespace KBF {

/// A block file that cannot be read.
class Exception : public std::runtime_error {
public:
    enum Code : uint16_t {
        /// A block of a type that the format does not have.
        UnknownType = 0x4000,
        /// Sizes that do not add up, or groups nested without end.
        Damaged = 0x5003,
    };

    explicit Exception(uint16_t code) : std::runtime_error("KBF exception"), _code(code) {}
    uint16_t getCode() const { return _code; }

private:
    uint16_t _code;
};

} // namespace KBF
