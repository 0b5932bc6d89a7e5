#pragma once

namespace Folio::Core {

class Context;
class Geometry;

/// Knows every living geometry, so that all compiled ones can be given back when the renderer loses
/// its buffers. They compile again on their next draw.
class GeometryDatabase {
public:
    static void AddGeometry(Geometry* geometry);
    static void RemoveGeometry(Geometry* geometry);
    static void ReleaseGeometries();
    /// For a context that goes: scripts may keep its elements, and those must not look for it later.
    static void LeaveContext(const Context* context);
};

} // namespace Folio::Core
