#include "network/json/MemberOrder.h"

#include <algorithm>
#include <boost/sort/pdqsort/pdqsort.hpp>
#include <cstring>
#include <endian.h>

namespace json {
namespace {

/// The first sixteen bytes of a key as one number, which nearly always decide: comparing whole texts would take most of
/// the time of reading a language file whose labels are not in order.
struct Place {
    uint64_t first, second;
    uint32_t index;
};

bool before(const Place& one, const Place& other)
{
    using Number = unsigned __int128;
    return (Number(one.first) << 64 | one.second) < (Number(other.first) << 64 | other.second);
}

uint64_t eightBytes(const std::string& key, size_t from)
{
    uint64_t bytes = 0;
    if (from < key.size())
        std::memcpy(&bytes, key.data() + from, std::min(sizeof bytes, key.size() - from));
    return be64toh(bytes);
}

} // namespace

void sortMembers(std::vector<Member>& members)
{
    const auto byKey = [](const Member& one, const Member& other) { return one.first < other.first; };
    if (std::is_sorted(members.begin(), members.end(), byKey))
        return;

    std::vector<Place> places;
    places.reserve(members.size());
    for (const Member& member : members)
        places.push_back({eightBytes(member.first, 0), eightBytes(member.first, 8), uint32_t(places.size())});
    boost::sort::pdqsort_branchless(places.begin(), places.end(), before);

    std::vector<Member> sorted;
    sorted.reserve(members.size());
    for (const Place& place : places)
        sorted.push_back(std::move(members[place.index]));
    for (auto run = places.begin(); run != places.end();) {
        const auto end = std::find_if(run + 1, places.end(), [&](const Place& place) { return before(*run, place); });
        if (end - run > 1)
            std::sort(sorted.begin() + (run - places.begin()), sorted.begin() + (end - places.begin()), byKey);
        run = end;
    }
    members.swap(sorted);
}

} // namespace json
