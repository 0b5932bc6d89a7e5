/*
 * Keeps the controlling side of a playing sound. Simple settings go straight to the voice shared
 * with the mixing thread, while moves and filter changes wait for `prepare`, which makes the
 * source and filter units that `part` hands to the mix plan. After a move the old source stays
 * until the new one is ready.
 */
#include "platform/audio/Channel.h"

#include "platform/audio/Filter.h"
#include "platform/audio/Reader.h"
#include "platform/audio/Sound.h"
#include "platform/engine/base/Callback.h"

#include <algorithm>
#include <cmath>
#include <utility>

namespace audio {

namespace {

/// What is no number at all counts as the lowest.
float within(float lowest, float value, float highest)
{
    return value > lowest ? std::min(value, highest) : lowest;
}

} // namespace

Channel::Channel(std::shared_ptr<Sound> sound) : _sound(std::move(sound)), _voice(std::make_shared<Voice>())
{
    _sound->_playing++;
}

Channel::~Channel() = default;

bool Channel::isPlaying() const
{
    return !_over && !_voice->stopped && _voice->life() == Voice::Life::Sounding;
}

void Channel::stop()
{
    _voice->stopped = true;
}

void Channel::setPaused(bool paused)
{
    _voice->paused = _paused = paused;
}

void Channel::setVolume(float volume)
{
    // The value is kept as given, so `volume` may return one that the voice received limited.
    _volume = volume;
    _voice->volume = within(0, volume, 100);
}

void Channel::setPan(float pan)
{
    _voice->pan = within(-1, pan, 1);
}

void Channel::setPitch(float factor)
{
    _pitch = factor;
    updateSpeed();
}

void Channel::setFrequency(float frequency)
{
    // A change of direction needs a new source, which begins where the present one stands.
    if (std::signbit(frequency) != std::signbit(_frequency)) {
        _start = position();
        _moved = true;
    }
    _frequency = frequency;
    updateSpeed();
}

float Channel::frequency() const
{
    return _frequency != 0 ? _frequency : float(_sound->rate());
}

void Channel::setPosition(double position)
{
    _start = position > 0 ? position : 0;
    _moved = true;
}

double Channel::position() const
{
    // While a move is pending, its target is the answer, not the place still sounding.
    return _moved || _nextSource || !_source ? _start : 1000. * _source->position() / _sound->rate();
}

// Direction lies in the source, so only the size of the frequency counts. A file at half the
// mixer's rate with a pitch of 2 gets speed 1.
void Channel::updateSpeed()
{
    // Slower than any ear can follow, faster than any file is worth.
    _voice->speed = within(0.001f, std::fabs(frequency()) * _pitch / Mixer::rate, 64);
}

void Channel::addFilter(std::shared_ptr<Filter> filter)
{
    if (filter)
        _slots.push_back({std::move(filter), 0, nullptr});
}

void Channel::removeFilter(const std::shared_ptr<Filter>& filter)
{
    const auto isIt = [&](const Slot& slot) { return slot.filter == filter; };
    _slots.erase(std::remove_if(_slots.begin(), _slots.end(), isIt), _slots.end());
    // A new slot shows itself by its missing unit, but a removed one leaves no trace for
    // `prepare`.
    _filtersChanged = true;
}

std::vector<std::shared_ptr<Filter>> Channel::filters() const
{
    std::vector<std::shared_ptr<Filter>> filters;
    for (auto slot = _slots.rbegin(); slot != _slots.rend(); ++slot)
        filters.push_back(slot->filter);
    return filters;
}

bool Channel::prepare(Reader& reader)
{
    if (!isPlaying() || _sound->_opened != Sound::State::Ready)
        return false;
    if (_moved) {
        const bool backwards = _frequency < 0;
        // A loop that begins behind its end would never come round.
        const bool needsFrame = backwards || _sound->_options.loop;
        const int64_t last = std::max<int64_t>(_sound->_frames - needsFrame, 0);
        // At 44100 frames a second, 500 ms give frame 22050; a looping file of 10000 frames limits
        // that to 9999. Limiting before the cast keeps huge positions from overflowing.
        const auto frame = int64_t(std::min(_start * _sound->rate() / 1000 + 0.5, double(last)));
        _nextSource = _sound->source(frame, backwards);
        reader.keepBuffered(_nextSource);
        _moved = false;
        // `_moved` begins as true, so the voice gets its speed even if no setter was called.
        updateSpeed();
    }
    bool changed = std::exchange(_filtersChanged, false);
    if (_nextSource && _nextSource->isReady()) {
        _source = std::move(_nextSource);
        changed = true;
    }
    for (Slot& slot : _slots)
        if (!slot.unit || slot.version != slot.filter->_version) {
            slot.unit = slot.filter->makeUnit(_sound->_channels);
            slot.version = slot.filter->_version;
            changed = true;
        }
    return changed;
}

bool Channel::isInUse() const
{
    // A stopped voice still counts until its life is over, unlike in `isPlaying`.
    return _source && _voice->life() != Voice::Life::Over;
}

MixPlan::Part Channel::part() const
{
    MixPlan::Part part{_voice, _source, {}};
    for (const Slot& slot : _slots)
        part.filters.push_back(slot.unit);
    return part;
}

bool Channel::hasJustEnded()
{
    if (_over || (isPlaying() && _sound->_opened != Sound::State::Failed))
        return false;
    // Keeps the sound's count, raised in the constructor, from being lowered twice.
    _over = true;
    _sound->_playing--;
    return true;
}

void Channel::reportEnd()
{
    // Whoever is told may hold this channel in what he was told with.
    if (const auto ended = std::exchange(_ended, nullptr))
        pelio2d::guarded("The end of a sound", [&] { ended(*this); });
}

void Channel::drop()
{
    stop();
    _voice->end();
}

} // namespace audio
