#pragma once

#include <cstddef>
#include <cstdint>
#include <iterator>

namespace random_pages {

/// The same numbers for the same seed on every machine (SplitMix64).
class Random {
public:
    explicit Random(uint64_t seed) : state(seed) {}

    int below(int limit) { return int(next() % uint64_t(limit)); }
    bool chance(int percent) { return below(100) < percent; }
    template <typename List>
    decltype(auto) of(const List& list)
    {
        return std::begin(list)[below(int(std::size(list)))];
    }
    /// An entry of a table, as often as its "weight" says.
    template <typename Table>
    const auto& weighted(const Table& table)
    {
        int sum = 0;
        for (const auto& row : table)
            sum += row.weight;
        int left = below(sum);
        const auto* row = std::begin(table);
        while ((left -= row->weight) >= 0)
            ++row;
        return *row;
    }

private:
    uint64_t next()
    {
        uint64_t mixed = state += 0x9E3779B97F4A7C15;
        mixed = (mixed ^ mixed >> 30) * 0xBF58476D1CE4E5B9;
        mixed = (mixed ^ mixed >> 27) * 0x94D049BB133111EB;
        return mixed ^ mixed >> 31;
    }

    uint64_t state;
};

} // namespace random_pages
