/*
 * Stores the start time of this session, and on the first launch the same time as that of the
 * first session.
 */
#include "app/MetaDataStore.h"

#include "core/SettingsKeys.h"
#include "core/TimestampTimer.h"
#include "platform/package/UserDefaults.h"

namespace zu {

using pelio2d::UserDefaults;

void MetaDataStore::init()
{
    const int32_t now = TimestampTimer::getCurrentTimestamp();
    UserDefaults::setInt(keys::currentSessionTimestamp, now);
    // The flag counts as true until it is stored.
    if (!UserDefaults::getBool(keys::isFirstLaunch, true))
        return;
    UserDefaults::setInt(keys::firstSessionTimestamp, now);
    UserDefaults::setBool(keys::isFirstLaunch, false);
}

} // namespace zu
