#pragma once

#include "document/elements/Element.h"
#include "document/render/Geometry.h"
#include "document/render/PictureCoords.h"
#include "document/render/Texture.h"

#include <optional>

namespace Folio::Core {

/// The tag "camera": what the device's camera sees, while the attribute "active" is set. "coords" shows a part of it,
/// in fractions of the picture.
///
/// The camera runs as long as an element holds it, so each hold is given back exactly once. It may change its texture
/// at any time; therefore the element asks for it in every frame, and shows nothing until there is one.
class ElementCamera : public Element {
public:
    explicit ElementCamera(const String& tag);
    ~ElementCamera() noexcept(false) override;

    bool GetIntrinsicDimensions(Vector2f& dimensions) override;

protected:
    void OnRender() override;
    void OnAttributeChange(const AttributeNameList& changed_attributes) override;
    void OnDetach() override;

private:
    void SetActive(bool now_active);
    bool LoadTexture();
    void GenerateGeometry();

    Texture texture;
    Geometry geometry;
    std::optional<PictureCoords> coords;
    bool active = false;
};

} // namespace Folio::Core
