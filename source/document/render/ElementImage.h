#pragma once

#include "document/elements/Element.h"
#include "document/render/Geometry.h"
#include "document/render/PictureCoords.h"
#include "document/render/Texture.h"
#include "document/style/PropertyNameList.h"

#include <optional>

namespace Folio::Core {

/// The tag "img": a picture, or the part of it that the attribute "coords" names (left, top, right, bottom in texels),
/// stretched over the content area. Without "width" and "height" the picture's own size counts.
///
/// The file is read when the layout asks for that size, else when the picture is first drawn.
class ElementImage : public Element {
public:
    explicit ElementImage(const String& tag);

    bool GetIntrinsicDimensions(Vector2f& dimensions) override;
    void ProcessEvent(Event& event) override;

protected:
    void OnRender() override;
    void OnAttributeChange(const AttributeNameList& changed_attributes) override;
    void OnPropertyChange(const PropertyNameList& changed_properties) override;

private:
    void GenerateGeometry();
    void LoadTexture();

    Texture texture;
    bool texture_dirty = true;
    std::optional<PictureCoords> coords; // in texels
    Geometry geometry;
    bool geometry_dirty = false;
};

} // namespace Folio::Core
