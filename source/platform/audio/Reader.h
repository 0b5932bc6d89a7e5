#pragma once

#include "platform/audio/Source.h"

#include <condition_variable>
#include <deque>
#include <functional>
#include <mutex>
#include <thread>

namespace audio {

/// Everything slow about sound files happens here: they are opened, and those that are streamed are read ahead.
class Reader {
public:
    /// Without a thread everything is done at once, in the call.
    explicit Reader(bool threaded);
    ~Reader();

    void soon(std::function<void()> job);
    /// Opens it first when it is not ready. It is fed as long as anybody holds it.
    void keepFed(std::shared_ptr<Source> source);
    /// Without a thread: before a piece of time passes.
    void feedAll();
    /// While nothing plays there is nothing to feed, and the thread sleeps.
    void setResting(bool resting);

private:
    void work();
    /// Whether anyone is still hungry.
    bool feedOnce();

    const bool _threaded;
    std::mutex _mutex;
    std::condition_variable _news;
    std::deque<std::function<void()>> _jobs;
    bool _resting = false, _ending = false;

    // The thread's own.
    std::vector<std::weak_ptr<Source>> _sources;
    std::thread _thread;
};

} // namespace audio
