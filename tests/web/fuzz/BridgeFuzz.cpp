#include "device/VXWebView.h"
#include "services/web/WebViewUtils.h"

#include <cstdlib>
#include <rapidjson/document.h>

/// Any bytes as an address of a page, and as a text that must come out of its JSON unchanged.
extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size)
{
    const std::string text(reinterpret_cast<const char*>(data), size);
    std::string command;
    zu::WebViewUtils::Parameters parameters;
    zu::WebViewUtils::getUrlAndParams(text, command, parameters);
    VXWebView::getHost(text);
    VXWebView::getParams(text);

    rapidjson::Document document;
    if (document.Parse(zu::WebViewUtils::createJSON("key", text, true).c_str()).HasParseError() ||
        std::string(document["key"].GetString(), document["key"].GetStringLength()) != text)
        std::abort();
    return 0;
}
