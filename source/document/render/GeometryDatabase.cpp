#include "document/render/GeometryDatabase.h"

#include "document/render/Geometry.h"

#include <vector>

namespace Folio::Core {

namespace {

/// Each geometry remembers its slot, so that coming and going costs next to nothing. Never
/// destroyed: geometries of static objects may outlive everything else.
std::vector<Geometry*>& Geometries()
{
    static auto* geometries = new std::vector<Geometry*>;
    return *geometries;
}

} // namespace

void GeometryDatabase::AddGeometry(Geometry* geometry)
{
    geometry->database_slot = Geometries().size();
    Geometries().push_back(geometry);
}

void GeometryDatabase::RemoveGeometry(Geometry* geometry)
{
    Geometry* last = Geometries().back();
    Geometries()[geometry->database_slot] = last;
    last->database_slot = geometry->database_slot;
    Geometries().pop_back();
}

void GeometryDatabase::ReleaseGeometries()
{
    for (Geometry* geometry : Geometries())
        geometry->Release();
}

void GeometryDatabase::LeaveContext(const Context* context)
{
    for (Geometry* geometry : Geometries()) {
        if (geometry->host_context != context)
            continue;
        geometry->Release();
        geometry->host_context = nullptr;
    }
}

} // namespace Folio::Core
