#pragma once

#include "document/values/ReferenceCountable.h"

#include <cstddef>
#include <type_traits>
#include <utility>

namespace Folio::Core {

/// Owns one reference of a reference-counted object, or nothing.
///
/// A raw pointer does not say whether it carries a reference, so there is no constructor from one: `Adopt` takes over
/// the reference of a new object or of a factory's result, and `Share` adds one. `Release` hands the reference on to a
/// caller of the public operations, which count by hand. Only `Adopt` and `Share` need the complete type.
template <typename T>
class SharedReference {
public:
    SharedReference() = default;
    SharedReference(std::nullptr_t) {}
    SharedReference(const SharedReference& other) : object(other.object), counter(other.counter)
    {
        if (counter)
            counter->AddReference();
    }
    SharedReference(SharedReference&& other) noexcept { Swap(other); }
    template <typename Other, typename = std::enable_if_t<std::is_convertible_v<Other*, T*>>>
    SharedReference(SharedReference<Other> other) : counter(other.counter)
    {
        object = other.Release();
    }
    SharedReference& operator=(SharedReference other) noexcept
    {
        Swap(other);
        return *this;
    }
    ~SharedReference()
    {
        if (counter)
            counter->RemoveReference();
    }

    void Swap(SharedReference& other) noexcept
    {
        std::swap(object, other.object);
        std::swap(counter, other.counter);
    }
    [[nodiscard]] T* Release()
    {
        counter = nullptr;
        return std::exchange(object, nullptr);
    }

    T* Get() const { return object; }
    T* operator->() const { return object; }
    T& operator*() const { return *object; }
    operator T*() const& { return object; }
    /// The pointer would outlive its reference.
    operator T*() const&& = delete;
    explicit operator bool() const& { return object != nullptr; }
    explicit operator bool() const&& { return object != nullptr; }

private:
    template <typename>
    friend class SharedReference;
    template <typename Counted>
    friend SharedReference<Counted> Adopt(Counted* object);

    T* object = nullptr;
    ReferenceCountable* counter = nullptr;
};

template <typename T>
using SharedConstReference = SharedReference<const T>;

/// Takes over a reference that the caller owns. Null is allowed.
template <typename Counted>
[[nodiscard]] SharedReference<Counted> Adopt(Counted* object)
{
    SharedReference<Counted> reference;
    reference.object = object;
    reference.counter = const_cast<std::remove_const_t<Counted>*>(object);
    return reference;
}

/// Adds a reference. Null is allowed.
template <typename Counted>
[[nodiscard]] SharedReference<Counted> Share(Counted* object)
{
    if (object)
        const_cast<std::remove_const_t<Counted>*>(object)->AddReference();
    return Adopt(object);
}

} // namespace Folio::Core
