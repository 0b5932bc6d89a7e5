#include "device/LocalyticsUpdater.h"

#include "platform/engine/base/Director.h"

LocalyticsUpdater* LocalyticsUpdater::shared()
{
    static auto* instance = new LocalyticsUpdater;
    return instance;
}

void LocalyticsUpdater::_runTimeEvent()
{
    accumulated = 0;
    units = 0;
    if (joined)
        return;
    joined = &pelio2d::Director::shared().scheduler();
    joined->addUpdate(this, [this](float seconds) { update(seconds); });
}

void LocalyticsUpdater::_endTimeEvent()
{
    if (joined)
        joined->removeUpdate(this);
    joined = nullptr;
}

void LocalyticsUpdater::update(float seconds)
{
    constexpr float unit = 10;
    accumulated += seconds;
    if (accumulated > unit) {
        units++;
        accumulated = 0;
    }
}
