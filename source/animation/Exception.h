#pragma once

#include <cstdint>
#include <stdexcept>
#include <string>

namespace DUD {

/// An animation that cannot be read or drawn. Thrown by value.
class Exception : public std::runtime_error {
public:
    enum Code : uint16_t {
        /// A render texture that GL cannot make, or a processor without its file.
        Incomplete = 0x4000,
        /// Something is used that is not there: a texture without a name, a mask that is not open.
        Missing = 0x4001,
        /// A frame that the format does not allow: an unknown block or command, an index outside its table.
        BadFrame = 0x4100,
        CannotOpen = 0x5002,
        /// Sizes and tables of the file that do not fit each other.
        Damaged = 0x5003,
    };

    explicit Exception(uint16_t code, const std::string& detail = "")
        : std::runtime_error("DUD runtime exception" + detail), _code(code)
    {
    }
    uint16_t getCode() const { return _code; }

private:
    uint16_t _code;
};

} // namespace DUD
