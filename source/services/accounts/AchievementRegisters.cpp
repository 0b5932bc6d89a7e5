#include "services/accounts/AchievementRegisters.h"

#include "core/DataStorage.h"
#include "network/http/ArchiveFile.h"

#include <boost/serialization/map.hpp>
#include <boost/serialization/string.hpp>

namespace zu {

namespace {

constexpr auto queueFile = "achievements.dat", sentFile = "achievementsSended.dat";

} // namespace

AchievementsQueue* AchievementsQueue::shared()
{
    static auto* queue = new AchievementsQueue;
    return queue;
}

std::vector<AchievementQueueItem> AchievementsQueue::items() const
{
    std::vector<AchievementQueueItem> all;
    for (const auto& [key, entry] : entries)
        all.push_back({entry.first, entry.second});
    return all;
}

void AchievementsQueue::add(AchievementQueueItem item)
{
    entries.try_emplace(item.key(), item.uuid, item.achievementId);
    syncOut();
}

void AchievementsQueue::remove(AchievementQueueItem item)
{
    if (entries.erase(item.key()))
        syncOut();
}

AchievementQueueItem AchievementsQueue::get()
{
    const auto [uuid, id] = entries.extract(entries.begin()).mapped();
    syncOut();
    return {uuid, id};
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
    saveArchive(DataStorage::getWritablePath() + queueFile, entries);
}

AchievementsSended* AchievementsSended::shared()
{
    static auto* sent = new AchievementsSended;
    return sent;
}

void AchievementsSended::add(AchievementQueueItem item)
{
    entries.try_emplace(item.key(), item.uuid);
    syncOut();
}

void AchievementsSended::removeAllAchievementsForUUID(const std::string& uuid)
{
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
    saveArchive(DataStorage::getWritablePath() + sentFile, entries);
}

} // namespace zu
