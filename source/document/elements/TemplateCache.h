#pragma once

#include "document/values/String.h"

namespace Folio::Core {

class Template;

/// Templates of the whole process: a file is read once, and its name is known to every later document.
class TemplateCache {
public:
    static bool Initialise();
    static void Shutdown();

    static Template* LoadTemplate(const String& path);
    static Template* GetTemplate(const String& name);
    static void Clear();
};

} // namespace Folio::Core
