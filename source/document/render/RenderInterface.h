#pragma once

#include "document/values/Matrix4.h"
#include "document/values/ReferenceCountable.h"
#include "document/values/String.h"
#include "document/values/Types.h"
#include "document/values/Vector2.h"
#include "document/values/Vertex.h"

#include <functional>
#include <memory>

namespace Folio::Core {

class Context;

/// Everything that documents show leaves the engine through this class, and so does every command
/// of the media elements. The host implements it.
///
/// Only drawing and clipping must be there. Whatever else an implementation leaves out costs speed
/// (compiled geometry), or the feature behind it (pictures, animations, skeletons, the camera),
/// but never the page.
///
/// Functions that travel through the untyped data of a command are `RenderInterface::Callback`s.
class RenderInterface : public ReferenceCountable {
public:
    using Callback = std::function<void()>;

    RenderInterface();
    ~RenderInterface() noexcept(false) override;

    /// Draws indexed triangles at once. Positions move by the translation, under the transform
    /// that was pushed last; without a texture the vertex colours stand alone.
    virtual void RenderGeometry(Vertex* vertices, int num_vertices, unsigned short* indices, int num_indices,
                                TextureHandle texture, const Vector2f& translation) = 0;

    /// Copies the triangles and names them. With 0 the caller falls back to `RenderGeometry`.
    virtual CompiledGeometryHandle CompileGeometry(Vertex* vertices, int num_vertices, unsigned short* indices,
                                                   int num_indices, TextureHandle texture);
    virtual void RenderCompiledGeometry(CompiledGeometryHandle geometry, const Vector2f& translation);
    virtual void ReleaseCompiledGeometry(CompiledGeometryHandle geometry);

    virtual void EnableScissorRegion(bool enable) = 0;
    /// In pixels of the context, from its top left.
    virtual void SetScissorRegion(int x, int y, int width, int height) = 0;

    /// A source that ends in "!" asks for a fresh load: drop what was cached for it without the "!".
    virtual bool LoadTexture(TextureHandle& texture_handle, Vector2i& texture_dimensions, const String& source);
    /// The pixels are tightly packed RGBA and stay the caller's.
    virtual bool GenerateTexture(TextureHandle& texture_handle, const unsigned char* source,
                                 const Vector2i& source_dimensions);
    /// Opens an animation. Its texture's handle also names it in `DudCommand` and `GetDudBoundingBox`.
    virtual bool DudTexture(TextureHandle& texture_handle, Vector2i& texture_dimensions, const String& source);
    virtual bool CameraTexture(TextureHandle& texture_handle, Vector2i& texture_dimensions);
    virtual void ReleaseTexture(TextureHandle texture_handle);

    /// Two corners around what the animation draws, in pixels of its texture.
    virtual void GetDudBoundingBox(TextureHandle& texture_handle, Vector2f& first, Vector2f& second);
    /// Raises `std::invalid_argument` for an unknown command.
    virtual int DudCommand(TextureHandle& texture_handle, const char* command, void* data);

    virtual void RenderSpine(void* renderer, const Vector2f& size, const Vector2f& centre);
    virtual void* CreateSpineRenderer(const String& source);
    virtual void DestroySpineRenderer(void* renderer);
    /// Raises `std::invalid_argument` for an unknown command, and for an animation that the skeleton doesn't have.
    virtual void* SpineCommand(void* renderer, const char* command, void* data);

    /// Names a host of documents, also after it has gone. What it points to is the host's own affair.
    using AppContext = std::shared_ptr<void>;
    /// The host that is updating or drawing now, so that a callback finds back to it.
    virtual AppContext GetAppContext();
    /// Null returns to the one before.
    virtual void SetAppContext(const AppContext& app_context);

    virtual void RenderPelio(void* node, const Vector2f& position);

    /// May be called from any thread; the callback runs later on the main one.
    virtual void ScheduleCallback(const AppContext& app_context, Callback callback);

    virtual void AttachCamera();
    virtual void DetachCamera();

    virtual float GetHorizontalTexelOffset();
    virtual float GetVerticalTexelOffset();
    virtual float GetPixelsPerInch();

    /// The matrix holds for everything drawn until its pop, which is given the same one.
    virtual void PushTransform(const Matrix4f& transform);
    virtual void PopTransform(const Matrix4f& transform);

    /// The last reference is gone: the host may delete the interface.
    virtual void Release();

    /// The context that is drawing now, or null between frames.
    Context* GetContext() const { return context; }

protected:
    void OnReferenceDeactivate() override;

private:
    friend class Context;
    Context* context = nullptr;
};

} // namespace Folio::Core
