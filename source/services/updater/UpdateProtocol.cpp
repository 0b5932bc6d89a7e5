/*
 * Turns the content service's messages into values and builds the requests for them. A file list
 * is parsed whole, and one bad entry rejects all of it. The multi-file reply is read strictly
 * forwards: the constructor takes the two leading numbers, next takes an entry's header, and copy
 * or skip must use up its data before next is called again. Both go through readData, which hands
 * on small pieces and counts them for the progress.
 */
#include "services/updater/UpdateProtocol.h"

#include "core/Sha1.h"
#include "network/json/Pool.h"
#include "platform/package/Files.h"
#include "platform/package/Package.h"

#include <boost/algorithm/string.hpp>
#include <boost/endian/conversion.hpp>
#include <boost/thread/thread_only.hpp>

#include <algorithm>
#include <cstdio>
#include <filesystem>
#include <stdexcept>

namespace zu::updates {
namespace {

constexpr size_t digestLength = sha1::hexSize - 1, pieceSize = 4096;
constexpr uint64_t entryHeaderSize = digestLength + 8, mostSkipped = 64 << 20;

/// Whether the name is that of a file, and of none that the updater keeps in the mirror itself.
bool isSafeName(const std::string& name)
{
    if (name.find('\0') != name.npos)
        return false;
    // Normalising first makes "./.cache" and "/.cache" both begin with the step ".cache", which
    // the test below then finds. An empty name or one that ends in a slash has no file name.
    const auto path = std::filesystem::path(name).lexically_normal().relative_path();
    if (!path.has_filename() || path == ".")
        return false;
    // The archives are written aside as ".cache.new", and a damaged one is kept as ".cache.damaged".
    const std::string top = *path.begin();
    // The added dot keeps a name such as ".cached" allowed, while ".cache.new" is refused.
    for (const std::string own : {".ready", ".cache", ".build"})
        if (top == own || boost::starts_with(top, own + "."))
            return false;
    return std::none_of(path.begin(), path.end(), [](const auto& step) { return isPartial(step); });
}

ListedFile parseFile(const json::Struct& file)
{
    const std::string &name = json::cast::String(file["filename"]), &digest = json::cast::String(file["sha1"]);
    const long long size = json::cast::Int(file["size"]);
    if (name.find("..") != name.npos)
        throw std::runtime_error("Invalid filename (contains ..)");
    if (!isSafeName(name))
        throw std::runtime_error("Invalid filename (it names no file, or one of the updater's own)");
    if (digest.size() != digestLength || digest.find_first_not_of("0123456789abcdefABCDEF") != digest.npos || size < 0)
        throw std::runtime_error("Invalid digest or size of " + name);
    return {name, {digest, uint32_t(size)}};
}

/// Only the bytes that cannot stand in the value of a query.
std::string escapeInQuery(const std::string& text)
{
    constexpr std::string_view unsafe = "\"#%&+<>\\^`{|}";
    std::string escaped;
    for (const unsigned char byte : text) {
        // Room for a percent sign, two hexadecimal digits and the closing zero: a space becomes
        // "%20". The byte is unsigned, so that 0xC3 prints as "%C3" without sign extension.
        char code[4];
        const bool isPlain = byte > ' ' && byte < 0x7F && unsafe.find(char(byte)) == unsafe.npos;
        std::snprintf(code, sizeof code, isPlain ? "%c" : "%%%02X", byte);
        escaped += code;
    }
    return escaped;
}

} // namespace

bool isPartial(const std::string& name)
{
    return boost::ends_with(name, partialSuffix);
}

FileList parseFileList(const std::string& text)
{
    json::Pool pool;
    const json::Struct& reply = pool.unmarshall(text);
    FileList list;
    if ((list.isError = reply.hasKey("error")))
        return list;
    if (const json::Value* build = reply.get("currentBuildNumber"))
        list.buildNumber = int(json::cast::Int(*build));
    for (const json::Value* file : json::cast::Array(reply["files"]))
        list.files.push_back(parseFile(json::cast::Struct(*file)));
    return list;
}

Versions Versions::read()
{
    constexpr auto file = "zuother/versions.txt";
    const std::string text = pelio2d::Package::exists(file) ? pelio2d::Files::packageBytes(file) : "";
    std::vector<std::string> lines;
    Versions versions;
    for (const std::string& line : boost::split(lines, text, boost::is_any_of("\r\n"))) {
        // sscanf leaves the number alone when the line does not match, so each line can be tried
        // for both.
        std::sscanf(line.c_str(), "build: %i", &versions.app);
        std::sscanf(line.c_str(), "zulib: %i", &versions.framework);
    }
    return versions;
}

std::string fileListQuery(const Versions& versions, int bucket, const std::vector<std::string>& packages)
{
    std::string query = "?appBuildNumber=" + std::to_string(versions.app) +
                        "&zulibBuildNumber=" + std::to_string(versions.framework) + "&ab=" + std::to_string(bucket);
    // For the packages "a b" and "" this adds "&packages[0]=a%20b&packages[1]"; an empty one gets
    // no equals sign.
    for (size_t i = 0; i < packages.size(); i++)
        query += "&packages[" + std::to_string(i) + (packages[i].empty() ? "]" : "]=") + escapeInQuery(packages[i]);
    return query;
}

std::string multiFileRequest(const std::vector<std::string>& digests)
{
    return digests.empty() ? R"({"files":[]})" : R"({"files":[")" + boost::join(digests, R"(",")") + R"("]})";
}

std::string lowerCase(std::string digest)
{
    boost::to_lower(digest, std::locale::classic());
    return digest;
}

// Members are initialised in the order of their declaration, which must stay that of the data: the
// stream first, then total, then entriesLeft.
MultiFileReader::MultiFileReader(std::streambuf& reply) : reply(reply), total(readNumber()), entriesLeft(readNumber())
{
}

void MultiFileReader::read(char* bytes, size_t count)
{
    // Tested at every read, so that a long reply can be interrupted between two pieces.
    boost::this_thread::interruption_point();
    if (reply.sgetn(bytes, std::streamsize(count)) != std::streamsize(count))
        throw std::runtime_error("bad bit");
}

uint64_t MultiFileReader::readNumber()
{
    uint64_t number;
    read(reinterpret_cast<char*>(&number), sizeof number);
    return boost::endian::little_to_native(number);
}

std::optional<MultiFileReader::Entry> MultiFileReader::next()
{
    if (entriesLeft == 0)
        return {};
    entriesLeft--;
    std::string digest(digestLength, 0);
    read(digest.data(), digest.size());
    return Entry{lowerCase(digest), readNumber()};
}

void MultiFileReader::readData(uint64_t size, const Consumer& consume)
{
    char piece[pieceSize];
    while (size > 0) {
        // An entry of 10,000 bytes comes as pieces of 4096, 4096 and 1808.
        const size_t count = size_t(std::min<uint64_t>(size, sizeof piece));
        read(piece, count);
        size -= count;
        received += count;
        consume(piece, count);
    }
}

void MultiFileReader::copy(const Entry& entry, const Consumer& consume)
{
    sha1::Digest digest;
    readData(entry.size, [&](const char* bytes, size_t count) {
        digest.add(bytes, count);
        consume(bytes, count);
    });
    // The consumer has had all the bytes by now, so what it made of them must not count before
    // copy returns.
    if (digest.finish() != entry.sha1)
        throw std::runtime_error("The content does not match its digest " + entry.sha1);
}

void MultiFileReader::skip(const Entry& entry)
{
    // The size is tested by itself first, so that a huge claimed size cannot overflow the sum. The
    // 48 header bytes count too, so even empty entries reach the limit: 1,398,101 of them pass,
    // and the next one throws.
    if (entry.size > mostSkipped || (skipped += entryHeaderSize + entry.size) > mostSkipped)
        throw std::runtime_error("The reply holds too much that was not asked for");
    readData(entry.size, [](const char*, size_t) {});
}

double MultiFileReader::progress() const
{
    // A total that is 0 or too small gives 1, not a division by zero or a share above 1.
    return received < total ? double(received) / double(total) : 1;
}

} // namespace zu::updates
