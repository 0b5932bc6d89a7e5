#pragma once

#include "device/JavaClass.h"
#include "device/PLFlurry.h"

/// The bridge to the Java side of the second analytics service, as a table: each function calls the static method of
/// its name, and the arguments make the signature. A class or method that is missing is logged at debug priority. Any
/// thread.
///
/// Offered to other books; the sample book doesn't use it.
namespace flurry {

constexpr zu::JavaClass bridge{"com/brightmoss/flurry/FlurryBridge", "FlurryJNI"};

/// Entries that are no texts are left out.
inline std::map<std::string, std::string> textsOf(PLFlurry::Parameters parameters)
{
    std::map<std::string, std::string> texts;
    for (const std::string& key : parameters ? parameters->keys() : std::vector<std::string>())
        if (parameters->get(key).kind() == pelio2d::Value::Kind::Text)
            texts[key] = parameters->get(key).asText();
    return texts;
}

} // namespace flurry

// clang-format off
inline void setAppVersionJNI(const char* version) { flurry::bridge.call<bool>("setAppVersion", version); }
inline std::string getFlurryAgentVersionJNI() { return flurry::bridge.call<std::string>("getFlurryAgentVersion"); }
inline void setShowErrorInLogEnabledJNI(bool on) { flurry::bridge.call("setShowErrorInLogEnabled", on); }
inline void setDebugLogEnabledJNI(bool on) { flurry::bridge.call("setDebugLogEnabled", on); }
inline void setEventLoggingEnabledJNI(bool on) { flurry::bridge.call("setEventLoggingEnabled", on); }
inline void setSecureTransportEnabledJNI(bool on) { flurry::bridge.call("setSecureTransportEnabled", on); }
inline void setCrashReportingEnabledJNI(bool on) { flurry::bridge.call("setCrashReportingEnabled", on); }
inline void setLogLevelJNI(int level) { flurry::bridge.call("setLogLevel", level); }
inline void setSessionContinueSecondsJNI(int seconds) { flurry::bridge.call("setSessionContinueSeconds", seconds); }
inline void startSessionJNI(const char* key) { flurry::bridge.call("startSession", key); }
inline void logEventJNI(const char* event) { flurry::bridge.call("logEvent", event); }
inline void logEventJNI(const char* event, bool timed) { flurry::bridge.call("logEvent", event, timed); }
inline void logEventJNI(const char* event, PLFlurry::Parameters parameters)
    { flurry::bridge.call("logEvent", event, flurry::textsOf(parameters)); }
inline void logEventJNI(const char* event, PLFlurry::Parameters parameters, bool timed)
    { flurry::bridge.call("logEvent", event, flurry::textsOf(parameters), timed); }
inline void endTimedEventJNI(const char* event) { flurry::bridge.call("endTimedEvent", event); }
inline void endTimedEventJNI(const char* event, PLFlurry::Parameters parameters)
    { flurry::bridge.call("endTimedEvent", event, flurry::textsOf(parameters)); }
inline void setUserIDJNI(const char* id) { flurry::bridge.call("setUserID", id); }
inline void setAgeJNI(int years) { flurry::bridge.call("setAge", years); }
inline void setGenderJNI(const char* gender) { flurry::bridge.call("setGender", gender); }
inline void setLatitudeJNI(double latitude, double longitude, float horizontal, float vertical)
    { flurry::bridge.call("setLatitude", latitude, longitude, horizontal, vertical); }
inline void logErrorJNI(const char* id, const char* message, const char* detail)
    { flurry::bridge.call("logError", id, message, detail); }
inline void logErrorJNI(const char* id, const char* message, const PLFlurryException& exception)
    { logErrorJNI(id, message, exception.getName().c_str()); }
inline void logErrorJNI(const char* id, const char* message, const PLFlurryError& error)
    { logErrorJNI(id, message, error.getDomain().c_str()); }
// clang-format on

// The Java side has none of these.
inline void setSessionReportsOnCloseEnabledJNI(bool on) {}
inline void setSessionReportsOnPauseEnabledJNI(bool on) {}
inline void setBackgroundSessionEnabledJNI(bool on) {}
inline void setPushTokenJNI(const char* token) {}
