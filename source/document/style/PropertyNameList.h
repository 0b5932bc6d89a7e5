#pragma once

#include "document/style/PropertyNames.h"
#include "document/style/StyleName.h"

#include <array>
#include <cstdint>
#include <initializer_list>
#include <iterator>
#include <vector>

namespace Folio::Core {

/// A set of property names, used like a std::set<String> and walked in alphabetical order.
///
/// It holds one bit a name: every change of style sends such a set through a whole subtree, so
/// building, merging and asking must cost nothing. Where several names lead to the same reaction,
/// keep them in a constant list and ask `Intersects` once.
class PropertyNameList {
public:
    class const_iterator {
    public:
        using iterator_category = std::forward_iterator_tag;
        using value_type = String;
        using difference_type = std::ptrdiff_t;
        using pointer = const String*;
        using reference = const String&;

        const_iterator() = default;
        const_iterator(const PropertyNameList* list, int number) : list(list), number(number) {}

        const String& operator*() const { return PropertyNames::Name(number); }
        const String* operator->() const { return &PropertyNames::Name(number); }
        const_iterator& operator++();
        const_iterator operator++(int);
        bool operator==(const const_iterator& other) const { return number == other.number; }
        bool operator!=(const const_iterator& other) const { return number != other.number; }

    private:
        const PropertyNameList* list = nullptr;
        int number = PropertyNames::NONE;
    };
    using iterator = const_iterator;
    using value_type = String;

    PropertyNameList() = default;
    PropertyNameList(std::initializer_list<String> names);

    void insert(const String& name) { Add(PropertyNames::Number(name)); }
    void insert(const PropertyNameList& other);
    void erase(const String& name) { Set(PropertyNames::Number(name), false); }
    void clear();

    const_iterator find(const String& name) const;
    size_t count(const String& name) const { return Contains(PropertyNames::Find(name)); }
    size_t count(const StyleName& name) const { return Contains(name.GetNumber()); }
    size_t size() const;
    bool empty() const;
    const_iterator begin() const;
    const_iterator end() const { return const_iterator(this, PropertyNames::NONE); }

    bool operator==(const PropertyNameList& other) const;
    bool operator!=(const PropertyNameList& other) const { return !(*this == other); }

    /// Whether the two lists share a name.
    bool Intersects(const PropertyNameList& other) const;
    /// Keeps only the names that the other list holds, or only those that it does not hold.
    void Keep(const PropertyNameList& other);
    void Remove(const PropertyNameList& other);

    // The same by number, for the style system itself.
    void Add(int number) { Set(number, true); }
    void Set(int number, bool contained);
    bool Contains(int number) const;
    template <typename Visitor>
    void ForEachNumber(Visitor&& visit) const;

private:
    using Word = uint64_t;
    static constexpr int WORD_BITS = 64;
    // Room for the engine's own properties without an allocation.
    static constexpr int INLINE_WORDS = 2;

    Word WordAt(size_t index) const;
    size_t WordCount() const { return INLINE_WORDS + more.size(); }
    template <typename Operation>
    void Combine(const PropertyNameList& other, Operation operation);

    std::array<Word, INLINE_WORDS> words{};
    std::vector<Word> more;
};

inline PropertyNameList::Word PropertyNameList::WordAt(size_t index) const
{
    if (index < INLINE_WORDS)
        return words[index];
    return index - INLINE_WORDS < more.size() ? more[index - INLINE_WORDS] : 0;
}

inline bool PropertyNameList::Contains(int number) const
{
    return number >= 0 && (WordAt(number / WORD_BITS) >> (number % WORD_BITS) & 1);
}

inline bool PropertyNameList::Intersects(const PropertyNameList& other) const
{
    if ((words[0] & other.words[0]) | (words[1] & other.words[1]))
        return true;
    for (size_t index = 0; index < more.size(); ++index)
        if (more[index] & other.WordAt(INLINE_WORDS + index))
            return true;
    return false;
}

/// In order of number. The visitor may not change the list.
template <typename Visitor>
void PropertyNameList::ForEachNumber(Visitor&& visit) const
{
    for (size_t index = 0; index < WordCount(); ++index)
        for (Word word = WordAt(index); word; word &= word - 1)
            visit(static_cast<int>(index * WORD_BITS) + __builtin_ctzll(word));
}

} // namespace Folio::Core
