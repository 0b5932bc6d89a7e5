/*
 * Stores, finds and drops named values in a table probed by hash. Writes pass through SetValue,
 * which refuses or redirects special cases, lets Insert fill the slot that Retrieve picks, and
 * then has Reserve rebuild a table that is getting full. Two counts steer this: num_used is the
 * live entries, num_full adds the removed ones that still hold a slot. Retrieve needs a table and
 * at least one slot that was never used, so callers check for the first and growth provides the
 * second.
 */
#include "document/values/Dictionary.h"

#include "document/values/Log.h"

#include <algorithm>
#include <new>

namespace Folio::Core {

void Dictionary::Set(const String& key, const Variant& value)
{
    SetValue(key, value);
}
void Dictionary::Set(const String& key, Variant&& value)
{
    SetValue(key, std::move(value));
}

template <typename Value>
void Dictionary::SetValue(const String& key, Value&& value)
{
    if (key.Empty()) {
        Log::Message(Log::Warning, "Unable to set value on dictionary, empty key specified.");
        return;
    }
    if (value.GetType() == Variant::NONE) {
        Remove(key);
        return;
    }
    // Only a new entry can trigger a rebuild; replacing a value moves nothing. With 8 slots the
    // sixth filled slot does it (6 * 3 >= 8 * 2), and six live entries then ask for more than 12
    // slots and get 16.
    const unsigned int used_before = num_used;
    Insert(key, std::forward<Value>(value));
    if (num_used > used_before && num_full * 3 >= (mask + 1) * 2 && !Reserve(static_cast<int>(num_used * 2)))
        Log::Message(Log::Always, "Dictionary::Error resizing dictionary after insert");
}

Variant* Dictionary::Get(const String& key) const
{
    if (!table)
        return nullptr;
    DictionaryEntry& entry = Retrieve(key);
    return entry.IsLive() ? &entry.value : nullptr;
}

bool Dictionary::Remove(const String& key)
{
    if (!table)
        return false;
    DictionaryEntry& entry = Retrieve(key);
    if (!entry.IsLive())
        return false;
    // The key must not become empty, or Retrieve would stop here and miss entries stored further
    // along the probe path. num_full stays as it is, since the slot is still taken.
    entry.key = String("-");
    entry.value.Clear();
    --num_used;
    return true;
}

void Dictionary::Clear()
{
    table.reset();
    mask = small_size - 1;
    num_full = num_used = 0;
}

bool Dictionary::Iterate(int& pos, String& key, Variant*& value) const
{
    while (table && static_cast<unsigned int>(pos) <= mask) {
        DictionaryEntry& entry = table[pos++];
        if (entry.IsLive()) {
            key = entry.key;
            value = &entry.value;
            return true;
        }
    }
    return false;
}

void Dictionary::Merge(const Dictionary& other)
{
    // Merging with itself would walk the table while Set writes to it.
    if (this == &other || !other.table)
        return;
    std::for_each_n(other.table.get(), other.mask + 1, [this](const DictionaryEntry& entry) {
        if (entry.IsLive())
            Set(entry.key, entry.value);
    });
}

void Dictionary::Copy(const Dictionary& other)
{
    if (this == &other)
        return;
    // Clearing first is why copying from itself has to be ruled out above.
    Clear();
    if (!other.table)
        return;
    table.reset(new DictionaryEntry[other.mask + 1]);
    std::copy_n(other.table.get(), other.mask + 1, table.get());
    num_full = other.num_full;
    num_used = other.num_used;
    mask = other.mask;
}

bool Dictionary::Reserve(int minused)
{
    FOLIO_ASSERT(minused >= 0);
    unsigned int newsize = small_size;
    // Doubling past the largest int turns the cast negative, which ends the loop and is refused
    // below.
    while (static_cast<int>(newsize) > 0 && static_cast<int>(newsize) <= minused)
        newsize *= 2;
    FOLIO_ASSERTMSG(static_cast<int>(newsize) > 0, "FOLIO_ASSERT(newsize > 0)");
    if (static_cast<int>(newsize) <= 0)
        return false;
    // The same size is still worth a rebuild when removed entries can be dropped.
    if (newsize == mask + 1 && num_full == num_used)
        return true;

    // Entries move over in slot order, and the old table goes away with `rebuilt` after the swap.
    // A failed allocation returns before anything has changed.
    Dictionary rebuilt;
    rebuilt.table.reset(new (std::nothrow) DictionaryEntry[newsize]);
    if (!rebuilt.table)
        return false;
    rebuilt.mask = newsize - 1;
    if (table)
        std::for_each_n(table.get(), mask + 1, [&rebuilt](DictionaryEntry& entry) {
            if (entry.IsLive())
                rebuilt.Insert(std::move(entry.key), std::move(entry.value));
        });
    Swap(rebuilt);
    return true;
}

Dictionary::DictionaryEntry& Dictionary::Retrieve(const String& key) const
{
    const unsigned int hash = key.GetHash();
    DictionaryEntry* const entries = table.get();
    DictionaryEntry* removed = nullptr;

    // The upper bits of the hash join in through `perturb`. With mask 7 and hash 10 the slots are
    // 2, 5, 2, 3: a slot can come up twice, but once `perturb` is 0 the sequence reaches all of
    // them.
    for (unsigned int i = hash & mask, perturb = hash;; i = i * 5 + perturb + 1, perturb >>= 5) {
        DictionaryEntry& entry = entries[i & mask];
        if (entry.IsLive()) {
            if (entry.key.GetHash() == hash && entry.key == key)
                return entry;
        } else if (entry.key.Empty()) {
            return removed ? *removed : entry;
        } else if (!removed) {
            // The first removed slot is remembered for reuse, but the search goes on, because the
            // key may still live further along.
            removed = &entry;
        }
    }
}

template <typename Key, typename Value>
void Dictionary::Insert(Key&& key, Value&& value)
{
    if (!table)
        table.reset(new DictionaryEntry[mask + 1]);
    DictionaryEntry& entry = Retrieve(key);
    if (!entry.IsLive()) {
        // Counted before the key is written: a reused removed slot has a key and is already part
        // of num_full.
        num_full += entry.key.Empty();
        ++num_used;
        entry.key = std::forward<Key>(key);
    }
    entry.value = std::forward<Value>(value);
}

void Dictionary::Swap(Dictionary& other)
{
    std::swap(num_full, other.num_full);
    std::swap(num_used, other.num_used);
    std::swap(mask, other.mask);
    table.swap(other.table);
}

} // namespace Folio::Core
