#pragma once

namespace Folio::Core {

class Geometry;

/// Knows every living geometry, so that all compiled ones can be given back when the renderer loses
/// its buffers. They compile again on their next draw.
class GeometryDatabase {
public:
    static void AddGeometry(Geometry* geometry);
    static void RemoveGeometry(Geometry* geometry);
    static void ReleaseGeometries();
};

} // namespace Folio::Core
