/*
 * Keeps a map from handles to receivers, in which a web view is entered by add, found by deliver
 * and erased by remove.
 */
#include "device/PageMessages.h"

#include <map>

namespace zu {
namespace {

std::map<int64_t, PageMessages::Receiver>& receivers()
{
    // Never deleted, so a web view destroyed during program exit can still remove itself.
    static auto* instance = new std::map<int64_t, PageMessages::Receiver>;
    return *instance;
}

} // namespace

int64_t PageMessages::add(Receiver receiver)
{
    // Counted up before use: the first handle is 1.
    static int64_t last = 0;
    receivers()[++last] = std::move(receiver);
    return last;
}

void PageMessages::remove(int64_t webView)
{
    receivers().erase(webView);
}

void PageMessages::deliver(int64_t webView, const std::string& address)
{
    const auto found = receivers().find(webView);
    if (found == receivers().end())
        return;
    // The message may close its own web view.
    const Receiver receiver = found->second;
    receiver(address);
}

} // namespace zu
