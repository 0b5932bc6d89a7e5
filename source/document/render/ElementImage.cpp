#include "document/render/ElementImage.h"

#include "document/elements/ElementDocument.h"
#include "document/render/GeometryUtilities.h"
#include "document/style/StyleNames.h"
#include "document/values/Log.h"
#include "document/values/StringUtilities.h"
#include "document/values/URL.h"

#include <cstdlib>
#include <utility>

namespace Folio::Core {
ElementImage::ElementImage(const String& tag) : Element(tag), geometry(this) {}

bool ElementImage::GetIntrinsicDimensions(Vector2f& dimensions)
{
    if (texture_dirty)
        LoadTexture();
    const Vector2i picture = using_coords ? coords_end - coords_begin : texture.GetDimensions(GetRenderInterface());
    dimensions.x = HasAttribute("width") ? GetAttribute<float>("width", -1) : static_cast<float>(picture.x);
    dimensions.y = HasAttribute("height") ? GetAttribute<float>("height", -1) : static_cast<float>(picture.y);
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
        ReadCoords();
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

void ElementImage::ReadCoords()
{
    using_coords = false;
    if (!HasAttribute("coords"))
        return;

    StringList values;
    StringUtilities::ExpandString(values, GetAttribute<String>("coords", ""));
    if (values.size() != 4) {
        Log::Message(Log::Warning,
                     "Element '%s' has an invalid 'coords' attribute; coords requires 4 values, found %d.",
                     GetAddress().CString(), static_cast<int>(values.size()));
        return;
    }
    const auto texels = [&](int index) { return std::atoi(values[index].CString()); };
    coords_begin = {texels(0), texels(1)};
    coords_end = {texels(2), texels(3)};
    using_coords =
        coords_begin.x >= 0 && coords_begin.y >= 0 && coords_end.x >= coords_begin.x && coords_end.y >= coords_begin.y;
    if (!using_coords)
        Log::Message(Log::Warning,
                     "Element '%s' has an invalid 'coords' attribute; invalid coordinate values specified.",
                     GetAddress().CString());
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
    Vector2f begin(0, 0), end(1, 1);
    if (using_coords) {
        const Vector2i texels = texture.GetDimensions(GetRenderInterface());
        for (int axis : {0, 1}) {
            const auto size = static_cast<float>(Math::Max(texels[axis], 1));
            begin[axis] = static_cast<float>(coords_begin[axis]) / size;
            end[axis] = static_cast<float>(coords_end[axis]) / size;
        }
    }

    const auto alpha = static_cast<unsigned char>(GetProperty<float>(OPACITY) * 255);
    geometry.Release(true);
    geometry.GetVertices().resize(4);
    geometry.GetIndices().resize(6);
    GeometryUtilities::GenerateQuad(geometry.GetVertices().data(), geometry.GetIndices().data(), {0, 0},
                                    GetBox().GetSize(Box::CONTENT), Colourb(255, 255, 255, alpha), begin, end);
}

} // namespace Folio::Core
