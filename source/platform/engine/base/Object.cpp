#include "platform/engine/base/Object.h"

#include <mutex>
#include <vector>

namespace pelio2d {

namespace {

std::vector<const Object*>& pool()
{
    // Never destroyed: what scripts hold may die after every static object.
    static auto& objects = *new std::vector<const Object*>;
    return objects;
}

thread_local int keepers = 0;

/// Guards every weak link. It is held for a few instructions only, so one serves all objects.
std::mutex linkMutex;

} // namespace

Object::~Object()
{
    // For objects that live on the stack or as members, and so never lose their last reference.
    cutWeakLink();
}

std::shared_ptr<Object::WeakLink> Object::weakLink() const
{
    const std::lock_guard lock(linkMutex);
    if (!link) {
        link = std::make_shared<WeakLink>();
        link->object = this;
    }
    return link;
}

void Object::cutWeakLink() const
{
    if (!link)
        return;
    const std::lock_guard lock(linkMutex);
    link->object = nullptr;
}

bool Object::WeakLink::tryRetain() const
{
    const std::lock_guard lock(linkMutex);
    if (!object)
        return false;
    // Another thread may have dropped the last reference and be waiting for the mutex.
    int references = object->count.load();
    while (references > 0 && !object->count.compare_exchange_weak(references, references + 1)) {
    }
    return references > 0;
}

void Object::release() const
{
    if (count.fetch_sub(1, std::memory_order_acq_rel) != 1)
        return;
    cutWeakLink();
    if (keepers == 0) {
        delete this;
        return;
    }
    retain();
    autorelease();
}

void Object::autorelease() const
{
    pool().push_back(this);
}

void Object::emptyPool()
{
    while (!pool().empty()) {
        std::vector<const Object*> objects;
        objects.swap(pool());
        for (const Object* object : objects)
            object->release();
    }
}

Object::KeepAlive::KeepAlive()
{
    ++keepers;
}
Object::KeepAlive::~KeepAlive()
{
    --keepers;
}

} // namespace pelio2d
