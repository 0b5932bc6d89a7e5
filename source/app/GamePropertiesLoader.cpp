/*
 * Counts the run, then reads the product properties and sets up the director.
 */
#include "app/GamePropertiesLoader.h"

#include "core/Product.h"
#include "core/SettingsKeys.h"
#include "core/Shared.h"
#include "platform/package/UserDefaults.h"

namespace zu {

using pelio2d::UserDefaults;

void GamePropertiesLoader::loadProperties()
{
    UserDefaults::setInt(keys::numberOfRuns, UserDefaults::getInt(keys::numberOfRuns) + 1);
    // Written before the properties are read, so the run counts even when a missing key raises.
    UserDefaults::flush();

    Product::readProperties();
    Shared::setAllowRetina(false);
    Shared::initPLDirector();
}

} // namespace zu
