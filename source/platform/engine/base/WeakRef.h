#pragma once

#include "platform/engine/base/Ref.h"

#include <memory>
#include <type_traits>
#include <utility>

namespace pelio2d {

/// Refers to a reference-counted object without keeping it alive: the one way to call back an object that may be gone.
///
/// It knows the object's identity, not its address, so a new object at the same address is not mistaken for it. Copying
/// and destroying are thread-safe. `lock` is too, but the result may turn out to be the last reference, so lock objects
/// that belong to the GL thread only there: see `runOnGlThread`.
template <class T>
class WeakRef {
public:
    WeakRef() = default;
    WeakRef(T* object) : link(object ? object->weakLink() : nullptr), object(object) {}
    WeakRef(const Ref<T>& object) : WeakRef(object.get()) {}

    /// Null once the object's last reference is gone, which includes the time of its destructor.
    Ref<T> lock() const { return link && link->tryRetain() ? Ref<T>::adopt(object) : Ref<T>(); }

private:
    std::shared_ptr<Object::WeakLink> link;
    T* object = nullptr;
};

/// Wraps a callback so that it does nothing once the owner is gone, and keeps the owner alive while it runs:
///
///     gate->onAnswer(whileAlive(this, [this](bool passed) { ... }));
template <class T, class Function>
auto whileAlive(T* owner, Function function)
{
    return [weak = WeakRef<T>(owner), function = std::move(function)](auto&&... arguments) {
        if (const Ref<T> alive = weak.lock())
            function(std::forward<decltype(arguments)>(arguments)...);
    };
}

} // namespace pelio2d
