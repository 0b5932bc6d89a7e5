/*
 * Keeps the settings in one map for the whole process, filled from a property list on first use
 * and written back as a whole. The public functions forward to that single store: getters convert
 * a copy of the value, setters change the map and note whether anything differs. `writing` puts
 * flushes and reloads in order while `mutex` guards the data, and where both are needed `writing`
 * is taken first. A flush that fails keeps the change mark, so another attempt still finds
 * something to write.
 */
#include "platform/package/UserDefaults.h"

#include "platform/package/FileWriter.h"
#include "platform/package/Files.h"
#include "platform/package/PropertyList.h"

#include <filesystem>
#include <mutex>
#include <shared_mutex>
#include <unordered_map>

namespace pelio2d {
namespace {

/// Never destroyed, so that threads which outlive `main` still find it; what they change then is not written.
class Store {
public:
    static Store& shared()
    {
        static auto* instance = new Store;
        return *instance;
    }

    // Readers share the lock. It cannot be raised to an exclusive one, so it is released before
    // `load`, which checks `loaded` again in case another thread was faster. The value is returned
    // as a copy because the map may change once the lock is gone.
    Value get(const std::string& key)
    {
        std::shared_lock lock(mutex);
        if (!loaded) {
            lock.unlock();
            load();
            lock.lock();
        }
        const auto found = values.find(key);
        return found == values.end() ? Value() : found->second;
    }

    void set(const std::string& key, Value value)
    {
        load();
        std::unique_lock lock(mutex);
        // A new key starts as the empty value, so storing a number or text there counts as a
        // change. Storing an equal value does not, and a flush then leaves the disk alone.
        Value& present = values[key];
        changed = changed || present != value;
        present = std::move(value);
    }

    void remove(const std::string& key)
    {
        load();
        std::unique_lock lock(mutex);
        // The erasing stands first: behind a `changed` that is already true it would be skipped.
        changed = values.erase(key) || changed;
    }

    /// False when the disk refused.
    bool flush()
    {
        // Held over the writing: a later flush must not be overtaken by an earlier one.
        std::lock_guard turn(writing);
        Value all = Value::Map();
        {
            // The settings are copied under the lock but written without it, so other threads can
            // read and set meanwhile. `changed` is cleared before the writing, so that a value set
            // during it raises the mark again and goes out with the next flush.
            std::unique_lock lock(mutex);
            if (!changed || path.empty())
                return true;
            for (const auto& entry : values)
                all.set(entry.first, entry.second);
            changed = false;
        }
        if (replaceFile(path, writePropertyList(all), 0600))
            return true;
        std::unique_lock lock(mutex);
        changed = true;
        return false;
    }

    // Waits for a flush in progress. Changes not yet flushed are dropped, and the next get, set or
    // remove reads the file.
    void reload()
    {
        std::lock_guard turn(writing);
        std::unique_lock lock(mutex);
        loaded = changed = false;
        values.clear();
    }

private:
    void load()
    {
        std::unique_lock lock(mutex);
        if (loaded)
            return;
        // Set before the file is looked for, so a missing folder or file is not searched again on
        // each access.
        loaded = true;
        const std::string folder = Files::writableFolder();
        path = folder.empty() ? folder : folder + "defaults.plist";
        if (path.empty() || !Files::exists(path))
            return;
        const Value stored = readPropertyList(Files::text(path)).value_or(Value());
        std::error_code ignored;
        // An empty file simply counts as no settings. One with bytes but no map goes to `setAside`
        // before a later flush can replace it; `keys` is then empty and the loop adds nothing.
        if (stored.kind() != Value::Kind::Map && !std::filesystem::is_empty(path, ignored))
            setAside(path, "it holds no settings");
        for (const std::string& key : stored.keys())
            values[key] = stored[key];
    }

    std::mutex writing;
    std::shared_mutex mutex;
    std::unordered_map<std::string, Value> values;
    std::string path;
    bool loaded = false;
    bool changed = false;
};

} // namespace

bool UserDefaults::getBool(const std::string& key, bool missing)
{
    const Value value = Store::shared().get(key);
    // Only an absent value gives `missing`. A stored text that is no number, such as "abc", reads
    // as false here and as 0 in the number getters.
    return value.kind() == Value::Kind::None ? missing : value.asBool();
}

int64_t UserDefaults::getInt(const std::string& key, int64_t missing)
{
    const Value value = Store::shared().get(key);
    return value.kind() == Value::Kind::None ? missing : value.asInt();
}

double UserDefaults::getFloat(const std::string& key, double missing)
{
    const Value value = Store::shared().get(key);
    return value.kind() == Value::Kind::None ? missing : value.asFloat();
}

std::string UserDefaults::getText(const std::string& key, const std::string& missing)
{
    const Value value = Store::shared().get(key);
    return value.kind() == Value::Kind::None ? missing : value.asText();
}

void UserDefaults::setBool(const std::string& key, bool value)
{
    Store::shared().set(key, value);
}

void UserDefaults::setInt(const std::string& key, int64_t value)
{
    Store::shared().set(key, value);
}

void UserDefaults::setFloat(const std::string& key, double value)
{
    Store::shared().set(key, value);
}

void UserDefaults::setText(const std::string& key, const std::string& value)
{
    Store::shared().set(key, value);
}

void UserDefaults::remove(const std::string& key)
{
    Store::shared().remove(key);
}

void UserDefaults::flush()
{
    if (!Store::shared().flush())
        flushLater();
}

void UserDefaults::flushLater()
{
    // The task copies the settings when it runs, so changes made between this call and then are
    // written too.
    FileWriter::run("defaults.plist", [] { return Store::shared().flush(); });
}

void UserDefaults::reload()
{
    Store::shared().reload();
}

} // namespace pelio2d
