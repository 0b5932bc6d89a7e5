#pragma once

#include "document/style/PropertyNameList.h"
#include "document/style/PropertySpecification.h"
#include "document/values/ReferenceCountable.h"

namespace Folio::Core {

class FontEffect;

/// Makes the font effects of one kind, and says which properties they are declared with.
class FontEffectInstancer : public ReferenceCountable {
public:
    FontEffectInstancer();

    /// Null when the properties make no effect.
    virtual FontEffect* InstanceFontEffect(const String& name, const PropertyDictionary& properties) = 0;
    /// Destroys the effect, whose last reference is gone.
    virtual void ReleaseFontEffect(FontEffect* font_effect);
    /// Called when the last reference is gone; destroys the instancer.
    virtual void Release();

    const PropertySpecification& GetPropertySpecification() const { return property_specification; }
    /// The properties that change the look of glyphs, and so belong to an effect's generation key.
    const PropertyNameList& GetVolatileProperties() const { return volatile_properties; }

protected:
    void OnReferenceDeactivate() override;

    PropertyDefinition& RegisterProperty(const String& property_name, const String& default_value,
                                         bool affects_generation = true);
    bool RegisterShorthand(const String& shorthand_name, const String& property_names,
                           PropertySpecification::ShorthandType type = PropertySpecification::AUTO_DETECT);

private:
    PropertySpecification property_specification;
    PropertyNameList volatile_properties;
};

} // namespace Folio::Core
