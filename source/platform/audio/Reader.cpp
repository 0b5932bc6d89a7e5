/*
 * Opens files and keeps streams filled, on a thread of its own or, without one, within the calls
 * themselves. Jobs from post wait in a queue for work, which runs one at a time and feeds all
 * sources once in between; keepBuffered is such a job and adds a source. With a thread, _sources
 * belongs to it alone and needs no lock, while _jobs, _idle and _ending are shared and stay under
 * _mutex.
 */
#include "platform/audio/Reader.h"

#include <algorithm>
#include <chrono>

namespace audio {

Reader::Reader(bool threaded) : _threaded(threaded)
{
    if (threaded)
        _thread = std::thread([this] { work(); });
}

Reader::~Reader()
{
    {
        const std::lock_guard lock(_mutex);
        // A job that is running is finished, those still in the queue are dropped.
        _ending = true;
    }
    _wake.notify_one();
    if (_threaded)
        _thread.join();
}

void Reader::post(std::function<void()> job)
{
    if (!_threaded)
        return job();
    {
        const std::lock_guard lock(_mutex);
        _jobs.push_back(std::move(job));
    }
    _wake.notify_one();
}

void Reader::keepBuffered(std::shared_ptr<Source> source)
{
    post([this, source = std::move(source)] {
        if (!source->isReady())
            source->open();
        _sources.push_back(source);
        while (!_threaded && feedOnce())
            ;
    });
}

void Reader::feedAll()
{
    while (!_threaded && feedOnce())
        ;
}

void Reader::setIdle(bool idle)
{
    {
        const std::lock_guard lock(_mutex);
        _idle = idle;
    }
    _wake.notify_one();
}

void Reader::work()
{
    // A stream holds half a second.
    constexpr std::chrono::milliseconds pause(20);

    std::unique_lock lock(_mutex);
    while (!_ending) {
        std::function<void()> job;
        if (!_jobs.empty()) {
            job = std::move(_jobs.front());
            _jobs.pop_front();
        }
        const bool idle = _idle;
        // Files are opened and read without the lock, so post and setIdle need not wait for them.
        lock.unlock();
        // Never long without feeding, however many files are waiting to be opened.
        if (job)
            job();
        // Lets go of what the job holds now, and not only after a wait that may be long.
        job = nullptr;
        const bool busy = !idle && feedOnce();
        lock.lock();
        const auto news = [this] { return _ending || !_jobs.empty(); };
        if (busy || news())
            continue;
        // With sources to feed, it looks at them again after 20 ms at the latest. With none, or
        // when idle, it sleeps until it is woken.
        if (_sources.empty() || _idle)
            _wake.wait(lock, [&] { return news() || (!_idle && !_sources.empty()); });
        else
            _wake.wait_for(lock, pause, news);
    }
}

bool Reader::feedOnce()
{
    bool hasRoom = false;
    // The test does the feeding as well. remove_if calls it exactly once for each source, so each
    // gets one turn in a pass, and a source that nobody holds any more counts as finished.
    const auto isDone = [&hasRoom](const std::weak_ptr<Source>& weak) {
        const auto source = weak.lock();
        const auto buffer = source ? source->feed() : Source::Buffer::Finished;
        hasRoom |= buffer == Source::Buffer::HasRoom;
        return buffer == Source::Buffer::Finished;
    };
    _sources.erase(std::remove_if(_sources.begin(), _sources.end(), isDone), _sources.end());
    // True asks for another pass, because at least one source can take more.
    return hasRoom;
}

} // namespace audio
