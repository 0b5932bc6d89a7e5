/*
 * An element that shows a picture, or a part of it, stretched over its content area. Changes of
 * attributes, opacity or size mostly set flags: the texture is loaded when layout or drawing next
 * needs it, and the quad is rebuilt when the element is next drawn. Loading a texture marks the
 * quad as out of date too, so it has to come before the quad is checked.
 */
#include "document/render/ElementImage.h"

#include "document/elements/ElementDocument.h"
#include "document/style/StyleNames.h"
#include "document/values/Math.h"
#include "document/values/URL.h"

#include <utility>

namespace Folio::Core {
ElementImage::ElementImage(const String& tag) : Element(tag), geometry(this) {}

bool ElementImage::GetIntrinsicDimensions(Vector2f& dimensions)
{
    if (texture_dirty)
        LoadTexture();
    const bool has_width = HasAttribute("width"), has_height = HasAttribute("height");
    // The part given by coords sets the size without a look at the file. Otherwise the file is
    // needed unless both attributes are there.
    if (coords) {
        dimensions = coords->end - coords->begin;
    } else if (!has_width || !has_height) {
        // Only this reads the file: the picture of a hidden image may never be needed.
        const Vector2i texels = texture.GetDimensions(GetRenderInterface());
        dimensions = Vector2f(static_cast<float>(texels.x), static_cast<float>(texels.y));
    }
    // Each attribute replaces its own dimension and leaves the other: a picture of 200 by 100 with
    // a width of 50 reports 50 by 100.
    if (has_width)
        dimensions.x = GetAttribute<float>("width", -1);
    if (has_height)
        dimensions.y = GetAttribute<float>("height", -1);
    return true;
}

void ElementImage::ProcessEvent(Event& event)
{
    Element::ProcessEvent(event);
    // Only a resize of this element itself matters, not one that is aimed at another and passes
    // through here.
    if (event == RESIZE && event.GetTargetElement() == this)
        geometry_dirty = true;
}

void ElementImage::OnRender()
{
    // An image whose surroundings ignore its size is drawn without a new layout.
    if (texture_dirty)
        LoadTexture();
    if (std::exchange(geometry_dirty, false))
        GenerateGeometry();
    geometry.Render(GetAbsoluteOffset(Box::CONTENT));
}

void ElementImage::OnAttributeChange(const AttributeNameList& changed_attributes)
{
    Element::OnAttributeChange(changed_attributes);
    const auto changed = [&](const char* name) { return changed_attributes.count(name) > 0; };
    if (changed("src"))
        texture_dirty = true;
    // Unlike src, coords are read at once, and the quad must follow because its texture
    // coordinates come from them.
    if (changed("coords")) {
        coords = PictureCoords::Read(*this, PictureCoords::Texels);
        geometry_dirty = true;
    }
    if (changed("src") || changed("coords") || changed("width") || changed("height"))
        DirtyLayout();
}

void ElementImage::OnPropertyChange(const PropertyNameList& changed_properties)
{
    Element::OnPropertyChange(changed_properties);
    // Opacity is stored in the vertex colours, so a new value needs a new quad but no layout.
    if (changed_properties.count(OPACITY))
        geometry_dirty = true;
}

void ElementImage::LoadTexture()
{
    texture_dirty = false;
    const auto source = GetAttribute<String>("src", "");
    if (source.Empty())
        return;

    const ElementDocument* document = GetOwnerDocument();
    // The source is loaded relative to the path of the document, or with an empty path while the
    // element has no document.
    const bool loaded = texture.Load(source, document ? URL(document->GetSourceURL()).GetPath() : String());
    // After a failed load the geometry lets go of the texture, so that it doesn't draw with one
    // that isn't there.
    geometry.SetTexture(loaded ? &texture : nullptr);
    geometry_dirty = true;
}

void ElementImage::GenerateGeometry()
{
    // The coords count texels, and PartOf needs the dimensions of the picture to turn them into
    // the range from 0 to 1. Without coords the whole picture is used.
    const PictureCoords part =
        coords ? coords->PartOf(texture.GetDimensions(GetRenderInterface())) : PictureCoords{{0, 0}, {1, 1}};
    const auto alpha = static_cast<unsigned char>(Math::RealToInteger(GetProperty<float>(OPACITY) * 255));
    // The geometry object lives as long as the element, so the old quad has to go before the new
    // one is added.
    geometry.Release(true);
    geometry.AddQuad({0, 0}, GetBox().GetSize(Box::CONTENT), Colourb(255, 255, 255, alpha), part.begin, part.end);
}

} // namespace Folio::Core
