/*
 * Keeps the list of listeners and passes each change of the data on to them. The Notify operations
 * for rows share one loop, which copes with listeners that change the list or destroy the source
 * during a call. The destructor gives the remaining listeners a last call.
 */
#include "controls/data/DataSource.h"

#include "controls/data/DataSourceListener.h"
#include "document/values/Log.h"

#include <algorithm>

namespace Folio::Controls {

using namespace Core;

const String DataSource::CHILD_SOURCE("#child_data_source");
const String DataSource::DEPTH("#depth");
const String DataSource::NUM_CHILDREN("#num_children");

DataSource::~DataSource()
{
    // First, so that nothing a listener does can reach the half-destroyed source by its name.
    Unregister();
    // The front is read anew each round because a listener may detach itself during the call. It
    // is erased here only if it is still in front; otherwise the next listener would be dropped
    // uncalled.
    while (!listeners.empty()) {
        DataSourceListener* listener = listeners.front();
        listener->OnDataSourceDestroy(this);
        if (!listeners.empty() && listeners.front() == listener)
            listeners.erase(listeners.begin());
    }
}

void DataSource::AttachListener(DataSourceListener* listener)
{
    // A second entry would make the listener hear each change twice.
    if (std::find(listeners.begin(), listeners.end(), listener) == listeners.end())
        listeners.push_back(listener);
    else
        FOLIO_ERROR;
}

void DataSource::DetachListener(DataSourceListener* listener)
{
    const auto i = std::find(listeners.begin(), listeners.end(), listener);
    FOLIO_ASSERT(i != listeners.end());
    if (i != listeners.end())
        listeners.erase(i);
}

void DataSource::NotifyRowAdd(const String& table, int first_row, int row_count)
{
    Notify([&](DataSourceListener& listener) { listener.OnRowAdd(this, table, first_row, row_count); });
}

void DataSource::NotifyRowRemove(const String& table, int first_row, int row_count)
{
    Notify([&](DataSourceListener& listener) { listener.OnRowRemove(this, table, first_row, row_count); });
}

void DataSource::NotifyRowChange(const String& table, int first_row, int row_count)
{
    Notify([&](DataSourceListener& listener) { listener.OnRowChange(this, table, first_row, row_count); });
}

void DataSource::NotifyRowChange(const String& table)
{
    Notify([&](DataSourceListener& listener) { listener.OnRowChange(this, table); });
}

void DataSource::Notify(const std::function<void(DataSourceListener&)>& call)
{
    // Checked before the list is touched, since the list is gone once a listener has destroyed the
    // source.
    const std::weak_ptr<DataSource> alive = Watch();
    // Looping over a copy keeps attaching and detaching from upsetting the loop. A listener
    // attached during the calls first hears of the next change.
    for (DataSourceListener* listener : std::vector(listeners)) {
        // One that has detached meanwhile may be gone.
        if (!alive.expired() && std::find(listeners.begin(), listeners.end(), listener) != listeners.end())
            call(*listener);
    }
}

void DataSource::BuildRowEntries(StringList& row, const std::map<String, String>& values, const StringList& columns)
{
    // Whatever the row held is replaced, and it ends up with exactly one value per column.
    row.assign(columns.size(), String());
    for (size_t i = 0; i < columns.size(); ++i) {
        if (const auto value = values.find(columns[i]); value != values.end())
            row[i] = value->second;
        else
            Log::Message(Log::Error, "Failed to find required data source column %s", columns[i].CString());
    }
}

} // namespace Folio::Controls
