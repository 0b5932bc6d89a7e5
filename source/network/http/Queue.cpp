#include "network/http/Queue.h"

#include "network/http/Addresses.h"
#include "network/http/ArchiveFile.h"
#include "platform/engine/base/Callback.h"

#include <boost/serialization/string.hpp>
#include <boost/serialization/vector.hpp>

#include <algorithm>

namespace zu {
namespace {

std::string filePath()
{
    return pelio2d::Files::writableFolder() + "queue.dat";
}

bool isAccountRequest(const std::string& url)
{
    const std::string service = Addresses::all()["accounts"].asText();
    return !service.empty() && url.compare(0, service.size(), service) == 0;
}

} // namespace

Queue* Queue::shared()
{
    static auto* queue = new Queue;
    return queue;
}

void Queue::add(const QueueItem& item)
{
    if (isAccountRequest(item.url))
        return pelio2d::logWarning("queue: requests to the account service are not stored");
    if (std::find(items.begin(), items.end(), item) != items.end())
        return;
    items.push_back(QueueItem(int(items.size()), item.method, item.url, item.body));
    save();
}

void Queue::remove(const QueueItem& item)
{
    items.erase(std::remove(items.begin(), items.end(), item), items.end());
    save();
}

QueueItem Queue::get()
{
    if (!PELIO_CHECK(!items.empty()))
        return {};
    QueueItem first = std::move(items.front());
    items.erase(items.begin());
    save();
    return first;
}

void Queue::clear()
{
    items.clear();
    save();
}

void Queue::print() const
{
    for (const QueueItem& item : items)
        pelio2d::logLine("queue: %d, %s, %s, (%zu bytes)", item.tag, item.method.c_str(),
                         item.url.substr(0, item.url.find('?')).c_str(), item.body.size());
}

void Queue::processQueue()
{
    for (const QueueItem& item : items) {
        if (findAttempt(item) != attempts.end())
            continue;
        const auto request = pelio2d::Ref<AsyncURLRequest>::adopt(
            AsyncURLRequest::create(nullptr, item.url, item.tag, item.method, item.body, false));
        request->onFinished = [this, item](long code) { finishAttempt(item, code); };
        attempts.push_back({item, request});
    }
}

std::vector<Queue::Attempt>::iterator Queue::findAttempt(const QueueItem& item)
{
    return std::find_if(attempts.begin(), attempts.end(), [&](const Attempt& attempt) { return attempt.item == item; });
}

void Queue::finishAttempt(const QueueItem& item, long code)
{
    attempts.erase(findAttempt(item));
    if (!AsyncURLRequest::isWorthRetrying(code))
        remove(item);
}

void Queue::load()
{
    items = loadArchive<std::vector<QueueItem>>(filePath());
}

void Queue::save() const
{
    saveArchiveLater(filePath(), items);
}

} // namespace zu
