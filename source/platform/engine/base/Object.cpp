#include "platform/engine/base/Object.h"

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

} // namespace

void Object::release() const
{
    if (count.fetch_sub(1, std::memory_order_acq_rel) != 1)
        return;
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
