#pragma once

#include <cstdint>
#include <functional>
#include <optional>
#include <streambuf>
#include <string>
#include <vector>

/// The messages of the content service. Everything that is read here comes from the network and is checked.
///
/// A file list is JSON:
///
///     {"currentBuildNumber": 28, "files": [{"filename": "rml/page1.rml", "sha1": "40 hex digits", "size": 1234}]}
///
/// The multi-file reply is binary, with unsigned 64-bit little-endian numbers:
///
///     8       data bytes of all entries, used for the progress only
///     8       number of entries
///     each entry:
///     40      SHA-1 in hexadecimal digits of either case
///     8       size
///     size    data
namespace zu::updates {

/// What a file holds.
struct Content {
    std::string sha1;
    uint32_t size = 0;
};

struct ListedFile {
    std::string name;
    Content content;
};

struct FileList {
    /// The service answered with an "error" in place of the list.
    bool isError = false;
    std::optional<int> buildNumber;
    std::vector<ListedFile> files;
};

/// Ends the name of a file that is not in place yet.
constexpr auto partialSuffix = ".downloaded";
bool isPartial(const std::string& name);

/// Throws for malformed text, and for a name that would leave the mirror or replace one of its own files.
FileList parseFileList(const std::string& text);

/// The installed builds, from the package's "zuother/versions.txt"; 0 where it gives none. Thread-safe.
struct Versions {
    static Versions read();

    int app = 0, framework = 0;
};

/// Begins with "?".
std::string fileListQuery(const Versions& versions, int bucket, const std::vector<std::string>& packages);
std::string multiFileRequest(const std::vector<std::string>& digests);

std::string lowerCase(std::string digest);

/// Reads the multi-file reply through a small buffer. Throws `std::runtime_error` when the reply ends early.
class MultiFileReader {
public:
    struct Entry {
        /// In lower case.
        std::string sha1;
        uint64_t size;
    };
    using Consumer = std::function<void(const char* bytes, size_t count)>;

    explicit MultiFileReader(std::streambuf& reply);

    /// Nothing after the last one. Call `copy` or `skip` before the next.
    std::optional<Entry> next();
    /// Throws after the last piece when the data does not have the entry's digest.
    void copy(const Entry& entry, const Consumer& consume);
    /// Throws once too much has been skipped, so that a reply cannot go on for ever.
    void skip(const Entry& entry);

    /// From 0 to 1, whatever total the reply claims.
    double progress() const;

private:
    void read(char* bytes, size_t count);
    uint64_t readNumber();
    void readData(uint64_t size, const Consumer& consume);

    std::streambuf& reply;
    uint64_t total, entriesLeft, received = 0, skipped = 0;
};

} // namespace zu::updates
