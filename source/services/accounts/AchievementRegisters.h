#pragma once

#include <map>
#include <string>
#include <vector>

/// The bookkeeping of achievements across restarts: two maps, each in a text archive of the writable folder. Every
/// change goes to the disk, in order and without keeping the caller waiting. A missing or damaged file gives an empty
/// map. GL thread.
namespace zu {

struct AchievementQueueItem {
    /// Whom it is for.
    std::string uuid;
    std::string achievementId;
    /// In the queue, the e-mail address of the family that earned it. Empty in entries of earlier versions.
    std::string login = {};

    /// Without separators, as in the stored files: ("a", "bc") and ("ab", "c") are one entry.
    std::string key() const { return uuid + achievementId + login; }
};

/// The achievements that the account service has not accepted yet, in the byte order of their keys. Each waits for the
/// login under which it was earned.
class AchievementsQueue {
public:
    static AchievementsQueue* shared();
    AchievementsQueue(const AchievementsQueue&) = delete;

    size_t getSize() const { return entries.size(); }
    /// What this login may send: its own entries, in whatever letter case it was typed, and those without one.
    std::vector<AchievementQueueItem> itemsFor(const std::string& login) const;
    /// An entry with the same key stays as it is.
    void add(AchievementQueueItem item);
    void remove(AchievementQueueItem item);
    /// Takes the first entry out. There must be one.
    AchievementQueueItem get();
    /// Removes all entries.
    void empty();

    void syncIn();
    void syncOut() const;

private:
    AchievementsQueue() { syncIn(); }

    /// From key to UUID and id. The login is what the key has beyond them.
    std::map<std::string, std::pair<std::string, std::string>> entries;
};

/// The achievements that each local profile was granted, so that their points count once.
class AchievementsSended {
public:
    static AchievementsSended* shared();
    AchievementsSended(const AchievementsSended&) = delete;

    void add(AchievementQueueItem item);
    bool isSended(AchievementQueueItem item) const { return entries.count(item.key()); }
    void removeAllAchievementsForUUID(const std::string& uuid);

    void syncIn();
    void syncOut() const;

private:
    AchievementsSended() { syncIn(); }

    /// From key to UUID.
    std::map<std::string, std::string> entries;
};

} // namespace zu
