#include "document/style/PropertyNames.h"

#include <algorithm>
#include <deque>
#include <numeric>
#include <vector>

namespace Folio::Core::PropertyNames {
namespace {

class Registry {
public:
    int Find(const String& name) const { return slots[FindSlot(name)]; }

    int Number(const String& name)
    {
        const size_t slot = FindSlot(name);
        return slots[slot] != NONE ? slots[slot] : Add(name, slot);
    }

    /// Names come one by one, but their order is rarely asked for.
    void Sort()
    {
        if (ranks.size() == names.size())
            return;
        order.resize(names.size());
        std::iota(order.begin(), order.end(), 0);
        std::sort(order.begin(), order.end(), [this](int left, int right) { return names[left] < names[right]; });
        ranks.resize(names.size());
        for (size_t rank = 0; rank < order.size(); ++rank)
            ranks[order[rank]] = static_cast<int>(rank);
    }

    std::deque<String> names; // never moved: lists hand out references to them
    std::vector<int> order;
    std::vector<int> ranks;

private:
    /// Open addressing; at most half of the slots are full, so there is always an end to the search.
    size_t FindSlot(const String& name) const
    {
        size_t slot = name.GetHash() & (slots.size() - 1);
        while (slots[slot] != NONE && names[slots[slot]] != name)
            slot = (slot + 1) & (slots.size() - 1);
        return slot;
    }

    int Add(const String& name, size_t slot)
    {
        const int number = static_cast<int>(names.size());
        names.push_back(name);
        slots[slot] = number;
        if (names.size() * 2 > slots.size())
            Grow();
        return number;
    }

    void Grow()
    {
        slots.assign(slots.size() * 2, NONE);
        for (size_t number = 0; number < names.size(); ++number)
            slots[FindSlot(names[number])] = static_cast<int>(number);
    }

    std::vector<int> slots = std::vector<int>(1024, NONE);
};

// Never destroyed: other globals may still hold lists of names at exit.
Registry& GetRegistry()
{
    static Registry& registry = *new Registry;
    return registry;
}

} // namespace

int Find(const String& name)
{
    return GetRegistry().Find(name);
}
int Number(const String& name)
{
    return GetRegistry().Number(name);
}
const String& Name(int number)
{
    return GetRegistry().names[number];
}
int Count()
{
    return static_cast<int>(GetRegistry().names.size());
}
int AtRank(int rank)
{
    GetRegistry().Sort();
    return GetRegistry().order[rank];
}
int Rank(int number)
{
    GetRegistry().Sort();
    return GetRegistry().ranks[number];
}

} // namespace Folio::Core::PropertyNames
