#include "document/render/ElementImage.h"

#include "document/elements/ElementDocument.h"
#include "document/render/GeometryUtilities.h"
#include "document/style/StyleNames.h"
#include "document/values/URL.h"

#include <utility>

namespace Folio::Core {
ElementImage::ElementImage(const String& tag) : Element(tag), geometry(this) {}

bool ElementImage::GetIntrinsicDimensions(Vector2f& dimensions)
{
    if (texture_dirty)
        LoadTexture();
    const Vector2i texels = texture.GetDimensions(GetRenderInterface());
    const Vector2f size =
        coords ? coords->end - coords->begin : Vector2f(static_cast<float>(texels.x), static_cast<float>(texels.y));
    dimensions.x = HasAttribute("width") ? GetAttribute<float>("width", -1) : size.x;
    dimensions.y = HasAttribute("height") ? GetAttribute<float>("height", -1) : size.y;
    return true;
}

void ElementImage::ProcessEvent(Event& event)
{
    Element::ProcessEvent(event);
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
    const bool loaded = texture.Load(source, document ? URL(document->GetSourceURL()).GetPath() : String());
    geometry.SetTexture(loaded ? &texture : nullptr);
    geometry_dirty = true;
}

void ElementImage::GenerateGeometry()
{
    const PictureCoords part =
        coords ? coords->PartOf(texture.GetDimensions(GetRenderInterface())) : PictureCoords{{0, 0}, {1, 1}};
    const auto alpha = static_cast<unsigned char>(GetProperty<float>(OPACITY) * 255);
    geometry.Release(true);
    geometry.GetVertices().resize(4);
    geometry.GetIndices().resize(6);
    GeometryUtilities::GenerateQuad(geometry.GetVertices().data(), geometry.GetIndices().data(), {0, 0},
                                    GetBox().GetSize(Box::CONTENT), Colourb(255, 255, 255, alpha), part.begin,
                                    part.end);
}

} // namespace Folio::Core
