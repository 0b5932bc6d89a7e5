#pragma once

#include <cstdint>
#include <functional>
#include <string>

namespace zu {

/// Routes a web page's messages from Java to the web view that shows the page.
///
/// Java knows a web view by a number. A message that arrives after its web view has gone is dropped; a pointer in
/// its place would lead into freed memory. GL thread.
class PageMessages {
public:
    using Receiver = std::function<void(const std::string& address)>;

    /// Never 0, and never used again.
    static int64_t add(Receiver receiver);
    static void remove(int64_t webView);
    static void deliver(int64_t webView, const std::string& address);
};

} // namespace zu
