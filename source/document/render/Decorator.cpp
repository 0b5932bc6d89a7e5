#include "document/render/Decorator.h"

#include "document/elements/Core.h"
#include "document/render/DecoratorInstancer.h"
#include "document/render/RenderInterface.h"
#include "document/style/PropertyDictionary.h"

#include <algorithm>

namespace Folio::Core {

Decorator::Decorator() = default;

void Decorator::SetInstancer(DecoratorInstancer* new_instancer)
{
    instancer = new_instancer;
}

void Decorator::OnReferenceDeactivate()
{
    if (instancer)
        instancer->ReleaseDecorator(this);
}

int Decorator::LoadTexture(const String& texture_name, const String& rcss_path)
{
    Texture texture;
    if (!texture.Load(texture_name, rcss_path))
        return -1;
    // Compared as loaded, because names are relative to their sheet.
    const auto same = std::find_if(textures.begin(), textures.end(),
                                   [&](const Texture& present) { return present.GetSource() == texture.GetSource(); });
    const auto index = static_cast<int>(same - textures.begin());
    if (same == textures.end())
        textures.push_back(std::move(texture));
    return index;
}

const Texture* Decorator::GetTexture(int index) const
{
    return index >= 0 && index < int(textures.size()) ? &textures[index] : nullptr;
}

float Decorator::ResolveProperty(const PropertyDictionary& properties, const String& name, float base_value) const
{
    const Property* property = properties.GetProperty(name);
    if (!property) {
        FOLIO_ERROR;
        return 0;
    }
    const float value = property->Get<float>();
    if (property->unit & Property::RELATIVE_UNIT)
        return value * base_value * 0.01f;
    if (property->unit & (Property::NUMBER | Property::PX))
        return value;

    RenderInterface* render_interface = GetRenderInterface();
    const float inch = render_interface ? value * render_interface->GetPixelsPerInch() : 0;
    switch (property->unit) {
    case Property::INCH:
        return inch;
    case Property::CM:
        return inch / 2.54f;
    case Property::MM:
        return inch / 25.4f;
    case Property::PT:
        return inch / 72;
    case Property::PC:
        return inch / 6;
    default:
        FOLIO_ERROR;
        return 0;
    }
}

} // namespace Folio::Core
