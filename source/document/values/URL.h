#pragma once

#include "document/values/String.h"

#include <map>

namespace Folio::Core {

/// The protocol of every location that names none.
inline constexpr const char* DEFAULT_PROTOCOL = "file";

/// A location in its parts: protocol://login:password@host:port/path/file.extension?name=value&...
///
/// File paths carry ":" as "|", so that a drive is not taken for a protocol; streams and parsers convert between the
/// two.
class URL {
public:
    using Parameters = std::map<String, String>;

    URL() = default;
    URL(const String& url);
    URL(const char* url) : URL(String(url)) {}

    /// False, with a line in the log, for a malformed protocol or port. What was read before the fault stays.
    bool SetURL(const String& url);
    const String& GetURL() const;

    bool SetProtocol(const String& value) { return Change(protocol, value); }
    bool SetLogin(const String& value) { return Change(login, value); }
    bool SetPassword(const String& value) { return Change(password, value); }
    bool SetHost(const String& value) { return Change(host, value); }
    bool SetPort(int value) { return Change(port, value); }
    bool SetPath(const String& value) { return Change(path, value); }
    bool PrefixPath(const String& prefix);
    bool SetFileName(const String& value) { return Change(file_name, value); }
    bool SetExtension(const String& value) { return Change(extension, value); }
    void SetParameter(const String& name, const String& value);
    void SetParameters(const Parameters& values) { Change(parameters, values); }
    void ClearParameters() { Change(parameters, Parameters()); }

    const String& GetProtocol() const { return protocol; }
    const String& GetLogin() const { return login; }
    const String& GetPassword() const { return password; }
    const String& GetHost() const { return host; }
    int GetPort() const { return port; }
    /// Ends in "/" when it isn't empty.
    const String& GetPath() const { return path; }
    const String& GetFileName() const { return file_name; }
    const String& GetExtension() const { return extension; }
    const Parameters& GetParameters() const { return parameters; }
    /// Path, file name and extension.
    String GetPathedFileName() const;
    String GetQueryString() const;

    bool operator<(const URL& other) const { return GetURL() < other.GetURL(); }

    static String UrlEncode(const String& text);
    static String UrlDecode(const String& text);
    static bool IsUnreservedChar(char character);

private:
    template <typename T>
    bool Change(T& part, const T& value)
    {
        part = value;
        return url_dirty = true;
    }
    bool ReadAuthority(String& rest);
    void ReadPath(const String& text);
    void ReadQuery(const String& query);
    void RemoveStepsUp();
    void ConstructURL() const;

    mutable String url;
    String protocol;
    String login;
    String password;
    String host;
    String path;
    String file_name;
    String extension;
    Parameters parameters;
    int port = 0;
    mutable bool url_dirty = false;
};

} // namespace Folio::Core
