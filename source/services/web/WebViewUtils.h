#pragma once

#include <map>
#include <string>
#include <vector>

namespace pelio2d {
class WebView;
}

namespace zu {

/// The stateless half of the bridge between the book and its web pages.
///
/// A page calls the book by navigating to "kavo://command?key=value&...". The book answers with a script call whose
/// argument is JSON: one value under a dotted key, so that "app.language" becomes { "app" : { "language" : "en" } }.
class WebViewUtils {
public:
    using Parameters = std::map<std::string, std::string>;
    static constexpr auto scheme = "kavo";

    /// Tells the browser which hosts the package's settings allow: "videoHost" and the list "webHosts".
    static void allowHostsOfPackage();
    /// A local file, an embedded video of the video site, or the blank page.
    static bool isLocalOrVideo(const std::string& address);
    /// Those, and "mailto:". Bridge addresses are not loaded, so they are not on the list.
    static bool webviewWhiteList(pelio2d::WebView* view, const std::string& address);

    /// Adds to the parameters; a key keeps its first value. Pages rely on only "%20" and "%25" being decoded, and in
    /// values also "%3F" and "%26".
    static void getUrlAndParams(const std::string& address, std::string& command, Parameters& parameters);

    /// A quoted value is escaped. Any other must be JSON already.
    static std::string createJSON(const std::string& key, const std::string& value, bool quoted);
    static std::string createJSON(const std::string& key, const std::vector<std::string>& items);
    static std::string createJSON(const std::string& key, const Parameters& members);
    /// A string literal of JavaScript; between double quotes also one of JSON.
    static std::string quote(const std::string& text, char mark = '"');

    /// The name of a page section in analytics.
    static std::string getPrettySectionName(const std::string& section);
};

} // namespace zu
