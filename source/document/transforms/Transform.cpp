/*
 * Holds transform functions as clones of its own, so copying a Transform clones each function, and
 * the copy starts with a reference count of 1.
 */
#include "document/transforms/Transform.h"

#include "document/transforms/TransformPrimitive.h"

namespace Folio::Core {

Transform::Transform() : ReferenceCountable(1) {}

Transform::Transform(const Transform& other) : ReferenceCountable(1)
{
    primitives.reserve(other.primitives.size());
    for (const auto& primitive : other.primitives)
        AddPrimitive(*primitive);
}

Transform& Transform::operator=(const Transform& other)
{
    // Cloning before the swap lets an object be assigned to itself, and its reference count stays
    // as it was.
    const auto copy = Adopt(new Transform(other));
    Swap(*copy);
    return *this;
}

Transform::~Transform() = default;

void Transform::AddPrimitive(const Transforms::Primitive& primitive)
{
    primitives.push_back(std::unique_ptr<Transforms::Primitive>(primitive.Clone()));
}

void Transform::ClearPrimitives()
{
    primitives.clear();
}

void Transform::OnReferenceDeactivate()
{
    delete this;
}

} // namespace Folio::Core
