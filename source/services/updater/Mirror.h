#pragma once

#include "services/updater/UpdateProtocol.h"

#include <chrono>
#include <map>
#include <set>

namespace zu::updates {

/// The downloaded content of one language on disk, during one run of the updater.
///
///     DIRECTORY/all/, DIRECTORY/LANGUAGE/    the common part and the language part, each with:
///         NAME                               a file that passed its check
///         NAME.downloaded                    one that is being written, or waits to be moved into place
///         .cache                             text archive of a map: name -> (SHA-1, size)
///         .ready                             empty; the part has been complete
///         .build                             "27 LIST": the book's build, and the list that has filled the part for it
///
/// The process may be killed and the power cut at any moment. So files get their names only by renaming, and only once
/// their data has reached the disk; the cache never vouches for a file while that is being replaced, nor for one that a
/// power cut could still take back; and a partial file from an earlier run is checked again before it is used.
///
/// What the lists no longer name stays until everything that they do name is in place, so that old pages keep their old
/// modules. A new build of the book changes that only as `showPackageFiles` says. Among several mirrors, the book reads
/// the version of a file that reached the device last, by the files' times (`FileVersions`).
///
/// Call the steps in the order in which they are declared. Failures are `std::runtime_error`.
class Mirror {
public:
    enum class Part { Common, Language };
    /// Receives the finished share of one step, from 0 to 1.
    using Progress = std::function<void(double)>;

    /// Creates the directories.
    static void prepare(const std::string& directory, const std::string& language);
    static bool isReady(const std::string& directory, const std::string& language);

    /// Loads the caches.
    Mirror(std::string directory, std::string language);

    /// Notes what the part lacks. Cached files that no list names are deleted later.
    void compare(Part part, const std::vector<ListedFile>& files);
    /// For a list that is empty in both parts. Where it has filled a part for an earlier build, the service has nothing
    /// more for this one, so files that the package has too are deleted. Answers whether there were any.
    bool showPackageFiles(const std::string& list, int build);
    bool needsDownload() const { return !downloads.empty(); }
    bool isUpToDate() const { return downloads.empty() && renames.empty() && obsoleteFiles().empty(); }
    /// Ascending, each once, spelled as the list had them.
    std::vector<std::string> missingDigests() const;

    /// Writes the partial files from a multi-file reply, which must bring all of them. May be repeated after a failure.
    void receive(std::streambuf& reply, const Progress& progress);
    void moveIntoPlace(const Progress& progress);
    void deleteObsoleteFiles(const Progress& progress);
    /// Also notes which list has filled the part, and for which build.
    void markReady(Part part, const std::string& list, int build) const;

    const std::string& nameOf(Part part) const;

private:
    using Key = std::pair<std::string, Part>;
    using Clock = std::chrono::steady_clock;
    struct Download {
        Key key;
        Content content;
    };
    using Group = std::vector<Download>;

    static Key partialOf(const Key& key) { return {key.first + partialSuffix, key.second}; }
    std::string pathOf(const Key& key) const { return directory + "/" + nameOf(key.second) + "/" + key.first; }
    bool isCached(const Key& key, const std::string& digest) const;
    bool isInPlace(const Key& key, const std::string& digest) const;
    bool copyFromOtherMirror(const Key& key, const std::string& digest) const;
    bool isOfEarlierBuild(Part part, const std::string& list, int build) const;
    std::vector<Key> obsoleteFiles() const;
    void store(MultiFileReader& reader, const MultiFileReader::Entry& entry, const Group& group,
               const Progress& progress);
    bool isDirectoryOfListed(const Key& key) const;
    bool isBelowListed(const Key& key) const;
    bool isInPackage(const Key& key) const;
    void deleteObsoleteFilesIf(bool (Mirror::*isInTheWay)(const Key&) const);
    void deleteFiles(const std::vector<Key>& keys, const Progress& progress);
    void deleteLeftoverPartials(Part part) const;
    void loadFileCache();
    void saveFileCache();

    const std::string directory, language;
    std::map<Key, Content> cache;
    std::set<Key> listed, renames;
    /// By digest in lower case.
    std::map<std::string, Group> downloads;
    Clock::time_point earliestSave;
};

} // namespace zu::updates
