package com.brightmoss.localytics;

import com.brightmoss.util.Device;
import java.util.Map;

/** Keeps the book's statistics in the device's log. Nothing leaves the machine. */
public final class LocalyticsBridge {
    public static void screenFlow(String screen) {
        Device.record(screen);
    }

    public static void tagEvent(String event) {
        Device.record(event);
    }

    public static void tagEvent(String event, Map<String, String> attributes) {
        Device.record(event, attributes);
    }

    public static void tagEvent(String event, String attribute) {
        Device.record(event, attribute);
    }

    public static void tagEvent(String event, String attribute, String value) {
        Device.record(event, attribute, value);
    }

    public static void tagEvent(String event, String attribute, int value) {
        Device.record(event, attribute, value);
    }

    public static void setDimension(String value, int index) {
        Device.record(value, index);
    }

    public static void rmDimension(int index) {
        Device.record(index);
    }

    public static void revenue(String event, String attribute, String value, int amount) {
        Device.record(event, attribute, value, amount);
    }

    public static void runTimeEvent() {
        Device.record();
    }

    public static void endTimeEvent() {
        Device.record();
    }
}
