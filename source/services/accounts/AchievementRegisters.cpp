/*
 * Keeps two maps in memory and mirrors them to files in the writable folder. Each register is read
 * when shared() first makes it, and a change ends in syncOut, which hands the whole map to
 * saveArchiveLater. The queue's stored value has no login, so itemOf wins it back from the key
 * whenever entries are read out.
 */
#include "services/accounts/AchievementRegisters.h"

#include "core/DataStorage.h"
#include "network/http/ArchiveFile.h"

#include <boost/algorithm/string/predicate.hpp>
#include <boost/serialization/map.hpp>
#include <boost/serialization/string.hpp>

#include <algorithm>

namespace zu {

namespace {

constexpr auto queueFile = "achievements.dat", sentFile = "achievementsSended.dat";

using Entry = std::pair<const std::string, std::pair<std::string, std::string>>;

// Cuts uuid and id off the front of the key: "u1a7mail" with "u1" and "a7" leaves "mail". The
// limit keeps substr from throwing on a key shorter than both, which then gives an empty login.
AchievementQueueItem itemOf(const Entry& entry)
{
    const auto& [uuid, id] = entry.second;
    return {uuid, id, entry.first.substr(std::min(entry.first.size(), uuid.size() + id.size()))};
}

} // namespace

AchievementsQueue* AchievementsQueue::shared()
{
    static auto* queue = new AchievementsQueue;
    return queue;
}

std::vector<AchievementQueueItem> AchievementsQueue::itemsFor(const std::string& login) const
{
    std::vector<AchievementQueueItem> found;
    for (const Entry& entry : entries)
        if (const AchievementQueueItem item = itemOf(entry); item.login.empty() || boost::iequals(item.login, login))
            found.push_back(item);
    return found;
}

void AchievementsQueue::add(AchievementQueueItem item)
{
    // The insertion fails for a known key, so a duplicate causes no write.
    if (entries.try_emplace(item.key(), item.uuid, item.achievementId).second)
        syncOut();
}

void AchievementsQueue::remove(AchievementQueueItem item)
{
    if (entries.erase(item.key()))
        syncOut();
}

AchievementQueueItem AchievementsQueue::get()
{
    // Copied first, because the erase destroys the entry.
    const AchievementQueueItem first = itemOf(*entries.begin());
    entries.erase(entries.begin());
    syncOut();
    return first;
}

void AchievementsQueue::empty()
{
    entries.clear();
    syncOut();
}

void AchievementsQueue::syncIn()
{
    entries = loadArchive<decltype(entries)>(DataStorage::getWritablePath() + queueFile);
}

void AchievementsQueue::syncOut() const
{
    saveArchiveLater(DataStorage::getWritablePath() + queueFile, entries);
}

AchievementsSended* AchievementsSended::shared()
{
    static auto* sent = new AchievementsSended;
    return sent;
}

void AchievementsSended::add(AchievementQueueItem item)
{
    if (entries.try_emplace(item.key(), item.uuid).second)
        syncOut();
}

void AchievementsSended::removeAllAchievementsForUUID(const std::string& uuid)
{
    // Compares the stored uuid, since a key beginning with "ab" may also belong to "abc". An erase
    // already yields the next entry.
    for (auto entry = entries.begin(); entry != entries.end();)
        entry = entry->second == uuid ? entries.erase(entry) : std::next(entry);
    syncOut();
}

void AchievementsSended::syncIn()
{
    entries = loadArchive<decltype(entries)>(DataStorage::getWritablePath() + sentFile);
}

void AchievementsSended::syncOut() const
{
    saveArchiveLater(DataStorage::getWritablePath() + sentFile, entries);
}

} // namespace zu
