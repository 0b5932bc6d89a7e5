#pragma once

#include <type_traits>
#include <utility>

namespace Folio::Core {

/// Holds one reference of a counted object, or nothing.
///
/// Made from a raw pointer it adopts the reference that the pointer's creator owns (new objects start at 1) and adds
/// none; copies add one. `SharedConstReference` is the same for readers, and can be made from a writer's.
template <typename T>
class SharedReference {
public:
    explicit SharedReference(T* adopted = nullptr) : object(adopted) {}
    SharedReference(const SharedReference& other) : object(other.object)
    {
        if (object)
            const_cast<std::remove_const_t<T>*>(object)->AddReference();
    }
    SharedReference(SharedReference&& other) noexcept : object(std::exchange(other.object, nullptr)) {}
    /// A reader's reference from a writer's.
    template <typename Other, typename = std::enable_if_t<std::is_same_v<const Other, T>>>
    SharedReference(const SharedReference<Other>& other) : object(other.Get())
    {
        if (object)
            const_cast<Other*>(object)->AddReference();
    }
    SharedReference& operator=(SharedReference other) noexcept
    {
        Swap(other);
        return *this;
    }
    ~SharedReference()
    {
        if (object)
            const_cast<std::remove_const_t<T>*>(object)->RemoveReference();
    }

    void Swap(SharedReference& other) noexcept { std::swap(object, other.object); }

    T* Get() const { return object; }
    T* operator->() const { return object; }
    T& operator*() const { return *object; }
    explicit operator bool() const { return object != nullptr; }

private:
    T* object;
};

template <typename T>
using SharedConstReference = SharedReference<const T>;

} // namespace Folio::Core
