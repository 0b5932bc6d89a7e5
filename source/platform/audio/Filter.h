#pragma once

#include <array>
#include <memory>

namespace audio {

class FilterUnit;

/// A change to the sound of a channel, such as the muffled voice behind a door.
///
/// It is only the description: each channel that it is added to works with a memory of its own. A value that is set
/// later counts from the next update on, and begins with an empty memory. GL thread.
class Filter {
public:
    /// By the numbers that the book's table of filters uses; null for a number without a filter.
    ///
    ///      3  low-pass       0: cut-off in Hz
    ///      5  high-pass      0: cut-off in Hz
    ///      6  echo           0: delay in ms            1: feedback in percent
    ///     13  pitch shift    0: pitch factor
    ///     19  reverb         0: decay time in ms       1: early delay in ms
    static std::shared_ptr<Filter> create(int kind);

    /// Out of its range, the nearest value counts.
    void set(int index, float value);

private:
    friend class Channel;
    struct Kind;
    static const Kind kinds[];

    explicit Filter(const Kind& kind);
    std::shared_ptr<FilterUnit> makeUnit(int planes) const;

    const Kind& _kind;
    std::array<float, 2> _values;
    int _version = 0;
};

} // namespace audio
