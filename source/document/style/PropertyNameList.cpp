#include "document/style/PropertyNameList.h"

#include <algorithm>

namespace Folio::Core {
namespace {

/// The first name from this place of the alphabet on that the list holds.
int FirstFrom(const PropertyNameList& list, int rank)
{
    for (; rank < PropertyNames::Count(); ++rank)
        if (const int number = PropertyNames::AtRank(rank); list.Contains(number))
            return number;
    return PropertyNames::NONE;
}

} // namespace

// Goes by the present rank of its name, so that a name numbered during the walk doesn't disturb it.
PropertyNameList::const_iterator& PropertyNameList::const_iterator::operator++()
{
    number = FirstFrom(*list, PropertyNames::Rank(number) + 1);
    return *this;
}

PropertyNameList::const_iterator PropertyNameList::const_iterator::operator++(int)
{
    const const_iterator before = *this;
    ++*this;
    return before;
}

PropertyNameList::PropertyNameList(std::initializer_list<String> names)
{
    for (const String& name : names)
        insert(name);
}

PropertyNameList::const_iterator PropertyNameList::begin() const
{
    return const_iterator(this, empty() ? PropertyNames::NONE : FirstFrom(*this, 0));
}

PropertyNameList::const_iterator PropertyNameList::find(const String& name) const
{
    const int number = PropertyNames::Find(name);
    return const_iterator(this, Contains(number) ? number : PropertyNames::NONE);
}

void PropertyNameList::Set(int number, bool contained)
{
    const size_t index = number / WORD_BITS;
    if (index >= WordCount())
        more.resize(index - INLINE_WORDS + 1);
    Word& word = index < INLINE_WORDS ? words[index] : more[index - INLINE_WORDS];
    const Word bit = Word(1) << (number % WORD_BITS);
    word = contained ? word | bit : word & ~bit;
}

void PropertyNameList::clear()
{
    words = {};
    more.clear();
}

size_t PropertyNameList::size() const
{
    size_t count = 0;
    for (size_t index = 0; index < WordCount(); ++index)
        count += __builtin_popcountll(WordAt(index));
    return count;
}

bool PropertyNameList::empty() const
{
    return !(words[0] | words[1]) && std::all_of(more.begin(), more.end(), [](Word word) { return word == 0; });
}

bool PropertyNameList::operator==(const PropertyNameList& other) const
{
    for (size_t index = 0; index < std::max(WordCount(), other.WordCount()); ++index)
        if (WordAt(index) != other.WordAt(index))
            return false;
    return true;
}

template <typename Operation>
void PropertyNameList::Combine(const PropertyNameList& other, Operation operation)
{
    for (size_t index = 0; index < INLINE_WORDS; ++index)
        words[index] = operation(words[index], other.words[index]);
    for (size_t index = 0; index < more.size(); ++index)
        more[index] = operation(more[index], other.WordAt(INLINE_WORDS + index));
}

void PropertyNameList::insert(const PropertyNameList& other)
{
    if (other.more.size() > more.size())
        more.resize(other.more.size());
    Combine(other, [](Word mine, Word its) { return mine | its; });
}

void PropertyNameList::Keep(const PropertyNameList& other)
{
    Combine(other, [](Word mine, Word its) { return mine & its; });
}

void PropertyNameList::Remove(const PropertyNameList& other)
{
    Combine(other, [](Word mine, Word its) { return mine & ~its; });
}

} // namespace Folio::Core
