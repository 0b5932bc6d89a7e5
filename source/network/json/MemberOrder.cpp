#include "network/json/MemberOrder.h"

#include <algorithm>
#include <boost/sort/pdqsort/pdqsort.hpp>
#include <cstring>
#include <endian.h>

namespace json {
namespace {

uint64_t eightBytes(std::string_view key, size_t from)
{
    uint64_t bytes = 0;
    if (from < key.size())
        std::memcpy(&bytes, key.data() + from, std::min(sizeof bytes, key.size() - from));
    return be64toh(bytes);
}

/// A key with its first sixteen bytes as two numbers, which nearly always decide: comparing whole texts would take most
/// of the time of reading a language file whose labels are not in order.
struct Place {
    explicit Place(const FoundMember& member)
        : first(eightBytes(member.key, 0)), second(eightBytes(member.key, 8)), member(&member)
    {
    }
    bool operator<(const Place& other) const
    {
        using Number = unsigned __int128;
        const Number own = Number(first) << 64 | second, others = Number(other.first) << 64 | other.second;
        return own != others ? own < others : member->key < other.member->key;
    }

    uint64_t first, second;
    const FoundMember* member;
};

} // namespace

std::vector<Member> inKeyOrder(const std::vector<FoundMember>& members)
{
    std::vector<Member> ordered;
    ordered.reserve(members.size());
    const auto add = [&](const FoundMember& member) {
        if (!ordered.empty() && ordered.back().first == member.key)
            throw key_error("Key already exists");
        ordered.emplace_back(member.key, member.value);
    };

    const auto byKey = [](const FoundMember& one, const FoundMember& other) { return one.key < other.key; };
    if (std::is_sorted(members.begin(), members.end(), byKey)) {
        std::for_each(members.begin(), members.end(), add);
        return ordered;
    }
    std::vector<Place> places(members.begin(), members.end());
    boost::sort::pdqsort_branchless(places.begin(), places.end(), std::less<>());
    for (const Place& place : places)
        add(*place.member);
    return ordered;
}

} // namespace json
