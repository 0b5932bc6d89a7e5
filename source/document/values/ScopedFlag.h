#pragma once

#include <utility>

namespace Folio::Core {

/// Sets a flag for a scope, and gives it its former value back even when a script's error passes through.
class ScopedFlag {
public:
    explicit ScopedFlag(bool& flag) : flag(flag), former(std::exchange(flag, true)) {}
    ~ScopedFlag() { flag = former; }
    ScopedFlag(const ScopedFlag&) = delete;
    ScopedFlag& operator=(const ScopedFlag&) = delete;

private:
    bool& flag;
    const bool former;
};

} // namespace Folio::Core
