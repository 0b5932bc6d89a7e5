#include "network/http/AsyncURLRequest.h"

#include "network/http/HttpClient.h"
#include "network/http/Queue.h"
#include "platform/engine/base/Director.h"
#include "platform/engine/base/Scheduler.h"
#include "platform/package/Log.h"

#include <boost/thread/thread_only.hpp>

#include <set>

namespace zu {

using httpclient::HttpClient;
using httpclient::Method;
using pelio2d::logLine;
using pelio2d::logWarning;

namespace {

constexpr unsigned maxLine = 65536;
constexpr size_t maxResponseBytes = 64 << 20;
constexpr int getSeconds = 5, otherSeconds = 20;

std::set<AsyncURLRequest*>& underWay()
{
    static auto* requests = new std::set<AsyncURLRequest*>;
    return *requests;
}

} // namespace

AsyncURLRequest::Thread::Thread(std::function<void()> function)
    : thread(std::make_unique<boost::thread>(std::move(function)))
{
    logLine("Thread created");
}

AsyncURLRequest::Thread::~Thread()
{
    logLine("Joining thread");
    const boost::this_thread::disable_interruption mustJoin;
    thread->interrupt();
    thread->join();
    logLine("Thread joined");
}

AsyncURLRequest* AsyncURLRequest::create(pelio2d::Object* target, Selector selector, const std::string& url, int tag)
{
    auto request = std::make_unique<AsyncURLRequest>();
    request->init(target, selector, url, tag);
    return request.release();
}

AsyncURLRequest* AsyncURLRequest::create(Callback callback, const std::string& url, int tag, const std::string& method,
                                         const std::string& body, bool queueOnFailure)
{
    auto request = std::make_unique<AsyncURLRequest>();
    request->init(std::move(callback), url, tag, method, body, queueOnFailure);
    return request.release();
}

AsyncURLRequest::~AsyncURLRequest()
{
    stop();
}

bool AsyncURLRequest::init(pelio2d::Object* target, Selector selector, const std::string& url, int tag)
{
    Callback call;
    if (target && selector)
        call = pelio2d::whileAlive(target, [target, selector](auto... result) { (target->*selector)(result...); });
    return init(std::move(call), url, tag, "GET", "", false);
}

bool AsyncURLRequest::init(Callback callback, const std::string& url, int tag, const std::string& method,
                           const std::string& body, bool queueOnFailure)
{
    stop();
    this->callback = std::move(callback);
    this->url = url;
    this->tag = tag;
    this->method = method;
    this->body = body;
    this->queueOnFailure = queueOnFailure;
    response.clear();
    code = pending;

    worker = std::make_unique<Thread>([this] { this->method == "GET" ? updateThreadGET() : updateThreadMethod(); });
    underWay().insert(this);
    // A scheduler that a dialog installs is thrown away with it, and would take the result along.
    pelio2d::Director::shared().services().addUpdate(this, [this](float seconds) { update(seconds); });
    return true;
}

template <class Exchange>
void AsyncURLRequest::publish(Exchange exchange)
{
    long status = noAnswer;
    try {
        status = exchange();
    } catch (const std::exception& failure) {
        boost::this_thread::interruption_point();
        logWarning("Async url request timeout");
        if (method != "GET")
            logWarning("%s", failure.what());
    }
    boost::this_thread::interruption_point();
    code.store(status, std::memory_order_release);
}

void AsyncURLRequest::updateThreadGET()
{
    publish([this] {
        const boost::posix_time::seconds timeout(getSeconds);
        HttpClient client(Method::GET, url, timeout, timeout, timeout, maxLine);
        response = client.readBody(maxResponseBytes);
        return int(client.status());
    });
}

void AsyncURLRequest::updateThreadMethod()
{
    publish([this] {
        const boost::posix_time::seconds timeout(otherSeconds);
        HttpClient client(method, url, timeout, timeout, timeout, maxLine);
        client.headersOut().add("Content-Type", "application/json");
        client << body << std::flush;
        response = client.readBody(maxResponseBytes);
        return int(client.status());
    });
}

void AsyncURLRequest::update(float)
{
    const long result = code.load(std::memory_order_acquire);
    if (result == pending || !worker)
        return;

    const pelio2d::Ref<AsyncURLRequest> keepAlive(this);
    stop();
    const Callback report = std::exchange(callback, nullptr);
    if (result != 200) {
        // A reply may hold personal data.
        const std::string size = response.empty() ? "" : "(" + std::to_string(response.size()) + " bytes)";
        logWarning("error code: %d %s", int(result), size.c_str());
        error(result, response);
    } else if (report) {
        report(this, response, tag, result);
    }
    if (onFinished)
        std::exchange(onFinished, nullptr)(result);
}

void AsyncURLRequest::error(long code, const std::string&)
{
    if (queueOnFailure && isWorthRetrying(code))
        Queue::shared()->add(QueueItem(method, url, body));
}

void AsyncURLRequest::stop()
{
    if (!worker)
        return;
    pelio2d::Director::shared().services().removeAll(this);
    underWay().erase(this);
    worker.reset();
}

void AsyncURLRequest::stopAll()
{
    while (!underWay().empty()) {
        const pelio2d::Ref<AsyncURLRequest> request(*underWay().begin());
        request->stop();
        if (request->onFinished)
            std::exchange(request->onFinished, nullptr)(noAnswer);
    }
}

} // namespace zu
