#pragma once

#include <boost/optional.hpp>

#include <iosfwd>
#include <map>
#include <string>
#include <vector>

namespace httpclient {

class HttpClient;

/// Reads one line without its LF or CR LF, cut at a zero byte. False, with `line` unchanged, when the input has ended
/// or more than `limit` - 1 bytes come before the LF.
[[nodiscard]] bool readLimitedLine(std::istream& stream, std::string& line, unsigned limit);

/// The headers of a request or reply.
///
/// Names are compared without regard to letter case, keep their first spelling and are ordered by their lower-case
/// form. "Transfer-Encoding" belongs to the client, which frames the body: `set`, `add`, `remove` and `clear` leave it
/// alone.
class Headers {
public:
    class Name {
    public:
        Name(std::string text);

        const std::string& text() const { return given; }
        bool operator<(const Name& other) const { return lowerCase < other.lowerCase; }
        bool operator==(const std::string& other) const { return lowerCase == Name(other).lowerCase; }

    private:
        std::string given;
        std::string lowerCase;
    };
    using Entries = std::map<Name, std::vector<std::string>>;

    /// Bounds the memory that a server can claim with an endless header section.
    static constexpr size_t maxSectionBytes = 1 << 20;

    explicit Headers(HttpClient* owner) : client(owner) {}
    /// Reads a header section with its closing empty line. Throws `Error`.
    Headers(HttpClient* owner, std::iostream& stream, unsigned maxLine);

    HttpClient* owner() const { return client; }
    Entries::const_iterator begin() const { return entries.begin(); }
    Entries::const_iterator end() const { return entries.end(); }

    boost::optional<std::string> get(const std::string& name, unsigned n = 0) const;
    std::vector<std::string> getList(const std::string& name) const;

    /// These two throw `Error` for a name or value that would break out of its line.
    void set(const std::string& name, const std::string& value);
    void add(const std::string& name, const std::string& value);
    void remove(const std::string& name);
    void clear();

    /// Without any of the checks above.
    void set_(const std::string& name, const std::string& value) { entries[name] = {value}; }
    void add_(const std::string& name, const std::string& value) { entries[name].push_back(value); }
    void remove_(const std::string& name) { entries.erase(name); }

private:
    HttpClient* client;
    Entries entries;
};

} // namespace httpclient
