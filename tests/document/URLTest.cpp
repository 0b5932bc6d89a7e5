#include "document/values/URL.h"
#include "document/Host.h"

#include <gtest/gtest.h>

using namespace Folio::Core;

namespace {

String Parts(const URL& url)
{
    return String(512, "%s|%s|%s|%s|%d|%s|%s|%s|%s", url.GetProtocol().CString(), url.GetLogin().CString(),
                  url.GetPassword().CString(), url.GetHost().CString(), url.GetPort(), url.GetPath().CString(),
                  url.GetFileName().CString(), url.GetExtension().CString(), url.GetQueryString().CString());
}

TEST(URL, SplitsALocation)
{
    const struct {
        const char* text;
        const char* parts;
        const char* rebuilt;
    } cases[] = {
        {"rml/page1.old.rml", "file||||0|rml/|page1.old|rml|", "rml/page1.old.rml"},
        {"C|/book/a", "file||||0|C|/book/|a||", "C|/book/a"},
        {"http://me:secret@host:80/a/b.txt?x=1&y=a+b&x=%41&z",
         "http|me|secret|host|80|a/|b|txt|x=A&y=a%20b&z=", "http://me:secret@host:80/a/b.txt?x=A&y=a%20b&z="},
        {"http://host:80", "http|||host|80||||", "http://host:80/"},
        {"http://host/a@2x.png", "http|||host|-1||a@2x|png|", "http://host/a@2x.png"},
        {"/a/b/../c.rml", "file||||0|/a/|c|rml|", "/a/c.rml"},
        {"a/../b.rml", "file||||0|a/../|b|rml|", "a/../b.rml"},
        {"/a/..b/c.rml", "file||||0|/a/..b/|c|rml|", "/a/..b/c.rml"},
        {"a?rate=100%&b=%4", "file||||0||a||b=%254&rate=100%25", "a?b=%254&rate=100%25"},
    };
    URL reused("http://me:secret@old:1/old/old.old?old=1");
    for (const auto& [text, parts, rebuilt] : cases) {
        EXPECT_TRUE(reused.SetURL(text));
        EXPECT_EQ(Parts(reused), parts);
        reused.SetPath(reused.GetPath());
        EXPECT_EQ(reused.GetURL(), rebuilt);
    }
}

TEST(URL, ReportsFaultsWithoutCredentials)
{
    const struct {
        const char* text;
        const char* line;
    } cases[] = {
        {"C:/a@2x.rml", "Malformed protocol identifier found in URL C:/***@2x.rml; expected C://, found C:/*.\n"},
        {"C:/book/a@2x.rml",
         "Malformed protocol identifier found in URL C:/book/a@2x.rml; expected C://, found C:/b.\n"},
        {"me:secret@host", "Malformed protocol identifier found in URL ***@host; expected ***@host://, found "
                           "***@host.\n"},
        {"http://me:secret@host:x/a", "Malformed port number found in URL http://***@host:x/a.\n"},
    };
    LogKeeper host;
    for (const auto& [text, line] : cases) {
        EXPECT_FALSE(URL().SetURL(text));
        EXPECT_EQ(host.Take(), std::vector<std::string>{line});
    }
}

TEST(URL, RebuildsAfterAChange)
{
    URL url("http://host/a.txt?x=1");
    url.ClearParameters();
    EXPECT_EQ(url.GetURL(), "http://host/a.txt");
    url.SetParameter("name", "\xC3\xA9&");
    url.PrefixPath("folder");
    url.SetPort(8080);
    EXPECT_EQ(url.GetURL(), "http://host:8080/folder/a.txt?name=%C3%A9%26");
}

} // namespace
