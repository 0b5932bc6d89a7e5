/*
 * An intrusive smart pointer: copies add a reference, moves hand theirs on without touching the
 * count, and hashing goes by the object's address.
 */
#pragma once

#include "platform/engine/base/Object.h"

#include <cstddef>
#include <functional>
#include <type_traits>
#include <utility>

namespace pelio2d {

/// Holds one reference to a reference-counted object.
template <class T>
class Ref {
    template <class Other>
    using IfConvertible = std::enable_if_t<std::is_convertible_v<Other*, T*>>;

public:
    Ref() = default;
    Ref(std::nullptr_t) {}
    Ref(T* object) : object(object)
    {
        if (object)
            intrusive_ptr_add_ref(object);
    }
    Ref(const Ref& other) : Ref(other.object) {}
    Ref(Ref&& other) noexcept : object(std::exchange(other.object, nullptr)) {}
    template <class Other, class = IfConvertible<Other>>
    Ref(const Ref<Other>& other) : Ref(other.get())
    {
    }
    ~Ref()
    {
        if (object)
            intrusive_ptr_release(object);
    }

    /// Takes over the reference that a new object starts with.
    static Ref adopt(T* object)
    {
        // The reference is stored without raising the count; through `Ref(T*)` a new object would
        // get a second one that nobody releases.
        Ref result;
        result.object = object;
        return result;
    }

    // The argument already holds its reference, so assigning a `Ref` to itself works. The former
    // object is released with `other`, when this one already points to the new object.
    Ref& operator=(Ref other) noexcept
    {
        std::swap(object, other.object);
        return *this;
    }

    T* get() const { return object; }
    T& operator*() const { return *object; }
    T* operator->() const { return object; }
    operator T*() const { return object; }

private:
    T* object = nullptr;
};

} // namespace pelio2d

template <class T>
struct std::hash<pelio2d::Ref<T>> {
    size_t operator()(const pelio2d::Ref<T>& ref) const { return std::hash<T*>()(ref.get()); }
};
