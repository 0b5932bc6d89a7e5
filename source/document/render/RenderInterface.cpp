/*
 * Supplies the fallbacks for whatever a host doesn't implement: they do nothing, or answer with 0,
 * false, null or a fixed number. Callers read such answers as "not available" and carry on. The
 * one piece of real work is the end of the interface's life, when its textures are given back
 * before the host is told.
 */
#include "document/render/RenderInterface.h"

#include "document/render/TextureDatabase.h"

namespace Folio::Core {

// The host holds the interface before the engine does, so nobody owns a reference yet.
RenderInterface::RenderInterface() : ReferenceCountable(0) {}

RenderInterface::~RenderInterface() noexcept(false) = default;

CompiledGeometryHandle RenderInterface::CompileGeometry(Vertex*, int, unsigned short*, int, TextureHandle)
{
    // Makes Geometry send its lists through RenderGeometry on each draw.
    return 0;
}

void RenderInterface::RenderCompiledGeometry(CompiledGeometryHandle, const Vector2f&) {}

void RenderInterface::ReleaseCompiledGeometry(CompiledGeometryHandle) {}

bool RenderInterface::LoadTexture(TextureHandle&, Vector2i&, const String&)
{
    // TextureResource then logs a warning and keeps an empty image, with handle 0.
    return false;
}

bool RenderInterface::GenerateTexture(TextureHandle&, const unsigned char*, const Vector2i&)
{
    return false;
}

bool RenderInterface::DudTexture(TextureHandle&, Vector2i&, const String&)
{
    return false;
}

bool RenderInterface::CameraTexture(TextureHandle&, Vector2i&)
{
    return false;
}

void RenderInterface::ReleaseTexture(TextureHandle) {}

void RenderInterface::GetDudBoundingBox(TextureHandle&, Vector2f&, Vector2f&) {}

int RenderInterface::DudCommand(TextureHandle&, const char*, void*)
{
    return 0;
}

void RenderInterface::RenderSpine(void*, const Vector2f&, const Vector2f&) {}

void* RenderInterface::CreateSpineRenderer(const String&)
{
    return nullptr;
}

void RenderInterface::DestroySpineRenderer(void*) {}

void* RenderInterface::SpineCommand(void*, const char*, void*)
{
    return nullptr;
}

RenderInterface::AppContext RenderInterface::GetAppContext()
{
    return nullptr;
}

void RenderInterface::SetAppContext(const AppContext&) {}

void RenderInterface::RenderPelio(void*, const Vector2f&) {}

// The callback is dropped without being run.
void RenderInterface::ScheduleCallback(const AppContext&, Callback) {}

void RenderInterface::AttachCamera() {}

void RenderInterface::DetachCamera() {}

// With both offsets at 0, Geometry leaves its vertices where they are.
float RenderInterface::GetHorizontalTexelOffset()
{
    return 0;
}

float RenderInterface::GetVerticalTexelOffset()
{
    return 0;
}

float RenderInterface::GetPixelsPerInch()
{
    return 100;
}

void RenderInterface::PushTransform(const Matrix4f&) {}

void RenderInterface::PopTransform(const Matrix4f&) {}

void RenderInterface::Release() {}

void RenderInterface::OnReferenceDeactivate()
{
    // Calls back into ReleaseTexture of this object, so it has to come before Release, in which
    // the host may delete the interface.
    TextureDatabase::ReleaseTextures(this);
    Release();
}

} // namespace Folio::Core
