/*
 * Declares an analytics interface whose calls do nothing or return an empty text, apart from those
 * that pack a single parameter or print a dictionary. All of it is static and no state is kept, so
 * the calls need no order: an event can be ended without having begun, or logged before a session
 * starts.
 */
#pragma once

#include "platform/engine/base/Dictionary.h"

#include <string>

// No level has a name here, but the fixed underlying type makes every int a valid value, so a cast
// from a number is well defined.
enum PLFlurryLogLevel : int {};

// logError picks its overload by this type or PLFlurryException, so the argument has to name its
// type: a bare {"text"} fits both and doesn't compile.
struct PLFlurryError {
    std::string domain;
    std::string getDomain() const { return domain; }
};

struct PLFlurryException {
    std::string name;
    std::string getName() const { return name; }
};

/// The second analytics front, beside `zu::KLocalytics`. On this kind of device it records nothing, so callers may use
/// it freely. It does not use the bridge in FlurryJNI.h.
class PLFlurry {
public:
    using Text = std::string;
    using Parameters = const pelio2d::Dictionary*;

    static Text getFlurryAgentVersion() { return {}; }
    /// A log line for each entry.
    static void debugPrintParameters(Parameters parameters);

    static void startSession(Text key) {}
    static void startSession(Text key, Parameters options) {}
    static void startSession(Text key, Text version) {}
    static void startSession(Text key, Text version, Parameters options) {}
    static void pauseBackgroundSession() {}

    static void logEvent(Text event) {}
    // A string literal as the second argument lands here, since a pointer turns into a bool.
    static void logEvent(Text event, bool timed) {}
    static void logEvent(Text event, Parameters parameters) {}
    static void logEvent(Text event, Parameters parameters, bool timed) {}
    static void logEvent(Text event, Text parameter, Text value, bool timed);
    static void endTimedEvent(Text event) {}
    static void endTimedEvent(Text event, Parameters parameters) {}
    static void endTimedEvent(Text event, Text parameter, Text value);
    static void logError(Text id, Text message, const PLFlurryException& exception) {}
    static void logError(Text id, Text message, const PLFlurryError& error) {}

    static void setUserID(Text id) {}
    static void setAge(int years) {}
    static void setGender(Text gender) {}
    static void setLatitude(double latitude, double longitude, float horizontalAccuracy, float verticalAccuracy) {}
    static void setPushToken(Text token) {}

    static void setAppVersion(Text version) {}
    static void setLogLevel(PLFlurryLogLevel level) {}
    static void setSessionContinueSeconds(int seconds) {}
    static void setShowErrorInLogEnabled(bool on) {}
    static void setDebugLogEnabled(bool on) {}
    static void setSecureTransportEnabled(bool on) {}
    static void setCrashReportingEnabled(bool on) {}
    static void setSessionReportsOnCloseEnabled(bool on) {}
    static void setSessionReportsOnPauseEnabled(bool on) {}
    static void setBackgroundSessionEnabled(bool on) {}
    static void setEventLoggingEnabled(bool on) {}
};
