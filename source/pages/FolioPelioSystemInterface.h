#pragma once

#include "document/values/SystemInterface.h"

#include <chrono>

/// The document engine's clock, log and keyboard.
class FolioPelioSystemInterface : public Folio::Core::SystemInterface {
public:
    Folio::Core::Time GetElapsedTime() override;
    bool LogMessage(Folio::Core::Log::Type type, const Folio::Core::String& message) override;
    // For the current node; `std::runtime_error` without one.
    void ActivateKeyboard() override;
    void DeactivateKeyboard() override;

private:
    // Double clicks and timers must not jump with the device's wall clock.
    const std::chrono::steady_clock::time_point startTime = std::chrono::steady_clock::now();
};
