#pragma once

#include "document/render/RenderInterface.h"
#include "document/values/Vertex.h"

#include <cstddef>
#include <vector>

namespace Folio::Core {

class Context;
class Element;
class Texture;

/// Triangles that an element draws, every frame, at some place.
///
/// The first draw hands them to the render interface and keeps its handle; later ones only name it.
/// So owners write new vertices and indices and then call `Release`, without which the old ones stay
/// on the screen. A copy shares nothing and compiles for itself; a move hands the compiled form on,
/// so lists of geometries may grow while they are shown.
class Geometry {
public:
    explicit Geometry(Element* host_element = nullptr);
    explicit Geometry(Context* host_context);
    Geometry(const Geometry& other);
    Geometry(Geometry&& other) noexcept;
    Geometry& operator=(Geometry other) noexcept;
    ~Geometry();

    void SetHostElement(Element* host_element);

    /// Adds an upright rectangle with its part of the texture.
    void AddQuad(const Vector2f& origin, const Vector2f& dimensions, const Colourb& colour,
                 const Vector2f& top_left_texcoord = {0, 0}, const Vector2f& bottom_right_texcoord = {1, 1});

    void Render(const Vector2f& translation);

    bool IsEmpty() const { return indices.empty(); }
    std::vector<Vertex>& GetVertices() { return vertices; }
    std::vector<unsigned short>& GetIndices() { return indices; }

    const Texture* GetTexture() const { return texture; }
    /// The texture stays the caller's and must outlive the geometry; null draws colours alone.
    void SetTexture(const Texture* texture);

    /// Gives the compiled form back, so that the next draw compiles again; also drops the triangles
    /// when asked to.
    void Release(bool clear_buffers = false);

private:
    friend class GeometryDatabase;

    void Swap(Geometry& other) noexcept;
    RenderInterface* GetRenderInterface();
    void AddTexelOffset(RenderInterface& render_interface);

    Context* host_context = nullptr;
    Element* host_element = nullptr;
    std::vector<Vertex> vertices;
    std::vector<unsigned short> indices;
    const Texture* texture = nullptr;
    CompiledGeometryHandle compiled_geometry = 0;
    bool compile_attempted = false;
    bool texel_offset_added = false;
    size_t database_slot = 0;
};

} // namespace Folio::Core
