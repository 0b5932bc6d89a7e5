#pragma once

#include <string>

namespace zu {

/// Records what a parent does during one visit to the settings, and sends it as one analytics event.
class SettingsAnalyticsController {
public:
    static SettingsAnalyticsController* getInstance();

    void startTracking();
    void logEvent() const;

    void hintUsed() { wasHintUsed = true; }
    void progressReset() { wasProgressReset = true; }
    /// "language", "reset", "logout" or "login"; "x" until then.
    void setClosedFrom(const std::string& way) { closedFrom = way; }

    /// Of a percentage. One outside 0 to 100 counts as the nearer end.
    static std::string getRangeForValue(int percent);

private:
    bool wasHintUsed = false, wasProgressReset = false;
    std::string closedFrom = "x";
    int effectsAtStart = 0, musicAtStart = 0;
};

} // namespace zu
