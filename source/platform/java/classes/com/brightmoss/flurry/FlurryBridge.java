package com.brightmoss.flurry;

import com.brightmoss.util.Device;
import java.util.Map;

/** Keeps the second set of statistics in the device's log. */
public final class FlurryBridge {
    public static boolean setAppVersion(String version) {
        Device.record(version);
        return true;
    }

    public static String getFlurryAgentVersion() {
        Device.record();
        return "1.0";
    }

    public static void setShowErrorInLogEnabled(boolean on) {
        Device.record(on);
    }

    public static void setDebugLogEnabled(boolean on) {
        Device.record(on);
    }

    public static void setEventLoggingEnabled(boolean on) {
        Device.record(on);
    }

    public static void setSecureTransportEnabled(boolean on) {
        Device.record(on);
    }

    public static void setCrashReportingEnabled(boolean on) {
        Device.record(on);
    }

    public static void setLogLevel(int level) {
        Device.record(level);
    }

    public static void setAge(int years) {
        Device.record(years);
    }

    public static void setSessionContinueSeconds(int seconds) {
        Device.record(seconds);
    }

    public static void startSession(String key) {
        Device.record(key);
    }

    public static void setUserID(String id) {
        Device.record(id);
    }

    public static void setGender(String gender) {
        Device.record(gender);
    }

    public static void logEvent(String event) {
        Device.record(event);
    }

    public static void logEvent(String event, Map<String, String> parameters) {
        Device.record(event, parameters);
    }

    public static void logEvent(String event, Map<String, String> parameters, boolean timed) {
        Device.record(event, parameters, timed);
    }

    public static void logEvent(String event, boolean timed) {
        Device.record(event, timed);
    }

    public static void endTimedEvent(String event) {
        Device.record(event);
    }

    public static void endTimedEvent(String event, Map<String, String> parameters) {
        Device.record(event, parameters);
    }

    public static void setLatitude(double latitude, double longitude, float horizontalAccuracy, float verticalAccuracy) {
        Device.record(latitude, longitude, horizontalAccuracy, verticalAccuracy);
    }

    public static void logError(String id, String message, String type) {
        Device.record(id, message, type);
    }
}
