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

    /// Runs the job on the thread.
    void post(std::function<void()> job);
    /// Opens it first when it is not ready, and decodes ahead as long as anybody holds it.
    void keepBuffered(std::shared_ptr<Source> source);
    /// Without a thread: fills all buffers, before the mixer's time is stepped.
    void feedAll();
    /// While nothing plays there is nothing to feed, and the thread sleeps.
    void setIdle(bool idle);

private:
    void work();
    /// Whether anyone is still hasRoom.
    bool feedOnce();

    const bool _threaded;
    std::mutex _mutex;
    std::condition_variable _wake;
    std::deque<std::function<void()>> _jobs;
    bool _idle = false, _ending = false;

    // The thread's own.
    std::vector<std::weak_ptr<Source>> _sources;
    std::thread _thread;
};

} // namespace audio
