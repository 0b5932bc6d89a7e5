#pragma once

#include <cstdint>
#include <string>

/// One attribute or uniform as a shader file lists it. The numbers are kept and mean nothing to us: locations are the
/// driver's choice, and it is the driver that we ask.
struct ProgramDataSource {
    std::string name;
    int32_t signedValue = 0;
    uint32_t unsignedValue = 0;
    uint32_t location = 0;
};
