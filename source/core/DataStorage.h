#pragma once

#include <any>
#include <string>

namespace zu {

/// The framework's store of named values: texts that survive restarts, and texts that live as long as the process.
///
/// Thread-safe, since accounts and the updater write from workers; a write blocks every reader until it has reached
/// the storage. Use it through `PersistentData` and `TempData`.
class DataStorage {
public:
    /// For string, bool, int, unsigned and float. A stored text of another kind raises `boost::bad_lexical_cast`.
    template <class Value>
    static Value get(const std::string& key, bool persistent, const Value& missing);
    template <class Value>
    static void set(const std::string& key, const Value& value, bool persistent);

    /// Of the platform, asked once.
    static std::string getWritablePath();
};

/// One key of one space: read by conversion, written by assignment.
class DataResult {
public:
    DataResult(std::string key, bool persistent) : key(std::move(key)), persistent(persistent) {}
    /// A default is of exactly the type that will be read; otherwise reading raises `std::bad_any_cast`.
    template <class Value>
    DataResult(std::string key, bool persistent, Value missing)
        : key(std::move(key)), persistent(persistent), missing(std::move(missing))
    {
    }
    // Copying a proxy would look like copying the value.
    DataResult& operator=(const DataResult&) = delete;

    operator bool() const { return read<bool>(); }
    operator int() const { return read<int>(); }
    operator unsigned() const { return read<unsigned>(); }
    operator float() const { return read<float>(); }
    operator std::string() const { return getString(); }
    std::string getString() const { return read<std::string>(); }

    void operator=(bool value) { write(value); }
    void operator=(int value) { write(value); }
    void operator=(unsigned value) { write(value); }
    void operator=(float value) { write(value); }
    void operator=(const std::string& value) { write(value); }
    void operator=(const char* value) { write(std::string(value)); }

private:
    template <class Value>
    Value read() const
    {
        return DataStorage::get<Value>(key, persistent, missing.has_value() ? std::any_cast<Value>(missing) : Value());
    }
    template <class Value>
    void write(const Value& value)
    {
        DataStorage::set(key, value, persistent);
    }

    std::string key;
    bool persistent;
    std::any missing;
};

class _PersistentData {
public:
    DataResult operator[](const std::string& key) const { return {key, true}; }
    DataResult operator()(const std::string& key, bool missing) const { return {key, true, missing}; }
    DataResult operator()(const std::string& key, int missing) const { return {key, true, missing}; }
    DataResult operator()(const std::string& key, unsigned missing) const { return {key, true, missing}; }
    DataResult operator()(const std::string& key, float missing) const { return {key, true, missing}; }
    std::string operator()(const std::string& key, const std::string& missing) const
    {
        return DataStorage::get(key, true, missing);
    }
    std::string operator()(const std::string& key, const char* missing) const
    {
        return DataStorage::get(key, true, std::string(missing));
    }
};

class _TempData {
public:
    DataResult operator[](const std::string& key) const { return {key, false}; }
    std::string operator()(const std::string& key, const std::string& missing) const
    {
        return DataStorage::get(key, false, missing);
    }
};

inline constexpr _PersistentData PersistentData;
inline constexpr _TempData TempData;

/// For what must go on with a damaged store, as the start of the program: a stored text of another kind gives a log
/// line and counts as missing. For int and unsigned.
template <class Value>
Value storedOr(const std::string& key, Value missing);

} // namespace zu
