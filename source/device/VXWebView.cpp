/*
 * Sends the book's requests to the Java web view and turns addresses that the page navigates to
 * into callbacks. A message comes from PageMessages by handle to receive, which splits the address
 * into a name and parameters, and _callCallback looks the name up. The flag isRemoved is shared by
 * all objects: removeWebView sets it, init clears it, and messages are dropped in between.
 */
#include "device/VXWebView.h"

#include "device/JavaClass.h"
#include "device/NativeBridge.h"
#include "device/PageMessages.h"
#include "platform/engine/base/WeakRef.h"
#include "platform/package/Log.h"

#include <boost/algorithm/string/split.hpp>
#include <vector>

using namespace pelio2d;

namespace {

constexpr auto logTag = "API JNI";

template <class... Arguments>
void callJava(const char* method, const Arguments&... arguments)
{
    zu::JavaClass{zu::kJNIPakageName}.call(method, arguments...);
}

/// Adjacent separators count as one.
std::vector<std::string> split(const std::string& text, char separator)
{
    std::vector<std::string> parts;
    boost::split(
        parts, text, [separator](char byte) { return byte == separator; }, boost::token_compress_on);
    return parts;
}

} // namespace

// handle is initialised before callbacks, but add only stores the receiver, so nothing runs on the
// half-built object.
VXWebView::VXWebView()
    : handle(zu::PageMessages::add(whileAlive(this, [this](const std::string& url) { receive(url); })))
{
}

VXWebView::~VXWebView()
{
    zu::PageMessages::remove(handle);
}

bool VXWebView::init()
{
    isRemoved = false;
    return true;
}

void VXWebView::showWebView(float x, float y, float width, float height)
{
    showWebViewWithURL("", x, y, width, height);
}

void VXWebView::showWebViewWithURL(const char* url, float x, float y, float width, float height)
{
    // Fractions are cut off: 10.9 becomes 10.
    callJava("displayWebview", int32_t(x), int32_t(y), int32_t(width), int32_t(height));
    callJava("updateUrl", url);
}

void VXWebView::showWebViewWithFile(const char* path, float x, float y, float width, float height)
{
    showWebView(x, y, width, height);
    loadFromFile(path);
}

void VXWebView::updateURL(const char* url)
{
    logTagged(LogPriority::Debug, logTag, "updateURL:%s", url);
    callJava("updateUrl", url);
}

void VXWebView::loadFromFile(const char* path)
{
    logTagged(LogPriority::Debug, logTag, "loadFromFile:%s", path);
    callJava("loadHtmlFromFile", path, handle);
}

void VXWebView::removeWebView()
{
    logTagged(LogPriority::Debug, logTag, "removeWebview");
    // Set before Java is called, so a message that arrives while the view closes is dropped
    // already.
    isRemoved = true;
    callJava("removeWebview");
}

void VXWebView::call(const std::string& function, const Parameters& parameters)
{
    callJava("callJsOnWebview", function, parameters, handle);
}

std::string VXWebView::getHost(const std::string& url)
{
    const size_t colon = url.find(':');
    if (colon == url.npos || colon + 3 > url.size())
        return {};
    const std::string rest = url.substr(colon + 3);
    return rest.substr(0, rest.find('/'));
}

VXWebView::Parameters VXWebView::getParams(const std::string& url)
{
    const size_t mark = url.find('?');
    Parameters parameters;
    // Without a question mark the whole text is searched. "a=1&b&c=" gives a as "1" and c as an
    // empty text; b has no value and is skipped, as is "a=b=c", which splits into three.
    for (const std::string& piece : split(mark == url.npos ? url : url.substr(mark + 1), '&'))
        if (const auto parts = split(piece, '='); parts.size() == 2)
            parameters.emplace(parts[0], parts[1]);
    return parameters;
}

void VXWebView::receive(const std::string& url)
{
    if (isRemoved)
        return;
    logTagged(LogPriority::Debug, logTag, "JNIEXPORT_callbackJS: _callCallback");
    _callCallback(getHost(url), getParams(url));
}

void VXWebView::_callCallback(const std::string& name, const Parameters& parameters)
{
    if (isRemoved)
        return;
    logTagged(LogPriority::Debug, logTag, "_callCallback:%s", name.c_str());
    const auto found = callbacks.find(name);
    if (found == callbacks.end())
        return logTagged(LogPriority::Warning, logTag, "_callCallback with name %s not registered.", name.c_str());
    logLine("Callback with name %s", name.c_str());
    // Holds the object until the callback returns; otherwise a release inside it could destroy the
    // map and with it the function that is running.
    const Ref<VXWebView> alive(this);
    if (found->second)
        found->second(this, parameters);
}
