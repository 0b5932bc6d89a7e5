#include "document/values/URL.h"

#include "document/values/Log.h"
#include "document/values/Math.h"
#include "document/values/StringUtilities.h"

#include <cstdio>

namespace Folio::Core {

namespace {

/// The location as the log may show it: without login and password.
String WithoutCredentials(const String& text)
{
    String::size_type start = text.Find(":") == String::npos ? 0 : text.Find(":") + 1;
    if (start > 0 && text.CString()[start] != '/')
        start = 0;
    while (text.CString()[start] == '/')
        ++start;
    const String::size_type at = text.Substring(0, text.Find("/", start)).RFind("@");
    return at == String::npos || at < start ? text : text.Substring(0, start) + "***" + text.Substring(at);
}

} // namespace

URL::URL(const String& text)
{
    const bool is_valid = SetURL(text);
    FOLIO_ASSERT(is_valid);
}

bool URL::SetURL(const String& text)
{
    const String source = text;
    *this = URL();
    url = source;
    if (source.Empty())
        return true;

    const String::size_type colon = source.Find(":");
    if (colon == String::npos) {
        protocol = DEFAULT_PROTOCOL;
        ReadPath(source);
        return true;
    }

    protocol = source.Substring(0, colon);
    if (source.Substring(colon, 3) != "://") {
        const String shown = WithoutCredentials(source);
        const String::size_type shown_colon = shown.Find(":");
        const String shown_protocol = shown.Substring(0, shown_colon);
        Log::Message(Log::Error, "Malformed protocol identifier found in URL %s; expected %s://, found %s%s.\n",
                     shown.CString(), shown_protocol.CString(), shown_protocol.CString(),
                     shown.Substring(shown_colon, 3).CString());
        return false;
    }

    String rest = source.Substring(colon + 3);
    if (!ReadAuthority(rest)) {
        Log::Message(Log::Error, "Malformed port number found in URL %s.\n", WithoutCredentials(source).CString());
        return false;
    }
    ReadPath(rest);
    return true;
}

/// Takes login, host and port off the text; what remains is the path without its first "/".
bool URL::ReadAuthority(String& rest)
{
    const String::size_type slash = rest.Find("/");
    String authority = rest.Substring(0, slash);
    rest = slash == String::npos ? String() : rest.Substring(slash + 1);

    const String::size_type at = authority.Find("@");
    if (at != String::npos) {
        const String credentials = authority.Substring(0, at);
        const String::size_type colon = credentials.Find(":");
        login = credentials.Substring(0, colon);
        password = colon == String::npos ? String() : credentials.Substring(colon + 1);
        authority = authority.Substring(at + 1);
    }

    const String::size_type colon = authority.Find(":");
    port = -1;
    if (colon != String::npos && std::sscanf(authority.CString() + colon + 1, "%d", &port) != 1)
        return false;
    host = authority.Substring(0, colon);
    return true;
}

void URL::ReadPath(const String& text)
{
    const String::size_type question = text.Find("?");
    if (question != String::npos)
        ReadQuery(text.Substring(question + 1));
    const String pathed_file = text.Substring(0, question);

    const String::size_type slash = pathed_file.RFind("/");
    const String::size_type file_start = slash == String::npos ? 0 : slash + 1;
    path = pathed_file.Substring(0, file_start);
    RemoveStepsUp();

    const String file = pathed_file.Substring(file_start);
    const String::size_type dot = file.RFind(".");
    file_name = file.Substring(0, dot);
    extension = dot == String::npos ? String() : file.Substring(dot + 1);
}

void URL::ReadQuery(const String& query)
{
    StringList items;
    StringUtilities::ExpandString(items, query, '&');
    for (const String& item : items) {
        StringList pair;
        StringUtilities::ExpandString(pair, item, '=');
        if (!pair.empty())
            parameters[UrlDecode(pair[0])] = pair.size() == 2 ? UrlDecode(pair[1]) : String();
    }
}

/// Removes every ".." together with the folder before it, unless that folder is the path's first word.
void URL::RemoveStepsUp()
{
    for (String::size_type step; (step = path.Find("/../")) != String::npos; url_dirty = true) {
        const String::size_type parent = path.RFind("/", step);
        if (parent == String::npos)
            return;
        path.Erase(parent, step + 3 - parent);
    }
}

const String& URL::GetURL() const
{
    if (url_dirty)
        ConstructURL();
    return url;
}

void URL::ConstructURL() const
{
    url.Clear();
    if (!protocol.Empty() && !host.Empty())
        url = protocol + "://";

    FOLIO_ASSERTMSG(password.Empty() || !login.Empty(), "Can't have a password without a login!");
    if (!login.Empty())
        url += (password.Empty() ? login : login + ":" + password) + "@";

    url += host;
    FOLIO_ASSERTMSG(port < 1 || !host.Empty(), "Can't have a port without a host!");
    if (!url.Empty())
        url += port < 1 ? String("/") : String(32, ":%d/", port);

    url += GetPathedFileName();
    if (!parameters.empty())
        url += "?" + GetQueryString();
    url_dirty = false;
}

bool URL::PrefixPath(const String& prefix)
{
    const bool needs_slash = !prefix.Empty() && prefix[prefix.Length() - 1] != '/';
    return SetPath((needs_slash ? prefix + "/" : prefix) + path);
}

void URL::SetParameter(const String& name, const String& value)
{
    parameters[name] = value;
    url_dirty = true;
}

String URL::GetPathedFileName() const
{
    const String pathed_file = path + file_name;
    return extension.Empty() ? pathed_file : pathed_file + "." + extension;
}

String URL::GetQueryString() const
{
    String query;
    for (const auto& [name, value] : parameters) {
        if (!query.Empty())
            query += "&";
        query += UrlEncode(name) + "=" + UrlEncode(value);
    }
    return query;
}

String URL::UrlEncode(const String& text)
{
    String encoded;
    for (const char* c = text.CString(); *c; ++c) {
        if (IsUnreservedChar(*c))
            encoded += *c;
        else
            encoded += String(4, "%%%02X", static_cast<unsigned char>(*c));
    }
    return encoded;
}

String URL::UrlDecode(const String& text)
{
    String decoded;
    for (const char* c = text.CString(); *c; ++c) {
        const int high = *c == '%' ? Math::HexToDecimal(c[1]) : -1;
        const int low = high >= 0 ? Math::HexToDecimal(c[2]) : -1;
        if (low >= 0) {
            decoded += static_cast<char>(high * 16 + low);
            c += 2;
        } else {
            decoded += *c == '+' ? ' ' : *c;
        }
    }
    return decoded;
}

bool URL::IsUnreservedChar(char c)
{
    return (c >= 'A' && c <= 'Z') || (c >= 'a' && c <= 'z') || (c >= '0' && c <= '9') || c == '-' || c == '.' ||
           c == '_' || c == '~';
}

} // namespace Folio::Core
