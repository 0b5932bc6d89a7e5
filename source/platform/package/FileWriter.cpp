#include "platform/package/FileWriter.h"

#include "platform/package/Files.h"

#include <condition_variable>
#include <deque>
#include <mutex>
#include <thread>

namespace pelio2d {
namespace {

/// Never destroyed, so that the process may end while it waits.
class Worker {
public:
    static Worker& shared()
    {
        static auto& worker = *new Worker;
        return worker;
    }

    void add(const std::string& path, std::string bytes)
    {
        const std::lock_guard lock(mutex);
        // Only the last one: what was written later must not be on the disk before what was written earlier.
        if (waiting.empty() || waiting.back().path != path)
            waiting.push_back({path, {}});
        waiting.back().bytes = std::move(bytes);
        changed.notify_all();
    }

    void finish()
    {
        std::unique_lock lock(mutex);
        changed.wait(lock, [this] { return waiting.empty() && !isWriting; });
    }

private:
    struct File {
        std::string path, bytes;
    };

    Worker()
    {
        std::thread([this] { work(); }).detach();
    }

    [[noreturn]] void work()
    {
        constexpr int ownerOnly = 0600;
        std::unique_lock lock(mutex);
        for (;;) {
            changed.wait(lock, [this] { return !waiting.empty(); });
            const File file = std::move(waiting.front());
            waiting.pop_front();
            isWriting = true;
            lock.unlock();
            replaceFile(file.path, file.bytes, ownerOnly);
            lock.lock();
            isWriting = false;
            changed.notify_all();
        }
    }

    std::mutex mutex;
    std::condition_variable changed;
    std::deque<File> waiting;
    bool isWriting = false;
};

} // namespace

void FileWriter::replace(const std::string& absolutePath, std::string bytes)
{
    Worker::shared().add(absolutePath, std::move(bytes));
}

void FileWriter::finish()
{
    Worker::shared().finish();
}

} // namespace pelio2d
