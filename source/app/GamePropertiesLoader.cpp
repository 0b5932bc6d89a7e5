#include "app/GamePropertiesLoader.h"

#include "core/SettingsKeys.h"
#include "core/Shared.h"
#include "platform/package/Files.h"
#include "platform/package/UserDefaults.h"

#include <stdexcept>

namespace zu {

using namespace pelio2d;

void GamePropertiesLoader::loadProperties()
{
    UserDefaults::setInt(keys::numberOfRuns, UserDefaults::getInt(keys::numberOfRuns) + 1);
    UserDefaults::flush();

    const Value properties = Files::properties("KavoInfo.plist");
    for (const std::string key : {"GameName", "LevelsCount", "GameId"})
        if (!properties.has(key))
            throw std::runtime_error("KavoInfo.plist has no " + key);
    Shared::setNumberOfLevelsCount(int(properties["LevelsCount"].asInt()), int(properties["ExtraLevelsCount"].asInt()));
    Shared::setGameId(properties["GameId"].asText());
    Shared::setAllowRetina(false);
    Shared::initPLDirector();
    Shared::autoUpdaterKey = properties["AutoUpdaterKey"].asText();
}

} // namespace zu
