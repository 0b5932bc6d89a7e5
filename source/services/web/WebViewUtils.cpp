/*
 * Translates between page addresses and the book's data, and decides which addresses a web view
 * may load. Incoming addresses are split into a command and decoded parameters; outgoing values
 * are wrapped in nested JSON objects, with `quote` escaping each string. The host names come from
 * the package's settings and are read again at each check.
 */
#include "services/web/WebViewUtils.h"

#include "network/http/Addresses.h"
#include "platform/browser/BrowserProcess.h"
#include "platform/package/Log.h"

#include <algorithm>
#include <cstdio>

namespace zu {

using pelio2d::logLine;
using std::string;

namespace {

bool startsWith(const string& text, const string& prefix)
{
    // A text shorter than the prefix compares as different.
    return text.compare(0, prefix.size(), prefix) == 0;
}

/// One escape after the other, each over the whole text: "%2526" becomes "&".
string decode(string text, std::initializer_list<std::pair<const char*, char>> escapes)
{
    for (const auto& [escape, character] : escapes) {
        string decoded;
        size_t from = 0;
        // Steps over three characters, so each escape must be that long. The order of the list
        // matters: with "%20" before "%25", "%2520" ends as "%20" and not as a space.
        for (size_t at; (at = text.find(escape, from)) != text.npos; from = at + 3)
            decoded.append(text, from, at - from) += character;
        text = decoded.append(text, from);
    }
    return text;
}

void addPair(const string& pair, WebViewUtils::Parameters& parameters)
{
    const size_t equals = pair.find('=');
    // Only the first "=" separates, so "url=a=b" has the value "a=b". A pair without one, such as
    // "flag", is its own key and value.
    const string value = equals == pair.npos ? pair : pair.substr(equals + 1);
    parameters.emplace(decode(pair.substr(0, equals), {{"%20", ' '}, {"%25", '%'}}),
                       decode(value, {{"%20", ' '}, {"%25", '%'}, {"%3F", '?'}, {"%26", '&'}}));
}

} // namespace

void WebViewUtils::allowHostsOfPackage()
{
    const pelio2d::Value addresses = Addresses::all();
    std::vector<string> hosts{addresses["videoHost"].asText()};
    for (size_t index = 0; index < addresses["webHosts"].size(); ++index)
        hosts.push_back(addresses["webHosts"][index].asText());
    // A setting that is missing or empty must not become a host. The assignment below replaces the
    // browser's whole list.
    hosts.erase(std::remove(hosts.begin(), hosts.end(), ""), hosts.end());
    pelio2d::browser::BrowserProcess::settings().hosts = hosts;
}

bool WebViewUtils::isLocalOrVideo(const string& address)
{
    if (startsWith(address, "file://") || startsWith(address, "about:blank"))
        return true;
    const string host = Addresses::all()["videoHost"].asText();
    return !host.empty() &&
           (startsWith(address, "https://" + host + "/embed") || startsWith(address, "http://" + host + "/embed"));
}

bool WebViewUtils::webviewWhiteList(pelio2d::WebView*, const string& address)
{
    logLine("[WEBVIEW] shouldLoad %s", address.c_str());
    const bool isListed = isLocalOrVideo(address) || startsWith(address, "mailto:");
    logLine("[WEBVIEW] shouldLoad %s", isListed ? "true" : "false");
    return isListed;
}

void WebViewUtils::getUrlAndParams(const string& address, string& command, Parameters& parameters)
{
    const size_t mark = address.find('?');
    command = address.substr(0, mark);
    if (mark == address.npos)
        return;
    size_t start = mark + 1;
    // Splitting comes before decoding, so "url=a%26b&type=store" gives "a&b" and "store". An
    // address that ends in "?" still adds one empty pair, but a "&" at the very end adds none.
    do {
        const size_t end = std::min(address.find('&', start), address.size());
        addPair(address.substr(start, end - start), parameters);
        start = end + 1;
    } while (start < address.size());
}

string WebViewUtils::createJSON(const string& key, const string& value, bool quoted)
{
    string opening, closing;
    // Each part of the key opens one object: "app.language" with "en" gives { "app" : { "language"
    // : "en" } }. The `<=` lets an empty key still make one level, under an empty name.
    for (size_t start = 0; start <= key.size();) {
        const size_t end = std::min(key.find('.', start), key.size());
        opening += "{ " + quote(key.substr(start, end - start)) + " : ";
        closing += " }";
        start = end + 1;
    }
    return opening + (quoted ? quote(value) : value) + closing;
}

string WebViewUtils::createJSON(const string& key, const std::vector<string>& items)
{
    string list;
    // Even an empty item adds two quotation marks, so the list is empty only before the first
    // item.
    for (const string& item : items)
        list += (list.empty() ? "" : ", ") + quote(item);
    return createJSON(key, "[ " + list + " ]", false);
}

string WebViewUtils::createJSON(const string& key, const Parameters& members)
{
    string list;
    for (const auto& [name, value] : members)
        list += (list.empty() ? "" : ", ") + quote(name) + " : " + quote(value);
    return createJSON(key, "{ " + list + " }", false);
}

string WebViewUtils::quote(const string& text, char mark)
{
    string literal(1, mark);
    for (const char byte : text) {
        if (static_cast<unsigned char>(byte) < ' ') {
            char escape[7];
            std::snprintf(escape, sizeof escape, "\\u%04x", static_cast<unsigned char>(byte));
            literal += escape;
            continue;
        }
        if (byte == mark || byte == '\\')
            literal += '\\';
        literal += byte;
    }
    return literal + mark;
}

string WebViewUtils::getPrettySectionName(const string& section)
{
    static const Parameters names{{"more-games", "More Games"},
                                  {"for-parents", "About Game"},
                                  {"contact", "Contact"},
                                  {"selected-game", "More Games - Selected Game"}};
    const auto found = names.find(section);
    // An unknown section keeps its raw name.
    return found == names.end() ? section : found->second;
}

} // namespace zu
