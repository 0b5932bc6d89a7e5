/*
 * Draws the camera picture of the host as one textured quad over the content box. The attribute
 * "active" leads to SetActive, which attaches or detaches the camera; OnRender then asks for the
 * texture, builds the quad anew and draws it. Detaching and destruction both end in
 * SetActive(false), and the flag there keeps the second call from giving the camera back twice.
 */
#include "document/media/ElementCamera.h"

#include "document/elements/Core.h"
#include "document/style/StyleNames.h"
#include "document/values/Log.h"
#include "document/values/StringUtilities.h"

#include <cmath>
#include <stdexcept>

namespace Folio::Core {

static float ReadFraction(const String& text)
{
    const char* end;
    const std::optional<float> number = StringUtilities::ReadNumber(text.CString(), &end);
    // Text after the number, as in "0.5x", makes the whole value NAN rather than 0.5.
    return number && !*end ? *number : NAN;
}

ElementCamera::ElementCamera(const String& tag) : Element(tag), geometry(this) {}

ElementCamera::~ElementCamera() noexcept(false)
{
    SetActive(false);
}

bool ElementCamera::GetIntrinsicDimensions(Vector2f& dimensions)
{
    dimensions = {GetAttribute<float>("width", 0), GetAttribute<float>("height", 0)};
    return true;
}

void ElementCamera::OnRender()
{
    if (detached || !LoadTexture())
        return;
    GenerateGeometry();
    geometry.Render(GetAbsoluteOffset(Box::CONTENT));
}

void ElementCamera::OnAttributeChange(const AttributeNameList& changed_attributes)
{
    if (detached)
        return;
    Element::OnAttributeChange(changed_attributes);
    if (changed_attributes.count("active"))
        SetActive(GetAttribute<int>("active", 0) != 0);
    if (changed_attributes.count("coords"))
        coords = PictureCoords::Read(*this, ReadFraction);
    if (changed_attributes.count("width") || changed_attributes.count("height"))
        DirtyLayout();
}

void ElementCamera::OnDetach()
{
    SetActive(false);
}

void ElementCamera::SetActive(bool now_active)
{
    if (active == now_active)
        return;
    try {
        // The camera is the host's, whatever draws the page.
        if (RenderInterface* const host = Core::GetRenderInterface())
            now_active ? host->AttachCamera() : host->DetachCamera();
        // Set only once the host has returned without an exception: after a failed attach the flag
        // stays false, so no detach follows for a camera that was never held.
        active = now_active;
    } catch (const std::runtime_error& error) {
        // A page shows all the rest of itself on a device without a camera.
        Log::Message(Log::Warning, "Element '%s' can't open the camera: %s", GetAddress().CString(), error.what());
    }
}

bool ElementCamera::LoadTexture()
{
    if (!active || !texture.Load("?camera::"))
        return false;
    geometry.SetTexture(&texture);
    return texture.GetHandle(GetRenderInterface()) != 0;
}

void ElementCamera::GenerateGeometry()
{
    const PictureCoords part = coords.value_or(PictureCoords{{0, 0}, {1, 1}});
    // An opacity of 0.5 gives 127, as the cast cuts off the fraction of 127.5.
    const auto alpha = static_cast<unsigned char>(static_cast<int>(GetProperty<float>(OPACITY) * 255));
    geometry.Release(true);
    geometry.AddQuad({0, 0}, GetBox().GetSize(Box::CONTENT), Colourb(255, 255, 255, alpha), part.begin, part.end);
}

} // namespace Folio::Core
