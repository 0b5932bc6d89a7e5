/*
 * Keeps channels under rising numbers and, while there are any, an update in the scheduler that
 * drives the Mixer. The Mixer reports the end of a channel from there, which leads through the
 * callback set in add to end, where the entry leaves the list.
 */
#include "platform/audio/Playlist.h"

#include "platform/engine/base/Director.h"
#include "platform/engine/base/Scheduler.h"

namespace audio {

using pelio2d::Director;

namespace {

pelio2d::Scheduler& services()
{
    return Director::shared().services();
}

} // namespace

Playlist::~Playlist()
{
    // The callbacks point to this list, and a channel may outlive it.
    for (auto& [id, entry] : _entries)
        entry.channel->onEnd(nullptr);
    services().removeUpdate(static_cast<const void*>(this));
}

int Playlist::add(std::shared_ptr<Channel> channel, float gain)
{
    const int id = ++_last;
    channel->onEnd([this, id](Channel&) { end(id); });
    _entries[id] = {std::move(channel), gain, nullptr};
    services().addUpdate(static_cast<const void*>(this), [this](float) {
        Mixer::shared().update();
        if (_entries.empty())
            services().removeUpdate(static_cast<const void*>(this));
    });
    return id;
}

Playlist::Entry* Playlist::find(int id)
{
    const auto found = _entries.find(id);
    return found == _entries.end() ? nullptr : &found->second;
}

void Playlist::end(int id)
{
    // Taken out before finished runs, so that it may change the list, and find no longer knows the
    // number.
    const auto node = _entries.extract(id);
    if (node.mapped().finished)
        node.mapped().finished();
}

} // namespace audio
