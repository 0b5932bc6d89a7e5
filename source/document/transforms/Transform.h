#pragma once

#include "document/values/ReferenceCountable.h"
#include "document/values/SharedReference.h"

#include <memory>
#include <vector>

namespace Folio::Core {

namespace Transforms {
class Primitive;
}

/// The functions of one `transform` value, in their order. Every copy of the style value shares the object, and
/// nothing changes it after parsing.
class Transform : public ReferenceCountable {
public:
    Transform();
    Transform(const Transform& other);
    Transform& operator=(const Transform& other);
    ~Transform() override;

    void Swap(Transform& other) { primitives.swap(other.primitives); }
    /// Keeps a copy.
    void AddPrimitive(const Transforms::Primitive& primitive);
    void ClearPrimitives();
    int GetNumPrimitives() const { return static_cast<int>(primitives.size()); }
    const Transforms::Primitive& GetPrimitive(int index) const { return *primitives[index]; }

protected:
    void OnReferenceDeactivate() override;

private:
    std::vector<std::unique_ptr<Transforms::Primitive>> primitives;
};

} // namespace Folio::Core
