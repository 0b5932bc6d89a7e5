#pragma once

#include <utility>

namespace pelio2d {

/// Gives a variable another value until the end of the scope.
template <class T>
class ScopedValue {
public:
    ScopedValue(T& variable, T value) : variable(variable), former(std::exchange(variable, std::move(value))) {}
    ~ScopedValue() { variable = std::move(former); }
    ScopedValue(const ScopedValue&) = delete;
    ScopedValue& operator=(const ScopedValue&) = delete;

private:
    T& variable;
    T former;
};

} // namespace pelio2d
