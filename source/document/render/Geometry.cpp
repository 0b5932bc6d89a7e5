/*
 * Triangles collect in vertex and index lists, and the first draw asks the render interface to
 * compile them. Later draws pass only the handle and a translation, or the lists again when
 * compiling gave 0. Release gives the handle back and lets the next draw compile anew.
 * Constructors enter the object in the geometry database and the destructor takes it out, so
 * contents may be swapped between objects while the entry stays with the address.
 */
#include "document/render/Geometry.h"

#include "document/elements/Context.h"
#include "document/elements/Core.h"
#include "document/elements/Element.h"
#include "document/render/GeometryDatabase.h"
#include "document/render/GeometryUtilities.h"
#include "document/render/Texture.h"

#include <utility>

namespace Folio::Core {

Geometry::Geometry(Element* host_element) : host_element(host_element)
{
    GeometryDatabase::AddGeometry(this);
}

Geometry::Geometry(Context* host_context) : host_context(host_context)
{
    GeometryDatabase::AddGeometry(this);
}

// The handle is left out, since two owners would give it back twice. The offset flag must come
// along, because the copied vertices may already be shifted.
Geometry::Geometry(const Geometry& other)
    : host_context(other.host_context), host_element(other.host_element), vertices(other.vertices),
      indices(other.indices), texture(other.texture), texel_offset_added(other.texel_offset_added)
{
    GeometryDatabase::AddGeometry(this);
}

// Leaves the other geometry empty but still registered, until its own destructor runs.
Geometry::Geometry(Geometry&& other) noexcept : Geometry()
{
    Swap(other);
}

// The argument is already a copy or a moved value; after the swap it takes the old contents away
// and releases their handle.
Geometry& Geometry::operator=(Geometry other) noexcept
{
    Swap(other);
    return *this;
}

Geometry::~Geometry()
{
    GeometryDatabase::RemoveGeometry(this);
    Release();
}

// The database slot is not swapped: it says where this address stands in the database, and removal
// relies on it.
void Geometry::Swap(Geometry& other) noexcept
{
    std::swap(host_context, other.host_context);
    std::swap(host_element, other.host_element);
    vertices.swap(other.vertices);
    indices.swap(other.indices);
    std::swap(texture, other.texture);
    std::swap(compiled_geometry, other.compiled_geometry);
    std::swap(compile_attempted, other.compile_attempted);
    std::swap(texel_offset_added, other.texel_offset_added);
}

void Geometry::SetHostElement(Element* new_host_element)
{
    if (host_element == new_host_element)
        return;
    if (host_element) {
        // Must come before the context is cleared, for the handle goes back through the old host's
        // interface.
        Release();
        host_context = nullptr;
    }
    host_element = new_host_element;
}

void Geometry::SetTexture(const Texture* new_texture)
{
    texture = new_texture;
    // The texture's handle was given at compile time, so the compiled form would go on showing the
    // old one.
    Release();
}

void Geometry::AddQuad(const Vector2f& origin, const Vector2f& dimensions, const Colourb& colour,
                       const Vector2f& top_left, const Vector2f& bottom_right)
{
    // For a second quad these are 4 and 6, so its indices start from vertex 4. Pointers are taken
    // only after both lists have grown, as growing may move them.
    const size_t vertex = vertices.size(), index = indices.size();
    vertices.resize(vertex + 4);
    indices.resize(index + 6);
    GeometryUtilities::GenerateQuad(&vertices[vertex], &indices[index], origin, dimensions, colour, top_left,
                                    bottom_right, static_cast<int>(vertex));
}

void Geometry::Render(const Vector2f& translation)
{
    if (!compiled_geometry && (vertices.empty() || indices.empty()))
        return;
    RenderInterface* render_interface = GetRenderInterface();
    if (!render_interface)
        return;

    const auto vertex_count = static_cast<int>(vertices.size());
    const auto index_count = static_cast<int>(indices.size());
    // Tells "not tried yet" from "tried and got 0", so an interface that compiles nothing isn't
    // asked again on every draw.
    if (!compile_attempted) {
        AddTexelOffset(*render_interface);
        compile_attempted = true;
        compiled_geometry =
            render_interface->CompileGeometry(vertices.data(), vertex_count, indices.data(), index_count,
                                              texture ? texture->GetHandle(render_interface) : 0);
    }

    if (compiled_geometry)
        render_interface->RenderCompiledGeometry(compiled_geometry, translation);
    else
        render_interface->RenderGeometry(vertices.data(), vertex_count, indices.data(), index_count,
                                         texture ? texture->GetHandle(render_interface) : 0, translation);
}

void Geometry::Release(bool clear_buffers)
{
    if (compiled_geometry) {
        // The interface may be gone by now, and its geometry with it.
        if (RenderInterface* render_interface = GetRenderInterface())
            render_interface->ReleaseCompiledGeometry(compiled_geometry);
        compiled_geometry = 0;
    }
    // Reset without a handle too, so that a refused compile gets another try.
    compile_attempted = false;

    if (clear_buffers) {
        vertices.clear();
        indices.clear();
        // Only fresh vertices may be shifted again; those kept by a plain release already carry
        // the offset.
        texel_offset_added = false;
    }
}

RenderInterface* Geometry::GetRenderInterface()
{
    // The context found through the element is kept for later calls; without one the global
    // interface serves.
    if (!host_context && host_element)
        host_context = host_element->GetContext();
    return host_context ? host_context->GetRenderInterface() : Folio::Core::GetRenderInterface();
}

void Geometry::AddTexelOffset(RenderInterface& render_interface)
{
    // Sets the flag and tests its old value in one step. With an offset of -0.5, a vertex at 10
    // goes to 9.5; a second pass would take it to 9.
    if (std::exchange(texel_offset_added, true))
        return;

    static const Vector2f offset(render_interface.GetHorizontalTexelOffset(),
                                 render_interface.GetVerticalTexelOffset());
    if (offset.x == 0 && offset.y == 0)
        return;
    for (Vertex& vertex : vertices)
        vertex.position += offset;
}

} // namespace Folio::Core
