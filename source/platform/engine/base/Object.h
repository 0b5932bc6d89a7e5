#pragma once

#include <atomic>
#include <memory>

namespace pelio2d {

/// Base of all reference-counted objects.
///
/// A new object has one reference, which belongs to whoever made it: keep it in a `Ref` through
/// `Ref<T>::adopt`, or hand it to the pool, which drops it at the end of the frame. Every `create`
/// does the latter, so its result may be ignored, kept in a `Ref` or put into the tree.
///
/// The reference count is thread-safe. Objects that belong to the GL thread must die there.
class Object {
public:
    Object() = default;
    Object(const Object&) = delete;
    Object& operator=(const Object&) = delete;
    virtual ~Object();

    void retain() const { count.fetch_add(1, std::memory_order_relaxed); }
    void release() const;
    int referenceCount() const { return count.load(std::memory_order_relaxed); }

    /// Hands one reference to the pool. GL thread.
    void autorelease() const;
    /// Goes on until nothing is left, so what destructors hand over dies as well.
    static void emptyPool();

    /// While one lives, what loses its last reference on this thread goes to the pool instead of dying:
    /// queued drawing commands are members of their owners, and must outlive the frame.
    class KeepAlive {
    public:
        KeepAlive();
        ~KeepAlive();
    };

    /// What the weak references of one object share. It lives as long as any of them, also after the object. Use
    /// `WeakRef`.
    class WeakLink {
    public:
        /// Adds a reference, unless the last one is gone.
        [[nodiscard]] bool tryRetain() const;

    private:
        friend class Object;
        const Object* object = nullptr;
    };
    std::shared_ptr<WeakLink> weakLink() const;

private:
    void cutWeakLink() const;

    mutable std::atomic<int> count{1};
    mutable std::shared_ptr<WeakLink> link;
};

inline void intrusive_ptr_add_ref(const Object* object)
{
    object->retain();
}
inline void intrusive_ptr_release(const Object* object)
{
    object->release();
}

/// `return pooled(new Sprite);`
template <class T>
T* pooled(T* object)
{
    object->autorelease();
    return object;
}

} // namespace pelio2d
