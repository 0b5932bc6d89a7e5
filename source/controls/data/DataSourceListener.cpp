/*
 * Splits a name of the form "source.table" and looks the source up by its registered name.
 */
#include "controls/data/DataSourceListener.h"

#include "controls/data/DataSource.h"
#include "document/values/Log.h"
#include "document/values/StringUtilities.h"

namespace Folio::Controls {

using namespace Core;

bool DataSourceListener::ParseDataSource(DataSource*& source, String& table, const String& name)
{
    StringList parts;
    StringUtilities::ExpandString(parts, name, '.');
    // Exactly one dot is expected: "a.b.c" has three parts and fails, so neither name can contain
    // a dot.
    source = parts.size() == 2 ? DataSource::GetDataSource(parts[0]) : nullptr;
    table = source ? parts[1] : String();
    if (!source && !name.Empty())
        Log::Message(Log::Error, "Bad data source name %s", name.CString());
    return source;
}

} // namespace Folio::Controls
