#pragma once

#include "network/http/AsyncURLRequest.h"

#include <string>
#include <tuple>
#include <vector>

namespace zu {

struct QueueItem {
    QueueItem() = default;
    QueueItem(std::string method, std::string url, std::string body)
        : QueueItem(0, std::move(method), std::move(url), std::move(body))
    {
    }
    QueueItem(int tag, std::string method, std::string url, std::string body)
        : tag(tag), method(std::move(method)), url(std::move(url)), body(std::move(body))
    {
    }

    bool operator==(const QueueItem& other) const
    {
        return std::tie(tag, method, url, body) == std::tie(other.tag, other.method, other.url, other.body);
    }

    template <class Archive>
    void serialize(Archive& archive, unsigned /*version*/)
    {
        archive& tag& method& url& body;
    }

    int tag = 0;
    std::string method, url, body;
};

/// Requests that failed and are to be sent again, also after a restart.
///
/// Every change goes to "queue.dat" in the writable folder, a text archive of the list of items, without keeping the
/// caller waiting. Requests to the account service are never taken, because their URLs hold the password. GL thread
/// only.
///
/// Offered to other books; the sample book doesn't use it.
class Queue {
public:
    static Queue* shared();

    size_t getSize() const { return items.size(); }
    /// Appends a copy whose tag is its position, unless an item equal to the given one is stored.
    void add(const QueueItem& item);
    void remove(const QueueItem& item);
    /// Removes and returns the first item. The queue must not be empty.
    QueueItem get();
    void clear();
    /// Logs the items without their queries and bodies.
    void print() const;

    /// Sends every item that is not under way already. An item stays in the file until the server has taken it or
    /// refused it for good, so none is lost when the program is killed meanwhile.
    void processQueue();

    void load();
    void save() const;

private:
    struct Attempt {
        QueueItem item;
        pelio2d::Ref<AsyncURLRequest> request;
    };

    Queue() { load(); }
    std::vector<Attempt>::iterator findAttempt(const QueueItem& item);
    void finishAttempt(const QueueItem& item, long code);

    std::vector<QueueItem> items;
    std::vector<Attempt> attempts;
};

} // namespace zu
