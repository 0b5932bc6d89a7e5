/*
 * Keeps one record per visit to the settings and turns it into an analytics event. `startTracking`
 * clears the record and notes the volumes, the setters fill it in during the visit, and `logEvent`
 * compares it with the state at the end. The record is a single shared object, so a new start
 * discards whatever was not sent.
 */
#include "screens/settings/SettingsAnalyticsController.h"

#include "core/Shared.h"
#include "device/KLocalytics.h"
#include "screens/settings/SoundSliders.h"
#include "services/playtime/GameplayTimer.h"
#include "sound/VolumeKeys.h"

namespace zu {

SettingsAnalyticsController* SettingsAnalyticsController::getInstance()
{
    // Created at the first call and never deleted, so it outlives every dialog that reports to it.
    static auto* controller = new SettingsAnalyticsController;
    return controller;
}

void SettingsAnalyticsController::startTracking()
{
    KLocalytics::screenFlow("Settings");
    *this = {};
    // These are read after the reset above, which would otherwise set them back to 0.
    effectsAtStart = volumePercent(storedVolume(keys::effectsVolume));
    musicAtStart = volumePercent(storedVolume(keys::musicVolume));
}

void SettingsAnalyticsController::logEvent() const
{
    // Only start and end are compared. A slider moved from 40 to 70 and back counts as "Not
    // changed", while one left at 55 gives "41 - 60".
    const auto level = [](const char* key, int atStart) {
        const int now = volumePercent(storedVolume(key));
        return now == atStart ? "Not changed" : getRangeForValue(now);
    };
    const auto yesOrNo = [](bool yes) { return yes ? "yes" : "no"; };
    GameplayTimer& timer = *GameplayTimer::getInstance();
    // This is the limit that was set, not the time remaining today.
    const std::string minutes = std::to_string(timer.getDefaultTime() / millisecondsPerMinute);
    KLocalytics::tagEvent("Settings", {{"lang", Shared::getLang()},
                                       {"Sound level", level(keys::effectsVolume, effectsAtStart)},
                                       {"Music level", level(keys::musicVolume, musicAtStart)},
                                       {"Timer hint used", yesOrNo(wasHintUsed)},
                                       {"Timer on", timer.isActive() ? minutes : "inactive"},
                                       {"Timer off", yesOrNo(!timer.isActive())},
                                       {"Progress Reset", yesOrNo(wasProgressReset)},
                                       {"Abbandoned by", closedFrom}});
}

std::string SettingsAnalyticsController::getRangeForValue(int percent)
{
    // The ends are handled first, which keeps the index within 0 to 4. For 20 it is 19 / 20 = 0,
    // for 21 it is 1, and for 99 it is 98 / 20 = 4.
    constexpr const char* ranges[] = {"1 - 20", "21 - 40", "41 - 60", "61 - 80", "81 - 99"};
    return percent <= 0 ? "0" : percent >= 100 ? "100" : ranges[(percent - 1) / 20];
}

} // namespace zu
