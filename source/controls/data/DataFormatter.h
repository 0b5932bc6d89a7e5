#pragma once

#include "controls/data/Registered.h"
#include "document/values/Types.h"

namespace Folio::Controls {

/// Turns the raw values of a cell or an option into the markup that is shown.
class DataFormatter : public Registered<DataFormatter> {
public:
    explicit DataFormatter(const Core::String& name = "") : Registered(this, name) {}
    virtual ~DataFormatter() = default;

    const Core::String& GetDataFormatterName() const { return name; }
    /// Null when none has the name.
    static DataFormatter* GetDataFormatter(const Core::String& name) { return Watch(name).lock().get(); }

    virtual void FormatData(Core::String& formatted_data, const Core::StringList& raw_data) = 0;
    virtual void* GetScriptObject() const { return nullptr; }
};

} // namespace Folio::Controls
