#pragma once

#include "document/values/String.h"

namespace Folio::Core {

/// Text that is laid out, shaped or edited character by character: one 16-bit unit a character.
///
/// Characters above U+FFFF are dropped on the way in, so there are never surrogate pairs. UTF-8 that is broken gives
/// what was read before the fault.
class WString : public StringBase<unsigned short> {
public:
    using Base = StringBase<unsigned short>;

    WString() = default;
    WString(const Base& other) : Base(other) {}
    WString(const unsigned short* begin, const unsigned short* end) : Base(begin, end) {}
    WString(size_type count, unsigned short unit) : Base(count, unit) {}
    WString(const char* utf8);
    WString(const char* utf8_begin, const char* utf8_end);
    WString(const String& utf8);

    WString& operator=(const Base& other)
    {
        Base::operator=(other);
        return *this;
    }
    WString& operator=(const unsigned short* units)
    {
        Assign(units);
        return *this;
    }
    WString& operator=(const char* utf8);

    /// Answers `target`, which is emptied first unless `append` is set.
    String& ToUTF8(String& target, bool append = false) const;

    bool operator==(const WString& other) const { return Base::operator==(other); }
    bool operator==(const char* utf8) const { return *this == WString(utf8); }
    bool operator!=(const WString& other) const { return !(*this == other); }
    bool operator!=(const char* utf8) const { return !(*this == utf8); }

    using Base::Find;
    size_type Find(unsigned short unit, size_type offset = 0) const { return _Find(&unit, unit != 0, offset); }
};

} // namespace Folio::Core
