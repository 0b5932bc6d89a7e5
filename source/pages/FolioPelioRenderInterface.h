#pragma once

#include "document/render/RenderInterface.h"

class RML;

/// Takes what documents draw, and their commands to animations and the camera, to the node that is the current one.
///
/// Handles are pointers: a texture's to an `RML::TextureRef`, a compiled geometry's to an
/// `RML::Geometry`, a skeleton's that of an `RML::SpineInstance`. Each carries one reference, which the release of the
/// handle gives back; what is queued holds its own.
///
/// Whatever belongs to a node raises `std::runtime_error` while there is none.
class FolioPelioRenderInterface : public Folio::Core::RenderInterface {
public:
    using CompiledGeometryHandle = Folio::Core::CompiledGeometryHandle;
    using Matrix4f = Folio::Core::Matrix4f;
    using String = Folio::Core::String;
    using TextureHandle = Folio::Core::TextureHandle;
    using Vector2f = Folio::Core::Vector2f;
    using Vector2i = Folio::Core::Vector2i;
    using Vertex = Folio::Core::Vertex;

    ~FolioPelioRenderInterface() noexcept override = default;

    void RenderGeometry(Vertex* vertices, int num_vertices, unsigned short* indices, int num_indices,
                        TextureHandle texture, const Vector2f& translation) override;
    CompiledGeometryHandle CompileGeometry(Vertex* vertices, int num_vertices, unsigned short* indices, int num_indices,
                                           TextureHandle texture) override;
    void RenderCompiledGeometry(CompiledGeometryHandle geometry, const Vector2f& translation) override;
    void ReleaseCompiledGeometry(CompiledGeometryHandle geometry) override;
    void EnableScissorRegion(bool enable) override;
    void SetScissorRegion(int x, int y, int width, int height) override;

    bool LoadTexture(TextureHandle& texture_handle, Vector2i& texture_dimensions, const String& source) override;
    bool GenerateTexture(TextureHandle& texture_handle, const unsigned char* source,
                         const Vector2i& source_dimensions) override;
    bool DudTexture(TextureHandle& texture_handle, Vector2i& texture_dimensions, const String& source) override;
    bool CameraTexture(TextureHandle& texture_handle, Vector2i& texture_dimensions) override;
    void ReleaseTexture(TextureHandle texture_handle) override;

    void GetDudBoundingBox(TextureHandle& texture_handle, Vector2f& offset, Vector2f& size) override;
    int DudCommand(TextureHandle& texture_handle, const char* command, void* data) override;

    void RenderSpine(void* renderer, const Vector2f& size, const Vector2f& centre) override;
    void* CreateSpineRenderer(const String& source) override;
    void DestroySpineRenderer(void* renderer) override;
    void* SpineCommand(void* renderer, const char* command, void* data) override;

    /// The current node, as an `RML`.
    AppContext GetAppContext() override;
    void SetAppContext(const AppContext& app_context) override;
    void ScheduleCallback(const AppContext& app_context, Callback callback) override;

    /// The engine's node keeps its own y axis: its origin comes to lie at the document's point.
    void RenderPelio(void* node, const Vector2f& position) override;
    void AttachCamera() override;
    void DetachCamera() override;
    void PushTransform(const Matrix4f& transform) override;
    void PopTransform(const Matrix4f& transform) override;
};
