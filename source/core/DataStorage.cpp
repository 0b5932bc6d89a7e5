/*
 * Holds named values as text in two spaces, the platform's UserDefaults and a map in memory, and
 * converts them on the way in and out. One mutex guards both spaces: readers share it, a writer
 * has it alone. The templates are defined here, so other files can use them only for the types
 * instantiated at the end.
 */
#include "core/DataStorage.h"

#include "core/SettingsKeys.h"
#include "platform/package/Files.h"
#include "platform/package/Log.h"
#include "platform/package/UserDefaults.h"

#include <boost/lexical_cast.hpp>
#include <map>
#include <mutex>
#include <shared_mutex>

namespace zu {
namespace {

/// Made on first use and never destroyed: static objects and late threads use the store too.
struct Spaces {
    std::shared_mutex mutex;
    std::map<std::string, std::string> temporary;
};

Spaces& spaces()
{
    static auto* instance = new Spaces;
    return *instance;
}

// Texts pass unchanged; the conversion library would refuse none, but copies through a stream.
template <class Value>
std::string toText(const Value& value)
{
    return boost::lexical_cast<std::string>(value);
}
std::string toText(const std::string& value)
{
    return value;
}

template <class Value>
Value fromText(const std::string& text)
{
    return boost::lexical_cast<Value>(text);
}
template <>
std::string fromText(const std::string& text)
{
    return text;
}

} // namespace

template <class Value>
Value DataStorage::get(const std::string& key, bool persistent, const Value& missing)
{
    std::shared_lock lock(spaces().mutex);
    // The default goes in as text, so whatever comes back passes through the same conversion.
    if (persistent)
        return fromText<Value>(pelio2d::UserDefaults::getText(key, toText(missing)));
    const auto found = spaces().temporary.find(key);
    return found == spaces().temporary.end() ? missing : fromText<Value>(found->second);
}

template <class Value>
void DataStorage::set(const std::string& key, const Value& value, bool persistent)
{
    std::unique_lock lock(spaces().mutex);
    if (persistent) {
        pelio2d::UserDefaults::setText(key, toText(value));
        pelio2d::UserDefaults::flush();
    } else {
        // An int 5 is held as "5": read as float it gives 5, read as bool it raises, since that
        // conversion takes only 0 and 1.
        spaces().temporary[key] = toText(value);
    }
}

std::string DataStorage::getWritablePath()
{
    // Each access to `TempData` takes and releases the lock by itself. No caller may hold the lock
    // here, as the mutex isn't recursive.
    std::string path = TempData(keys::writablePath, "");
    if (path.empty()) {
        path = pelio2d::Files::writableFolder();
        TempData[keys::writablePath] = path;
    }
    return path;
}

template <class Value>
Value storedOr(const std::string& key, Value missing)
{
    try {
        return DataStorage::get(key, true, missing);
    } catch (const boost::bad_lexical_cast&) {
        pelio2d::logWarning("The setting %s holds no number", key.c_str());
        return missing;
    }
}
template bool storedOr(const std::string&, bool);
template int storedOr(const std::string&, int);
template unsigned storedOr(const std::string&, unsigned);

#define STORED_TYPE(Value)                                                                                             \
    template Value DataStorage::get(const std::string&, bool, const Value&);                                           \
    template void DataStorage::set(const std::string&, const Value&, bool);
STORED_TYPE(std::string)
STORED_TYPE(bool)
STORED_TYPE(int)
STORED_TYPE(unsigned)
STORED_TYPE(float)
#undef STORED_TYPE

} // namespace zu
