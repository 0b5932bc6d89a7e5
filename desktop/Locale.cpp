#include "desktop/Locale.h"

#include <clocale>
#include <cstdlib>
#include <cstring>
#include <langinfo.h>

namespace desktop::Locale {

std::string language()
{
    for (const char* variable : {"LC_ALL", "LC_MESSAGES", "LANG"}) {
        const char* value = std::getenv(variable);
        if (!value || !*value)
            continue;
        const std::string name(value, std::strcspn(value, ".@"));
        return name == "C" || name == "POSIX" ? "en" : name;
    }
    return "en";
}

void ensureUtf8()
{
    // The JVM asks for all categories at once, and gets none when the system lacks one.
    const locale_t locale = newlocale(LC_ALL_MASK, "", nullptr);
    const bool isUtf8 = locale && std::strcmp(nl_langinfo_l(CODESET, locale), "UTF-8") == 0;
    if (locale)
        freelocale(locale);
    if (!isUtf8)
        setenv("LC_ALL", "C.UTF-8", true);
}

} // namespace desktop::Locale
