/*
 * Joins two callables into one object that owns both and runs them in order.
 */
#pragma once

#include <type_traits>
#include <utility>

namespace zu {

template <class First, class Second>
class chain_functor {
public:
    chain_functor(First first, Second second) : first(std::move(first)), second(std::move(second)) {}

    void operator()()
    {
        call(first);
        call(second);
    }

private:
    /// Callbacks of the framework may be empty.
    template <class Callable>
    static void call(Callable& callable)
    {
        // Tests for constructible because the conversion to bool of `std::function` is explicit. A
        // lambda with captures has none and is called unchecked.
        if constexpr (std::is_constructible_v<bool, Callable>)
            if (!callable)
                return;
        callable();
    }

    First first;
    Second second;
};

/// Both, one after the other.
template <class First, class Second>
chain_functor<First, Second> chain(First first, Second second)
{
    return {std::move(first), std::move(second)};
}

} // namespace zu
