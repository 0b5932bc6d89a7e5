#include "device/KLocalytics.h"

#include "device/JavaClass.h"
#include "device/LocalyticsUpdater.h"

namespace zu {

using std::string;

namespace {

constexpr JavaClass bridge{"com/brightmoss/localytics/LocalyticsBridge"};

} // namespace

KLocalytics* KLocalytics::shared()
{
    static auto* instance = new KLocalytics;
    return instance;
}

void KLocalytics::screenFlow(const string& screen)
{
    bridge.call("screenFlow", screen);
}

void KLocalytics::tagEvent(const string& event)
{
    bridge.call("tagEvent", event);
}

void KLocalytics::tagEvent(const string& event, const string& attribute)
{
    tagEvent(event, attribute, "");
}

void KLocalytics::tagEvent(const string& event, const string& attribute, const string& value)
{
    tagEvent(event, std::map<string, string>{{attribute, value}});
}

void KLocalytics::tagEvent(const string& event, const string& attribute, int value)
{
    tagEvent(event, attribute, std::to_string(value));
}

void KLocalytics::tagEvent(const string& event, const pelio2d::Dictionary* attributes)
{
    std::map<string, string> texts;
    for (const string& name : attributes ? attributes->keys() : std::vector<string>()) {
        const pelio2d::Value& value = attributes->get(name);
        if (value.kind() == pelio2d::Value::Kind::Text || value.kind() == pelio2d::Value::Kind::Integer)
            texts[name] = value.asText();
    }
    tagEvent(event, texts);
}

void KLocalytics::tagEvent(const string& event, const std::map<string, string>& attributes)
{
    bridge.call("tagEvent", event, attributes);
}

void KLocalytics::splashScreenStarted()
{
    tagEvent("Splash screen started");
}

void KLocalytics::runTimeEvent()
{
    LocalyticsUpdater::shared()->_runTimeEvent();
}

string KLocalytics::endTimeEvent()
{
    LocalyticsUpdater::shared()->_endTimeEvent();
    return std::to_string(LocalyticsUpdater::shared()->_resTime());
}

void KLocalytics::NonendTimeEvent(const string& event, const string& attribute)
{
    LocalyticsUpdater::shared()->_endTimeEvent();
    if (const int units = LocalyticsUpdater::shared()->_resTime(); units > 0)
        bridge.call("tagEvent", event, attribute, units);
}

void KLocalytics::setDimension(const string& value, int index)
{
    bridge.call("setDimension", value, index);
}

void KLocalytics::rmDimension(int index)
{
    bridge.call("rmDimension", index);
}

void KLocalytics::revenue(const string& event, const string& attribute, const string& value, int amount)
{
    bridge.call("revenue", event, attribute, value, amount);
}

void tagEventJNI(const string& event, const string& attribute)
{
    bridge.call("tagEvent", event, attribute);
}

void tagEventJNI(const string& event, const string& attribute, const string& value)
{
    bridge.call("tagEvent", event, attribute, value);
}

void runTimeEventJNI()
{
    bridge.call("runTimeEvent");
}

void endTimeEventJNI(const string&, const string&)
{
    bridge.call("endTimeEvent");
}

} // namespace zu
