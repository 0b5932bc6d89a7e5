#pragma once

#include <chrono>
#include <thread>

namespace support {

/// Long enough for a loaded machine under the sanitizers: only a failing test waits it out.
constexpr std::chrono::seconds patience{90};

/// Repeats the step until the condition holds. False when it never does.
template <class Condition, class Step>
[[nodiscard]] bool repeatUntil(Condition condition, Step step)
{
    const auto deadline = std::chrono::steady_clock::now() + patience;
    while (!condition()) {
        if (std::chrono::steady_clock::now() > deadline)
            return false;
        step();
    }
    return true;
}

/// Waits for what another thread or process does.
template <class Condition>
[[nodiscard]] bool waitUntil(Condition condition)
{
    return repeatUntil(condition, [] { std::this_thread::sleep_for(std::chrono::milliseconds(1)); });
}

/// Runs frames of a headless host until the condition holds.
template <class Host, class Condition>
[[nodiscard]] bool runFramesUntil(Host& host, Condition condition)
{
    return repeatUntil(condition, [&] { host.frames(1); });
}

} // namespace support
