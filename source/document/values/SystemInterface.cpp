#include "document/values/SystemInterface.h"

#include "document/values/Math.h"
#include "document/values/URL.h"

#include <cstdio>

namespace Folio::Core {

int SystemInterface::TranslateString(String& translated, const String& input)
{
    translated = input;
    return 0;
}

void SystemInterface::JoinPath(String& translated_path, const String& document_path, const String& path)
{
    const String::size_type colon = path.Find(":");
    const String::size_type slash = Math::Min(path.Find("/"), path.Find("\\"));
    if (slash == 0 && path[0] == '/') {
        translated_path = path.Substring(1);
    } else if (colon < slash) {
        translated_path = path;
    } else {
        const String document = document_path.Replace("\\", "/");
        const String::size_type last_slash = document.RFind("/");
        const String folder = last_slash == String::npos ? String() : document.Substring(0, last_slash + 1);
        // A URL would take a colon for the end of a protocol.
        const URL joined((folder + path.Replace("\\", "/")).Replace(":", "|"));
        translated_path = joined.GetPathedFileName().Replace("|", ":");
    }
}

bool SystemInterface::LogMessage(Log::Type type, const String& message)
{
    std::fprintf(stderr, "%s\n", message.CString());
    return true;
}

} // namespace Folio::Core
