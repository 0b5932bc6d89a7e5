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
        _ending = true;
    }
    _news.notify_one();
    if (_threaded)
        _thread.join();
}

void Reader::soon(std::function<void()> job)
{
    if (!_threaded)
        return job();
    {
        const std::lock_guard lock(_mutex);
        _jobs.push_back(std::move(job));
    }
    _news.notify_one();
}

void Reader::keepFed(std::shared_ptr<Source> source)
{
    soon([this, source = std::move(source)] {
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

void Reader::setResting(bool resting)
{
    {
        const std::lock_guard lock(_mutex);
        _resting = resting;
    }
    _news.notify_one();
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
        const bool resting = _resting;
        lock.unlock();
        // Never long without feeding, however many files are waiting to be opened.
        if (job)
            job();
        job = nullptr;
        const bool busy = !resting && feedOnce();
        lock.lock();
        const auto news = [this] { return _ending || !_jobs.empty(); };
        if (busy || news())
            continue;
        if (_sources.empty() || _resting)
            _news.wait(lock, [&] { return news() || (!_resting && !_sources.empty()); });
        else
            _news.wait_for(lock, pause, news);
    }
}

bool Reader::feedOnce()
{
    bool hungry = false;
    const auto isDone = [&hungry](const std::weak_ptr<Source>& weak) {
        const auto source = weak.lock();
        const auto hunger = source ? source->feed() : Source::Hunger::None;
        hungry |= hunger == Source::Hunger::More;
        return hunger == Source::Hunger::None;
    };
    _sources.erase(std::remove_if(_sources.begin(), _sources.end(), isDone), _sources.end());
    return hungry;
}

} // namespace audio
