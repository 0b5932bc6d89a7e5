#pragma once

#include "platform/audio/Channel.h"
#include "platform/audio/Sound.h"

#include <map>

namespace audio {

/// Playing sounds by number, for services that are nothing more than that. While it holds any, it steps the mixer.
class Playlist {
public:
    struct Entry {
        std::shared_ptr<Channel> channel;
        /// Its own volume, where the service has another for all.
        float gain = 1;
        std::function<void()> finished;
    };

    ~Playlist();

    /// The number of the new one, from 1 up. It leaves the list when it ends.
    int add(std::shared_ptr<Channel> channel, float gain = 1);
    /// Null when it has ended.
    Entry* find(int id);
    std::map<int, Entry>& entries() { return _entries; }

private:
    void end(int id);

    std::map<int, Entry> _entries;
    int _last = 0;
};

} // namespace audio
