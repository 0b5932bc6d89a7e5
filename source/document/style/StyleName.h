#pragma once

#include "document/style/PropertyNames.h"

namespace Folio::Core {

/// A name that is written in the engine's code, such as `DISPLAY`. It is a `String` to everybody, and remembers its
/// number in `PropertyNames`: a property is looked up by it without hashing or comparing a text.
class StyleName : public String {
public:
    explicit StyleName(const char* text) : String(text) {}

    int GetNumber() const
    {
        if (number == PropertyNames::NONE)
            number = PropertyNames::Number(*this);
        return number;
    }

private:
    mutable int number = PropertyNames::NONE;
};

} // namespace Folio::Core
