/*
 * Brings a directory, split into a common and a language part, to the state that lists of names
 * and SHA-1 digests describe. First compare sorts the listed files into those in place, those to
 * rename and those to download. Then receive writes downloads under partial names, moveIntoPlace
 * renames them, and deleteObsoleteFiles removes what is not listed. The cache records each file's
 * digest; records are emptied on disk before files are moved or deleted, so the next run notices
 * an interruption. Both parts must be compared before anything is deleted, because an uncompared
 * part looks entirely obsolete.
 */
#include "services/updater/Mirror.h"

#include "core/Utilities.h"
#include "network/http/ArchiveFile.h"
#include "platform/package/FileVersions.h"
#include "platform/package/Log.h"
#include "platform/package/Package.h"
#include "services/updater/FileOperations.h"

#include <boost/algorithm/string/predicate.hpp>
#include <boost/serialization/map.hpp>
#include <boost/serialization/string.hpp>
#include <boost/thread/thread_only.hpp>

#include <algorithm>
#include <cstdio>
#include <filesystem>
#include <future>

namespace zu::updates {
namespace {

using StoredCache = std::map<std::string, std::pair<std::string, uint32_t>>;

constexpr Mirror::Part parts[] = {Mirror::Part::Common, Mirror::Part::Language};
constexpr auto cacheName = ".cache", markerName = ".ready", buildName = ".build";
// These are 256 KiB between saves of the cache and 8 MiB between syncs.
constexpr uint64_t bytesBetweenSaves = 0x40000, bytesBetweenSyncs = 8 << 20;
/// On a fast connection, saving a long cache would otherwise take more time than the download.
constexpr int pauseInSaveTimes = 20;

/// "/a", "./a" and "a" are one file. Under two keys, deleting the obsolete one would take the listed one along.
std::string normalName(const std::string& name)
{
    return std::filesystem::path(name).lexically_normal().relative_path();
}

/// Removes the files unless they are kept, so that a failed entry takes no room.
class UnfinishedFiles {
public:
    ~UnfinishedFiles()
    {
        for (const std::string& path : paths)
            std::remove(path.c_str());
    }
    // The path is recorded before the caller writes the file, so one that breaks off halfway is
    // removed too.
    std::string add(const std::string& path)
    {
        createParentDirectories(path);
        return paths.emplace_back(path);
    }
    void keep() { paths.clear(); }

private:
    std::vector<std::string> paths;
};

/// Syncs on a thread of its own while more arrives, so that the sync at the end has little to wait for.
class SyncAhead {
public:
    explicit SyncAhead(std::string directory) : directory(std::move(directory)) {}

    void wrote(uint64_t bytes)
    {
        // While a sync is still running the bytes go on adding up, and the first entry after its
        // end starts the next one. So finish does not block here; it only collects the result.
        unsynced += bytes;
        if (unsynced < bytesBetweenSyncs ||
            (sync.valid() && sync.wait_for(std::chrono::seconds(0)) != std::future_status::ready))
            return;
        finish();
        sync = std::async(std::launch::async, syncFileSystem, directory);
        unsynced = 0;
    }
    /// Throws what a sync threw: the next one would no longer know.
    void finish()
    {
        // Taking the result leaves the future invalid, so another call without a new sync does
        // nothing.
        if (sync.valid())
            sync.get();
    }

private:
    const std::string directory;
    uint64_t unsynced = 0;
    // A future from std::async waits for its task when destroyed, so receive cannot leave a sync
    // running behind it, even when it throws.
    std::future<void> sync;
};

} // namespace

void Mirror::prepare(const std::string& directory, const std::string& language)
{
    // The language becomes the name of a directory, so it must not lead out of the mirror.
    if (language.find('/') != language.npos || language.find("..") != language.npos ||
        language.find('\0') != language.npos)
        throw std::runtime_error("Invalid language (contains / or ..)");
    if (!makeDirectory(directory) || !makeDirectory(directory + "/all"))
        throw std::runtime_error("Can't create /all directory");
    if (!makeDirectory(directory + "/" + language))
        throw std::runtime_error("Can't create /" + language + " directory");
}

bool Mirror::isReady(const std::string& directory, const std::string& language)
{
    const auto isMarked = [&](const std::string& part) {
        return std::ifstream(directory + "/" + part + "/" + markerName).is_open();
    };
    // A new language makes the mirror unready even when the common part has its marker.
    return isMarked("all") && isMarked(language);
}

Mirror::Mirror(std::string directory, std::string language)
    : directory(std::move(directory)), language(std::move(language))
{
    loadFileCache();
}

const std::string& Mirror::nameOf(Part part) const
{
    static const std::string common = "all";
    return part == Part::Common ? common : language;
}

// Consults the records, not the file. An empty digest asks whether there is a record that leaves
// the content open, as moveIntoPlace and deleteFiles write them; a key without a record gives
// false.
bool Mirror::isCached(const Key& key, const std::string& digest) const
{
    const auto entry = cache.find(key);
    return entry != cache.end() && entry->second.sha1 == digest;
}

bool Mirror::isInPlace(const Key& key, const std::string& digest) const
{
    if (!isCached(key, digest))
        return false;
    std::error_code missing;
    // Only presence and size are checked on the disk, because hashing every listed file would make
    // each run slow. The size is cut to 32 bits to match the recorded one.
    const auto size = std::filesystem::file_size(pathOf(key), missing);
    return !missing && uint32_t(size) == cache.at(key).size;
}

/// Earlier versions of the book kept a file only in the mirror that had received it last.
bool Mirror::copyFromOtherMirror(const Key& key, const std::string& digest) const
{
    const std::string newest = pelio2d::FileVersions::newest(pathOf(key)), partial = pathOf(partialOf(key));
    if (!isCached(key, digest) || newest == pathOf(key) || getSha1Hash(newest) != digest)
        return false;
    // The copy goes through the partial name and is synced before the rename, so that after a
    // crash the final name does not stand for half a file. It takes over the time of its source,
    // so it does not pass for a newer version.
    createParentDirectories(partial);
    std::error_code failure;
    if (!std::filesystem::copy_file(newest, partial, std::filesystem::copy_options::overwrite_existing, failure))
        return false;
    copyTime(newest, partial);
    syncFileSystem(directory);
    renameFile(partial, pathOf(key));
    return true;
}

void Mirror::compare(Part part, const std::vector<ListedFile>& files)
{
    for (const auto& [name, content] : files) {
        // Hashing can take long with many files, so each round gives a cancelled run the chance to
        // end.
        boost::this_thread::interruption_point();
        const Key key(normalName(name), part), partial = partialOf(key);
        // Digests from the stored cache are in lower case as well, so the comparisons below can be
        // exact.
        const std::string digest = lowerCase(content.sha1);
        // A killed run may have moved it into place without saying so.
        if (isCached(key, "") && getSha1Hash(pathOf(key)) == digest)
            cache[key] = {digest, content.size};
        // The insertion comes first so that files already in place count as listed too, which
        // protects them from deletion. It fails for a name that occurs twice, which is then
        // handled once.
        if (!listed.insert(key).second || isInPlace(key, digest) || copyFromOtherMirror(key, digest))
            continue;
        // Partial names are listed only for files that still need them. Recorded partials of other
        // files thereby become obsolete and are deleted.
        listed.insert(partial);
        if (isCached(partial, digest) && std::filesystem::exists(pathOf(partial)) &&
            getSha1Hash(pathOf(partial)) == digest) {
            // An earlier run has finished this download but not moved it, so the rename is all
            // that is left.
            renames.insert(key);
        } else {
            cache.erase(partial);
            // Files with equal content form one group, which is downloaded once.
            downloads[digest].push_back({key, content});
        }
    }
}

bool Mirror::isOfEarlierBuild(Part part, const std::string& list, int build) const
{
    int filledFor = 0;
    std::string filledBy;
    std::ifstream note(pathOf({buildName, part}));
    // The note holds what markReady wrote, such as "41 main". With the list "main", build 42 gives
    // true and build 41 false. The rest of the line is read whole, so the list's name may contain
    // spaces. A missing note makes the reading fail and gives false.
    return std::getline(note >> filledFor >> std::ws, filledBy) && filledBy == list && filledFor < build;
}

// Deletes the mirror's copies of files that the package contains too, in parts that an earlier
// build filled from the same list. Files that the package lacks stay. The result tells whether
// there was anything to delete.
bool Mirror::showPackageFiles(const std::string& list, int build)
{
    std::vector<Key> keys;
    for (const Part part : parts)
        if (isOfEarlierBuild(part, list, build))
            for (const auto& [key, content] : cache)
                if (key.second == part && isInPackage(key))
                    keys.push_back(key);
    // The keys were collected beforehand because this call erases entries from the cache.
    deleteFiles(keys, [](double) {});
    return !keys.empty();
}

std::vector<Mirror::Key> Mirror::obsoleteFiles() const
{
    std::vector<Key> keys;
    // The search goes through the cache and not the disk, so a file without a record is not found
    // here.
    for (const auto& [key, content] : cache)
        if (!listed.count(key))
            keys.push_back(key);
    return keys;
}

std::vector<std::string> Mirror::missingDigests() const
{
    std::vector<std::string> digests;
    for (const auto& [digest, group] : downloads)
        digests.push_back(group.front().content.sha1);
    return digests;
}

void Mirror::receive(std::streambuf& reply, const Progress& progress)
{
    MultiFileReader reader(reply);
    // An obsolete file "a" must go before "a/b" can be written, since its place is needed for a
    // directory.
    deleteObsoleteFilesIf(&Mirror::isDirectoryOfListed);
    std::set<std::string> arrived;
    SyncAhead syncAhead(directory);
    uint64_t unsaved = 0;
    while (const auto entry = reader.next()) {
        const auto wanted = downloads.find(entry->sha1);
        if (wanted == downloads.end() || !arrived.insert(entry->sha1).second) {
            // The bytes of an unknown or repeated entry must still be passed over to reach the
            // next one.
            reader.skip(*entry);
            continue;
        }
        store(reader, *entry, wanted->second, progress);
        syncAhead.wrote(entry->size);
        if ((unsaved += entry->size) > bytesBetweenSaves && Clock::now() >= earliestSave) {
            saveFileCache();
            unsaved = 0;
        }
    }
    syncAhead.finish();
    saveFileCache();
    // Every arrived digest is also in downloads, so a smaller count means that some are missing.
    // This is checked after the save, so the next run can use what did arrive.
    if (arrived.size() < downloads.size())
        throw std::runtime_error("The reply lacks files that were asked for");
}

void Mirror::store(MultiFileReader& reader, const MultiFileReader::Entry& entry, const Group& group,
                   const Progress& progress)
{
    for (const auto& [key, content] : group) {
        if (content.size != entry.size)
            throw std::runtime_error("The size of " + key.first + " is not the listed one");
        // The old record goes before the partial file is overwritten, so it cannot vouch for the
        // new bytes.
        cache.erase(partialOf(key));
    }

    // Equal files are copied afterwards: a list may name more of them than a process can keep open.
    UnfinishedFiles unfinished;
    const std::string first = unfinished.add(pathOf(partialOf(group.front().key)));
    const auto check = [&](bool isWritten) {
        if (!isWritten)
            throw std::system_error(errno, std::generic_category(), "Can't write " + first);
    };
    // Not a stream of the C++ library, which hands every piece to the system past its buffer.
    char buffer[1 << 16];
    std::unique_ptr<std::FILE, int (*)(std::FILE*)> file(std::fopen(first.c_str(), "wb"), std::fclose);
    check(file != nullptr);
    std::setvbuf(file.get(), buffer, _IOFBF, sizeof buffer);
    reader.copy(entry, [&](const char* bytes, size_t count) {
        check(std::fwrite(bytes, 1, count, file.get()) == count);
        progress(reader.progress());
    });
    // Closing writes out the rest of the buffer and can fail, for instance on a full disk. So it
    // is done by hand and checked, not left to the unique_ptr.
    check(std::fclose(file.release()) == 0);
    for (auto other = group.begin() + 1; other != group.end(); ++other) {
        boost::this_thread::interruption_point();
        std::filesystem::copy_file(first, unfinished.add(pathOf(partialOf(other->key))),
                                   std::filesystem::copy_options::overwrite_existing);
    }
    unfinished.keep();

    for (const auto& [key, content] : group) {
        // A version that is fetched again is no newer than it was.
        if (isCached(key, entry.sha1))
            copyTime(pathOf(key), pathOf(partialOf(key)));
        renames.insert(key);
        // Until moveIntoPlace the record belongs to the partial name, under which compare finds it
        // if this run ends early.
        cache[partialOf(key)] = {entry.sha1, content.size};
    }
}

void Mirror::moveIntoPlace(const Progress& progress)
{
    // This is the reverse case: an obsolete "a/b" must go before a file can take the name "a".
    deleteObsoleteFilesIf(&Mirror::isBelowListed);

    // Entries without a digest: if we are killed among the moves, the next run fetches or deletes these files.
    for (const Key& key : renames)
        cache[key] = {};
    saveFileCache();
    // The partial files and the emptied records must be on the disk before the first rename makes
    // the new content visible.
    syncFileSystem(directory);

    size_t moved = 0;
    for (const Key& key : renames) {
        const Key partial = partialOf(key);
        renameFile(pathOf(partial), pathOf(key));
        cache[key] = cache.at(partial);
        cache.erase(partial);
        progress(double(moved++) / double(renames.size()));
    }
    // The renames reach the disk before the records that vouch for them are saved.
    syncFileSystem(directory);
    saveFileCache();
}

void Mirror::deleteObsoleteFiles(const Progress& progress)
{
    deleteFiles(obsoleteFiles(), progress);
    for (const Part part : parts)
        deleteLeftoverPartials(part);
}

bool Mirror::isDirectoryOfListed(const Key& key) const
{
    const std::string prefix = key.first + "/";
    // Keys are sorted by name, so for "a" everything that starts with "a/" stands together from
    // here on. The two parts are mixed in that range, hence the comparison inside the loop.
    for (auto other = listed.lower_bound({prefix, Part::Common});
         other != listed.end() && boost::starts_with(other->first, prefix); ++other)
        if (other->second == key.second)
            return true;
    return false;
}

bool Mirror::isBelowListed(const Key& key) const
{
    const auto& [name, part] = key;
    // For "a/b/c" this looks up "a" and then "a/b". If one of them is listed it has to be a file,
    // so nothing can stay below it.
    for (size_t end = name.find('/'); end != name.npos; end = name.find('/', end + 1))
        if (listed.count({name.substr(0, end), part}))
            return true;
    return false;
}

bool Mirror::isInPackage(const Key& key) const
{
    const std::string folders[] = {"SD/", "zuSD/", ""};
    return std::any_of(std::begin(folders), std::end(folders),
                       [&](const std::string& folder) { return pelio2d::Package::exists(folder + key.first); });
}

/// Where a new version has a directory in place of a file, or the reverse, the old files cannot wait until the end.
void Mirror::deleteObsoleteFilesIf(bool (Mirror::*isInTheWay)(const Key&) const)
{
    std::vector<Key> keys;
    for (const Key& key : obsoleteFiles())
        if ((this->*isInTheWay)(key))
            keys.push_back(key);
    deleteFiles(keys, [](double) {});
}

void Mirror::deleteFiles(const std::vector<Key>& keys, const Progress& progress)
{
    if (keys.empty())
        return;
    // The emptied records are saved before the first deletion. If the run is killed in between,
    // the next one deletes the files again, which a missing file does not disturb, or has compare
    // hash those that are listed again.
    for (const Key& key : keys)
        cache[key] = {};
    saveFileCache();
    for (size_t i = 0; i < keys.size(); i++) {
        removeFile(directory, pathOf(keys[i]));
        cache.erase(keys[i]);
        progress(double(i) / double(keys.size()));
    }
    syncFileSystem(directory);
    saveFileCache();
}

/// Those that a killed run wrote and never recorded.
void Mirror::deleteLeftoverPartials(Part part) const
{
    const std::string folder = directory + "/" + nameOf(part);
    // The paths are gathered first because removeFile may also remove directories that the
    // iteration has yet to visit.
    std::vector<std::string> leftovers;
    for (const auto& file : std::filesystem::recursive_directory_iterator(folder))
        if (const std::string path = file.path();
            isPartial(path) && !cache.count({path.substr(folder.size() + 1), part}))
            leftovers.push_back(path);
    for (const std::string& path : leftovers)
        removeFile(folder, path);
}

void Mirror::markReady(Part part, const std::string& list, int build) const
{
    const std::string path = pathOf({markerName, part});
    // An empty file is enough, since isReady only tries to open it.
    if (!std::ofstream(path))
        throw std::system_error(errno, std::generic_category(), "Can't write " + path);
    // On a full disk the note may be missing. Then an empty list deletes nothing.
    std::ofstream(pathOf({buildName, part})) << build << ' ' << list;
}

void Mirror::loadFileCache()
{
    for (const Part part : parts) {
        const std::string path = pathOf({cacheName, part});
        const bool existed = std::filesystem::exists(path);
        // Names and digests are brought into the form that compare uses; otherwise files already
        // in place would look obsolete or changed.
        for (const auto& [name, content] : loadArchive<StoredCache>(path))
            cache[{normalName(name), part}] = {lowerCase(content.first), content.second};
        // A cache file that was there before loading and is gone afterwards is taken as
        // unreadable.
        if (existed && !std::filesystem::exists(path))
            pelio2d::logWarning("Warning: can't read .cache");
    }
}

void Mirror::saveFileCache()
{
    const auto start = Clock::now();
    for (const Part part : parts) {
        StoredCache stored;
        // The cache is sorted by name, so each entry belongs at the end of the stored map, and the
        // hint spares a search.
        for (const auto& [key, content] : cache)
            if (key.second == part)
                stored.try_emplace(stored.end(), key.first, content.sha1, content.size);
        if (!saveArchive(pathOf({cacheName, part}), stored))
            throw std::runtime_error("Can't write to .cache");
    }
    // A save that took 0.1 seconds puts off the next one in receive by about 2 seconds. Direct
    // calls elsewhere do not wait for this time.
    earliestSave = Clock::now() + pauseInSaveTimes * (Clock::now() - start);
}

} // namespace zu::updates
