#pragma once

#include "document/values/Variant.h"

#include <memory>

namespace Folio::Core {

/// Values under names: the attributes of an element, the parameters of an event.
///
/// An open-addressing table of eight slots and more, made with the first value: most elements of a page have no
/// attributes, and empty slots would take more memory than the rest of them. The order of the slots is what scripts
/// and written markup show, so hash, probing and growth are part of the contract, removed entries included: they keep
/// their slot until the table is rebuilt.
class Dictionary {
public:
    Dictionary() = default;
    Dictionary(const Dictionary& other) { Copy(other); }
    Dictionary& operator=(const Dictionary& other)
    {
        Copy(other);
        return *this;
    }

    /// An empty key is refused; "no value" removes the entry.
    void Set(const String& key, const Variant& value);
    void Set(const String& key, Variant&& value);
    template <typename T>
    void Set(const String& key, const T& value)
    {
        Set(key, Variant(value));
    }

    /// Null when there is none. The pointer holds until the next change.
    Variant* Get(const String& key) const;
    Variant* operator[](const String& key) const { return Get(key); }
    /// The default also stands in for a value that is no T.
    template <typename T>
    T Get(const String& key, const T& default_value) const
    {
        T value{};
        return GetInto(key, value) ? value : default_value;
    }
    template <typename T>
    bool GetInto(const String& key, T& value) const
    {
        const Variant* entry = Get(key);
        return entry && entry->GetInto(value);
    }

    bool Remove(const String& key);
    void Clear();

    bool IsEmpty() const { return num_used == 0; }
    int Size() const { return static_cast<int>(num_used); }

    /// Start with `pos` at 0 and call until false: gives every entry once, in the order of the slots.
    bool Iterate(int& pos, String& key, Variant*& value) const;
    /// The same with converted values; one that can't be converted leaves `value` as it was.
    template <typename T>
    bool Iterate(int& pos, String& key, T& value) const
    {
        Variant* entry;
        if (!Iterate(pos, key, entry))
            return false;
        entry->GetInto(value);
        return true;
    }

    /// The other's values win.
    void Merge(const Dictionary& other);
    /// Slot for slot.
    void Copy(const Dictionary& other);

private:
    /// An empty key marks a slot that was never used; a key without a value, a removed entry. The hash is kept by the
    /// key itself.
    struct DictionaryEntry {
        bool IsLive() const { return value.GetType() != Variant::NONE; }

        String key;
        Variant value;
    };
    static constexpr unsigned int small_size = 8;

    /// The slot of the key, or the one where it belongs. There has to be a table.
    DictionaryEntry& Retrieve(const String& key) const;
    /// Rebuilds the table with more than `minused` slots, without the removed entries. There has to be room for the
    /// rest.
    bool Reserve(int minused);
    template <typename Key, typename Value>
    void Insert(Key&& key, Value&& value);
    template <typename Value>
    void SetValue(const String& key, Value&& value);
    void Swap(Dictionary& other);

    unsigned int num_full = 0;
    unsigned int num_used = 0;
    unsigned int mask = small_size - 1;
    std::unique_ptr<DictionaryEntry[]> table; // null until something is stored
};

} // namespace Folio::Core
