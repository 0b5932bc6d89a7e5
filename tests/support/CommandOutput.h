#pragma once

#include <cstdio>
#include <string>

namespace support {

/// What a shell command writes to its standard output.
inline std::string outputOf(const std::string& command)
{
    std::string output;
    FILE* pipe = popen(command.c_str(), "r");
    for (int byte; (byte = fgetc(pipe)) != EOF;)
        output += char(byte);
    pclose(pipe);
    return output;
}

} // namespace support
