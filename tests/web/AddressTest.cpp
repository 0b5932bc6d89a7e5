/*
 * Runs tables of awkward input through the bridge's text helpers: splitting addresses, writing
 * JSON and matching the white list. The last test instead sends addresses by handle through
 * PageMessages to live VXWebView objects, where removal and init reach beyond the object they are
 * called on.
 */
#include "device/PageMessages.h"
#include "device/VXWebView.h"
#include "platform/engine/base/WeakRef.h"
#include "services/web/WebViewUtils.h"
#include "support/TempPackage.h"

#include <gmock/gmock.h>

namespace zu {
namespace {

using pelio2d::Ref;
using std::string;
using Parameters = WebViewUtils::Parameters;

TEST(BridgeAddress, splitsIntoCommandAndParameters)
{
    // A part without "=" is its own value, and the first of two equal keys wins. Escapes are
    // replaced one kind after another, not in one pass: %2526 becomes %26 and then &, while %2520
    // stops at %20 and %41 stays as it is.
    const std::pair<string, Parameters> cases[] = {
        {"", {}},
        {"?", {{"", ""}}},
        {"?url=a%20b&type=store&", {{"url", "a b"}, {"type", "store"}}},
        {"?&flag", {{"", ""}, {"flag", "flag"}}},
        {"?a=1=2&a=3", {{"a", "1=2"}}},
        {"?v=%2526%3F%41+%2520", {{"v", "&?%41+%20"}}},
        {"?%3F%20=%", {{"%3F ", "%"}}},
    };
    for (const auto& [query, expected] : cases) {
        string command;
        Parameters parameters;
        WebViewUtils::getUrlAndParams("kavo://openUrl" + query, command, parameters);
        EXPECT_EQ(command, "kavo://openUrl");
        EXPECT_EQ(parameters, expected) << query;
    }
}

TEST(BridgeJson, keepsItsSpacingAndEscapesTexts)
{
    using List = std::vector<string>;
    // A dot in the key nests the value, and the flag chooses between quoted text and a raw value
    // such as true. Maps come out in key order, so the quote precedes y.
    const std::pair<string, string> cases[] = {
        {WebViewUtils::createJSON("a.b", "more-games", true), R"({ "a" : { "b" : "more-games" } })"},
        {WebViewUtils::createJSON("a.", "true", false), R"({ "a" : { "" : true } })"},
        {WebViewUtils::createJSON("a", "\"\\\n'/", true), R"({ "a" : "\"\\\u000a'/" })"},
        {WebViewUtils::createJSON("a", List{}), R"({ "a" : [  ] })"},
        {WebViewUtils::createJSON("a", List{"x", "\""}), R"({ "a" : [ "x", "\"" ] })"},
        {WebViewUtils::createJSON("a", Parameters{}), R"({ "a" : {  } })"},
        {WebViewUtils::createJSON("a", Parameters{{"y", "\\"}, {"\"", "1"}}),
         R"({ "a" : { "\"" : "1", "y" : "\\" } })"},
    };
    for (const auto& [json, expected] : cases)
        EXPECT_EQ(json, expected);
}

TEST(WhiteList, testsPrefixesOnly)
{
    const support::TempPackage files(BOOK_TEST_OUTPUT);
    files.put("zuother/addresses.plist",
              "<plist><dict><key>videoHost</key><string>video.example</string></dict></plist>");
    for (const char* address :
         {"file:///a", "about:blank", "mailto:a", "https://video.example/embed/1", "http://video.example/embed"})
        EXPECT_TRUE(WebViewUtils::webviewWhiteList(nullptr, address)) << address;
    for (const char* address : {"", "FILE:///a", "kavo://close", "javascript:1", "https://video.example/watch",
                                "https://video.example.org/embed", "https://other.example/?file://about:blank"})
        EXPECT_FALSE(WebViewUtils::webviewWhiteList(nullptr, address)) << address;
    EXPECT_FALSE(WebViewUtils::isLocalOrVideo("mailto:a"));
}

TEST(NamedCallbacks, splitTheirAddressWithoutDecoding)
{
    // Empty pieces are dropped, so vol==1 still gives 1, but x=1=2 has three pieces and is left
    // out, as is bare. The name ends at the slash, not at a question mark.
    const std::tuple<string, string, Parameters> cases[] = {
        {"x://close", "close", {}},
        {"x://play/?file=a%20&&vol==1&vol=2&x=1=2&bare", "play", {{"file", "a%20"}, {"vol", "1"}}},
        {"x://play?file=a", "play?file=a", {{"file", "a"}}},
        {"__close", "", {}},
        {"x:", "", {}},
        {"", "", {}},
    };
    for (const auto& [address, name, parameters] : cases) {
        EXPECT_EQ(VXWebView::getHost(address), name) << address;
        EXPECT_EQ(VXWebView::getParams(address), parameters) << address;
    }
}

TEST(NamedCallbacks, stopAtRemovalAndMayDestroyTheirBridge)
{
    // Handles count up by one, so bridge, made next, gets the one after the empty handler's.
    const int64_t handle = PageMessages::add({}) + 1;
    auto bridge = Ref<VXWebView>::adopt(new VXWebView), other = Ref<VXWebView>::adopt(new VXWebView);
    string heard;
    // Gives up the bridge and then reads the captured word, so the running function must outlive
    // the object it was added to.
    bridge->addCallback("close", [&, word = string("first")](VXWebView*, Parameters) {
        bridge = nullptr;
        heard += word;
    });
    bridge->addCallback("close", [&](VXWebView*, Parameters) { heard += "second"; });

    // Removal through other also silences bridge, and init through other lets its messages pass
    // again.
    other->removeWebView();
    PageMessages::deliver(handle, "x://close");
    EXPECT_EQ(heard, "");
    other->init();
    PageMessages::deliver(handle, "x://close");
    PageMessages::deliver(handle, "x://close");
    EXPECT_EQ(heard, "first");
}

} // namespace
} // namespace zu
