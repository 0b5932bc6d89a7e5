#pragma once

#include "platform/engine/base/Dictionary.h"

#include <map>
#include <string>
#include <vector>

namespace zu {

/// Where a value of a profile counts: 0 or 1.
enum Localytics_Scope : int {};

/// The analytics of the book: screens, events, dimensions, revenue, and one clock for the length of play.
///
/// It keeps nothing. Each record goes to the Java side at once, and is lost without one. GL thread.
class KLocalytics : public pelio2d::Object {
public:
    static KLocalytics* shared();

    static void screenFlow(const std::string& screen);
    static void tagEvent(const std::string& event);
    /// The attribute has an empty value.
    static void tagEvent(const std::string& event, const std::string& attribute);
    static void tagEvent(const std::string& event, const std::string& attribute, const std::string& value);
    static void tagEvent(const std::string& event, const std::string& attribute, int value);
    /// Texts and integers count as attributes. Without a dictionary there are none.
    static void tagEvent(const std::string& event, const pelio2d::Dictionary* attributes);
    static void tagEvent(const std::string& event, const std::map<std::string, std::string>& attributes);
    static void splashScreenStarted();

    /// This service has no values of profiles: nothing happens.
    static void incrementValue(const std::string& name, int amount, Localytics_Scope scope) {}
    static void setValues(const std::string& name, const std::vector<std::string>& values, Localytics_Scope scope) {}

    /// Starts the clock anew. It counts whole units of ten seconds.
    static void runTimeEvent();
    /// Stops the clock; its units in decimal.
    static std::string endTimeEvent();
    /// Stops the clock and sends its units, if there are any.
    static void NonendTimeEvent(const std::string& event, const std::string& attribute);

    static void setDimension(const std::string& value, int index);
    static void rmDimension(int index);
    static void revenue(const std::string& event, const std::string& attribute, const std::string& value, int amount);
};

// Methods of the Java bridge that the facade has no use for.
//
// Offered to other books; the sample book doesn't use them.

void tagEventJNI(const std::string& event, const std::string& attribute);
void tagEventJNI(const std::string& event, const std::string& attribute, const std::string& value);
void runTimeEventJNI();
/// The Java method takes neither argument.
void endTimeEventJNI(const std::string& event, const std::string& attribute);

/// Offered to other books; the sample book doesn't use it.
class Analytics {
public:
    /// The device's advertising identifier, which stays unknown.
    static std::string getIDFA() { return {}; }
};

} // namespace zu
