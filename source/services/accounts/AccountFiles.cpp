#include "services/accounts/AccountFiles.h"

#include "core/DataStorage.h"

#include <cstdio>
#include <unistd.h>

namespace zu {

std::string accountFilePath(const std::string& name)
{
    const bool isReserved = name == "achievements" || name == "achievementsSended" || name == "queue";
    std::string escaped;
    for (const char byte : name + ".dat") {
        if (byte == '/' || byte == '\0' || (escaped.empty() && (byte == '.' || isReserved))) {
            char code[4];
            std::snprintf(code, sizeof code, "%%%02X", static_cast<unsigned char>(byte));
            escaped += code;
        } else {
            escaped += byte;
        }
    }
    return DataStorage::getWritablePath() + escaped;
}

bool canOpenFile(const std::string& path)
{
    return access(path.c_str(), R_OK | W_OK) == 0;
}

} // namespace zu
