#pragma once

#include "document/render/Texture.h"
#include "document/values/ReferenceCountable.h"

#include <cstdint>
#include <vector>

namespace Folio::Core {

class DecoratorInstancer;
class Element;
class PropertyDictionary;

/// Draws something for elements in addition to background and border. One decorator serves every
/// element that its rule applies to; what it needs for a single element it keeps as data of its own,
/// known by a handle.
class Decorator : public ReferenceCountable {
public:
    Decorator();

    void SetInstancer(DecoratorInstancer* instancer);
    /// Decorators of one element are drawn by rising z-index.
    void SetZIndex(float z_index) { this->z_index = z_index; }
    float GetZIndex() const { return z_index; }
    /// The highest specificity among the declarations that made the decorator.
    void SetSpecificity(int specificity) { this->specificity = specificity; }
    int GetSpecificity() const { return specificity; }

    /// Returns 0 for an element that needs no data.
    virtual uintptr_t GenerateElementData(Element* element) = 0;
    virtual void ReleaseElementData(uintptr_t element_data) = 0;
    virtual void RenderElement(Element* element, uintptr_t element_data) = 0;

protected:
    void OnReferenceDeactivate() override;

    /// The texture's index, or -1 when it can't be loaded.
    int LoadTexture(const String& texture_name, const String& rcss_path);
    const Texture* GetTexture(int index = 0) const;
    /// In pixels. Em and rem count as percent of the base value here.
    float ResolveProperty(const PropertyDictionary& properties, const String& name, float base_value) const;

private:
    DecoratorInstancer* instancer = nullptr;
    float z_index = 0;
    int specificity = -1;
    std::vector<Texture> textures;
};

} // namespace Folio::Core
