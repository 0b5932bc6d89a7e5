#include "document/media/Mistakes.h"

#include "document/elements/ElementDocument.h"
#include "document/values/Log.h"

#include <algorithm>

namespace Folio::Core {

void Mistakes::Add(const String& mistake)
{
    if (std::find(mistakes.begin(), mistakes.end(), mistake) == mistakes.end())
        mistakes.push_back(mistake);
    Report();
}

void Mistakes::Report()
{
    if (reported == mistakes.size())
        return;
    const ElementDocument* document = element.GetOwnerDocument();
    const String name = element.GetId().Empty() ? element.GetTagName() : element.GetTagName() + "#" + element.GetId();
    for (; document && reported < mistakes.size(); ++reported)
        Log::Message(Log::Warning, "%s: Element '%s': %s", document->GetSourceURL().CString(), name.CString(),
                     mistakes[reported].CString());
}

} // namespace Folio::Core
