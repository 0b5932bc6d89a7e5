#include "network/http/Headers.h"

#include "network/http/Error.h"
#include "network/http/Syntax.h"

#include <algorithm>
#include <istream>
#include <memory>

namespace httpclient {
namespace {

bool isGuarded(const Headers::Name& name)
{
    return name == "Transfer-Encoding";
}

void requireOneLine(const std::string& name, const std::string& value)
{
    const auto breaksName = [](char byte) { return isControlOrSpace(byte) || byte == ':'; };
    const auto breaksValue = [](char byte) { return isControl(byte) && byte != '\t'; };
    if (name.empty() || std::any_of(name.begin(), name.end(), breaksName) ||
        std::any_of(value.begin(), value.end(), breaksValue))
        throw Error("Invalid header line");
}

} // namespace

bool readLimitedLine(std::istream& stream, std::string& line, unsigned limit)
{
    // `getline` ends what it stores with a zero byte.
    const std::unique_ptr<char[]> buffer(new char[limit]);
    if (!stream.getline(buffer.get(), limit))
        return false;
    line = buffer.get();
    if (!line.empty() && line.back() == '\r')
        line.pop_back();
    return true;
}

Headers::Name::Name(std::string text) : given(std::move(text)), lowerCase(given)
{
    for (char& byte : lowerCase)
        if (byte >= 'A' && byte <= 'Z')
            byte += 'a' - 'A';
}

Headers::Headers(HttpClient* owner, std::iostream& stream, unsigned maxLine) : client(owner)
{
    std::string line;
    for (size_t sectionBytes = 0;; sectionBytes += line.size()) {
        if (sectionBytes > maxSectionBytes || !readLimitedLine(stream, line, maxLine))
            throw Error("Header line too long");
        if (line.empty())
            return;
        const size_t colon = line.find(':');
        if (colon == line.npos)
            throw Error("Invalid header line");
        const size_t valueStart = std::min(line.find_first_not_of(' ', colon + 1), line.size());
        add_(line.substr(0, colon), line.substr(valueStart));
    }
}

boost::optional<std::string> Headers::get(const std::string& name, unsigned n) const
{
    const auto entry = entries.find(name);
    if (entry == entries.end() || n >= entry->second.size())
        return {};
    return entry->second[n];
}

std::vector<std::string> Headers::getList(const std::string& name) const
{
    const auto entry = entries.find(name);
    return entry == entries.end() ? std::vector<std::string>() : entry->second;
}

void Headers::set(const std::string& name, const std::string& value)
{
    requireOneLine(name, value);
    if (!isGuarded(name))
        set_(name, value);
}

void Headers::add(const std::string& name, const std::string& value)
{
    requireOneLine(name, value);
    if (!isGuarded(name))
        add_(name, value);
}

void Headers::remove(const std::string& name)
{
    if (!isGuarded(name))
        remove_(name);
}

void Headers::clear()
{
    for (auto entry = entries.begin(); entry != entries.end();)
        entry = isGuarded(entry->first) ? std::next(entry) : entries.erase(entry);
}

} // namespace httpclient
