#pragma once

/// A failed assertion is logged and the program goes on, so a test would not notice it. Tests observe them here.
namespace pelio2d {

/// Called on the thread whose assertion failed.
using AssertionObserver = void (*)(const char* text);
void setAssertionObserver(AssertionObserver observer);

/// For code that logs its assertions in its own words; `assertionFailed` calls it by itself.
void noteFailedAssertion(const char* text);

} // namespace pelio2d
