#pragma once

#include "platform/engine/base/WeakRef.h"

#include <atomic>
#include <functional>
#include <memory>
#include <string>

namespace boost {
class thread;
}

namespace zu {

/// One HTTP request on a worker thread of its own, whose result is polled once a frame on the GL thread.
///
/// The callback is called for status 200 only, and once. Other results are logged and, on request, kept in the `Queue`.
/// Unlike other objects a new request is not in the autorelease pool: its creator holds the one reference, and cancels
/// the request by releasing it. GL thread only.
///
/// Offered to other books; the sample book uses only its `Thread`.
class AsyncURLRequest : public pelio2d::Object {
public:
    using Selector = void (pelio2d::Object::*)(AsyncURLRequest* request, std::string body, int tag, long code);
    using Callback = std::function<void(AsyncURLRequest* request, std::string body, int tag, long code)>;

    /// A Boost thread that is interrupted and joined at destruction.
    class Thread {
    public:
        explicit Thread(std::function<void()> function);
        ~Thread();

    private:
        std::unique_ptr<boost::thread> thread;
    };

    /// A GET that is never queued. The target is not retained, and not called once it is gone.
    static AsyncURLRequest* create(pelio2d::Object* target, Selector selector, const std::string& url, int tag);
    /// The body is sent as JSON.
    static AsyncURLRequest* create(Callback callback, const std::string& url, int tag, const std::string& method,
                                   const std::string& body, bool queueOnFailure);
    ~AsyncURLRequest() override;

    bool init(pelio2d::Object* target, Selector selector, const std::string& url, int tag);
    bool init(Callback callback, const std::string& url, int tag, const std::string& method, const std::string& body,
              bool queueOnFailure);

    void update(float seconds);
    /// Queues the request if that was asked for and another attempt may succeed.
    void error(long code, const std::string& response);

    /// Cancels every request that is under way and joins its worker. For the end of the program.
    static void stopAll();

private:
    friend class Queue;

    static constexpr long pending = -1;
    static constexpr long noAnswer = 0;
    static bool isWorthRetrying(long code) { return code == noAnswer || code == 403 || code == 500; }

    void updateThreadGET();
    void updateThreadMethod();
    template <class Exchange>
    void publish(Exchange exchange);
    void stop();

    Callback callback;
    /// Told every code, after the callback.
    std::function<void(long code)> onFinished;
    int tag = 0;
    std::string url, method, body;
    bool queueOnFailure = false;

    /// The worker's until it has published the code.
    std::string response;
    std::atomic<long> code{pending};
    std::unique_ptr<Thread> worker;
};

} // namespace zu
