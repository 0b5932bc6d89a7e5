/*
 * Holds a table with a row for each filter number: the ranges and first values of its two
 * parameters, and a function that builds the matching FilterUnit. create looks up the row, set
 * keeps a value within its range, and makeUnit hands the current values to the function, so that
 * each call gives a new unit with a state of its own.
 */
#include "platform/audio/Filter.h"

#include "platform/audio/CutUnit.h"
#include "platform/audio/EchoUnit.h"
#include "platform/audio/PitchUnit.h"
#include "platform/audio/ReverbUnit.h"

#include <algorithm>
#include <cmath>

namespace audio {

struct Filter::Kind {
    struct Value {
        float lowest, highest, atFirst;
    };

    int number;
    Value values[2];
    // Gets the values in the units of the table and converts them itself: 500 ms become 0.5 s, 50
    // percent become 0.5.
    std::shared_ptr<FilterUnit> (*make)(const std::array<float, 2>& values, int planes);
};

// clang-format off
const Filter::Kind Filter::kinds[] = {
    {3, {{10, 22000, 5000}, {}},
     [](auto& values, int) -> std::shared_ptr<FilterUnit> { return std::make_shared<CutUnit>(CutUnit::Side::Above, values[0]); }},
    {5, {{10, 22000, 5000}, {}},
     [](auto& values, int) -> std::shared_ptr<FilterUnit> { return std::make_shared<CutUnit>(CutUnit::Side::Below, values[0]); }},
    {6, {{10, 5000, 500}, {0, 100, 50}},
     [](auto& values, int planes) -> std::shared_ptr<FilterUnit> { return std::make_shared<EchoUnit>(values[0] / 1000, values[1] / 100, planes); }},
    {13, {{0.5f, 2, 1}, {}},
     [](auto& values, int planes) -> std::shared_ptr<FilterUnit> { return std::make_shared<PitchUnit>(values[0], planes); }},
    {19, {{100, 20000, 1500}, {0, 300, 20}},
     [](auto& values, int planes) -> std::shared_ptr<FilterUnit> { return std::make_shared<ReverbUnit>(values[0] / 1000, values[1] / 1000, planes); }},
};
// clang-format on

Filter::Filter(const Kind& kind) : _kind(kind), _values{kind.values[0].atFirst, kind.values[1].atFirst} {}

std::shared_ptr<Filter> Filter::create(int number)
{
    for (const Kind& kind : kinds)
        if (kind.number == number)
            return std::shared_ptr<Filter>(new Filter(kind));
    return nullptr;
}

void Filter::set(int index, float value)
{
    // NaN has to stop here, because std::clamp gives no defined answer for it.
    if (index < 0 || index > 1 || std::isnan(value))
        return;
    const Kind::Value& range = _kind.values[index];
    // Where a kind has no second value, its range is 0 to 0, so whatever is set there becomes 0.
    _values[index] = std::clamp(value, range.lowest, range.highest);
    // Counts every accepted call, also one that leaves the value as it was.
    _version++;
}

std::shared_ptr<FilterUnit> Filter::makeUnit(int planes) const
{
    return _kind.make(_values, planes);
}

} // namespace audio
