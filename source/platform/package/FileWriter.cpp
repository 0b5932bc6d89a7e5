#include "platform/package/FileWriter.h"

#include "platform/package/Files.h"

#include <algorithm>
#include <chrono>
#include <condition_variable>
#include <deque>
#include <iterator>
#include <mutex>
#include <thread>

namespace pelio2d {
namespace {

struct File {
    std::string path;
    /// False when the disk refuses.
    std::function<bool()> write;
};

/// Never destroyed, so that the process may end while it waits.
class Worker {
public:
    static Worker& shared()
    {
        static auto& worker = *new Worker;
        return worker;
    }

    void add(File file)
    {
        const std::lock_guard lock(mutex);
        tryAgain();
        // Only the last one: what was written later must not be on the disk before what was written earlier.
        if (!waiting.empty() && waiting.back().path == file.path)
            waiting.pop_back();
        waiting.push_back(std::move(file));
        changed.notify_all();
    }

    void finish()
    {
        std::unique_lock lock(mutex);
        tryAgain();
        changed.notify_all();
        changed.wait(lock, [this] { return waiting.empty() && !isWriting; });
    }

private:
    Worker()
    {
        std::thread([this] { work(); }).detach();
    }

    [[noreturn]] void work()
    {
        std::unique_lock lock(mutex);
        for (;;) {
            awaitFile(lock);
            const File file = std::move(waiting.front());
            waiting.pop_front();
            isWriting = true;
            lock.unlock();
            const bool written = file.write();
            lock.lock();
            isWriting = false;
            const auto isNewer = [&](const File& other) { return other.path == file.path; };
            if (!written && std::none_of(waiting.begin(), waiting.end(), isNewer))
                refused.push_back(file);
            changed.notify_all();
        }
    }

    void awaitFile(std::unique_lock<std::mutex>& lock)
    {
        constexpr std::chrono::seconds pause(2);
        const auto isWaiting = [this] { return !waiting.empty(); };
        if (!refused.empty() && !changed.wait_for(lock, pause, isWaiting))
            tryAgain();
        changed.wait(lock, isWaiting);
    }

    /// They are the earlier ones, so they come first.
    void tryAgain()
    {
        waiting.insert(waiting.begin(), std::make_move_iterator(refused.begin()),
                       std::make_move_iterator(refused.end()));
        refused.clear();
    }

    std::mutex mutex;
    std::condition_variable changed;
    std::deque<File> waiting;
    /// One for each path, and none that waits in a newer version: it would be written over that one later.
    std::deque<File> refused;
    bool isWriting = false;
};

} // namespace

void FileWriter::replace(const std::string& absolutePath, std::string bytes)
{
    constexpr int ownerOnly = 0600;
    run(absolutePath, [=, bytes = std::move(bytes)] { return replaceFile(absolutePath, bytes, ownerOnly); });
}

void FileWriter::run(const std::string& file, std::function<bool()> write)
{
    Worker::shared().add({file, std::move(write)});
}

void FileWriter::finish()
{
    Worker::shared().finish();
}

} // namespace pelio2d
