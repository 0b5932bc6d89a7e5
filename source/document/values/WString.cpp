#include "document/values/WString.h"

#include "document/values/StringUtilities.h"

namespace Folio::Core {

WString::WString(const char* utf8) : WString(String(utf8)) {}

WString::WString(const char* utf8_begin, const char* utf8_end) : WString(String(utf8_begin, utf8_end)) {}

WString::WString(const String& utf8)
{
    std::vector<unsigned short> units;
    if (StringUtilities::UTF8toUCS2(utf8, units) && !units.empty())
        units.pop_back();
    Assign(units.data(), units.data() + units.size());
}

WString& WString::operator=(const char* utf8)
{
    return *this = WString(utf8);
}

String& WString::ToUTF8(String& target, bool append) const
{
    if (!append)
        target.Clear();
    StringUtilities::UCS2toUTF8(CString(), Length(), target);
    return target;
}

} // namespace Folio::Core
