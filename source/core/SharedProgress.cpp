/*
 * Stores levels, points and granted achievements per profile, and turns finished levels into
 * achievements. incrementFinishedLevel compares the last opened level with the finished count; a
 * new level is stored and leads through grantLevel to doAchievement, which adds the points. The
 * variants ending in ForUUID take an explicit profile id, while the others use the selected
 * profile. setAchievements must run before levels are finished, or progress is stored without
 * granting anything.
 */
#include "core/DataStorage.h"
#include "core/Report.h"
#include "core/Services.h"
#include "core/SettingsKeys.h"
#include "core/Shared.h"
#include "platform/package/UserDefaults.h"

#include <ctime>

namespace zu {

using pelio2d::logLine;
using pelio2d::logWarning;
using pelio2d::UserDefaults;

namespace {

// The profile id is part of the stored key, and extra levels have a key of their own, so the two
// counts do not mix.
std::string finishedKey(const std::string& uuid, bool extra)
{
    return uuid + (extra ? keys::finishedExtraLevels : keys::finishedLevels);
}

std::string openedKey(bool extra)
{
    return Shared::getSelectedProfileId() + (extra ? keys::lastPlayedExtraLevel : keys::lastPlayedLevel);
}

// For an account without children the selected profile id is the email itself, so the email stands
// in this key twice. Changing the composition would cut players off from their stored maximum.
std::string maximumKey()
{
    return Shared::getLoginEmail() + Shared::getSelectedProfileId() + keys::maxFinishedLevel;
}

} // namespace

void Shared::setAchievements(Achievements* definitions)
{
    // The lists must be filled before the instance is published, since granting reads them. Only
    // the pointer is kept here, so the object has to outlive its use.
    definitions->generate();
    achievementsInstance = definitions;
    AccountServices::current().refreshChildren();
}

void Shared::setNumberOfLevelsCount(int levels, int extraLevels)
{
    gameLevelsCount = levels;
    gameExtraLevelsCount = extraLevels;
}

int Shared::getNumberOfLevelsCount(bool extra)
{
    if (!extra && gameLevelsCount == 0)
        ZU_REPORT("The product's properties need a LevelsCount");
    return extra ? gameExtraLevelsCount : gameLevelsCount;
}

bool Shared::isGameFinished(bool extra)
{
    return getNumberOfFinishedLevel(extra) == getNumberOfLevelsCount(extra);
}

// The count only rises, except that 0 resets it. With 5 stored, 3 and 5 change nothing, 7 is
// stored and grants the achievement of level 7 alone, and 0 is stored without granting.
void Shared::setNumberOfFinishedLevelForUUID(int n, const std::string& uuid, bool extra)
{
    if (getNumberOfFinishedLevelForUUID(uuid, extra) >= n && n != 0)
        return;
    resetNumberOfFinishLevelToForUUID(n, uuid, extra);
    if (n == 0)
        return;
    if (!achievementsInstance)
        return ZU_REPORT("No achievements are implemented: derive them from Achievements, and hand them to "
                         "setAchievements");
    // Levels beyond the list are stored but grant nothing.
    if (n > 0 && size_t(n) <= achievementsInstance->levelAchievements.size())
        grantLevel(n);
}

// Writes the count as given, so unlike setNumberOfFinishedLevelForUUID it can lower it, and it
// grants no achievements.
void Shared::resetNumberOfFinishLevelToForUUID(int n, const std::string& uuid, bool extra)
{
    PersistentData[finishedKey(uuid, extra)] = n;
}

int Shared::getNumberOfFinishedLevelForUUID(const std::string& uuid, bool extra)
{
    return storedOr(finishedKey(uuid, extra), 0);
}

void Shared::setNumberOfFinishedLevel(int n, bool extra)
{
    setNumberOfFinishedLevelForUUID(n, getSelectedProfileId(), extra);
}

void Shared::resetNumberOfFinishLevelTo(int n, bool extra)
{
    resetNumberOfFinishLevelToForUUID(n, getSelectedProfileId(), extra);
}

int Shared::getNumberOfFinishedLevel(bool extra)
{
    return getNumberOfFinishedLevelForUUID(getSelectedProfileId(), extra);
}

void Shared::setLastOpenedLevel(int n, bool extra)
{
    PersistentData[openedKey(extra)] = n;
}

int Shared::getLastOpenedLevel(bool extra)
{
    return storedOr(openedKey(extra), 0);
}

// Replaying a finished level must not count as progress. With 4 finished, opening level 5 raises
// the count to 5, while opening level 3 leaves it and clears lastIncrementRight. The count moves
// by one even if a much later level was opened.
void Shared::incrementFinishedLevel(bool extra)
{
    const int opened = getLastOpenedLevel(extra);
    if (!extra && opened == 0)
        ZU_REPORT("Start using Shared::setLastOpenedLevel for tracking which level is player currently playing so "
                  "application can decide if finished levels can increment.");
    if (opened > getNumberOfFinishedLevel(extra))
        forceIncrementFinishedLevel(extra);
    else
        lastIncrementRight = false;
}

void Shared::forceIncrementFinishedLevel(bool extra)
{
    setNumberOfFinishedLevel(getNumberOfFinishedLevel(extra) + 1, extra);
    lastIncrementRight = true;
}

void Shared::setPoints(int points)
{
    logLine("### setPoints points:%i", points);
    setPointsForUUID(points, getSelectedProfileId());
}

int Shared::getPoints()
{
    return getPointsForUUID(getSelectedProfileId());
}

void Shared::setPointsForUUID(int points, const std::string& uuid)
{
    PersistentData[uuid + keys::points] = points;
}

int Shared::getPointsForUUID(const std::string& uuid)
{
    return storedOr(uuid + keys::points, 0);
}

void Shared::doAchievement(const std::string& id)
{
    lastIncrementedPoints = 0;
    AccountServices& accounts = AccountServices::current();
    const std::string owner = getSelectedProfileId();
    if (accounts.isLoggedIn())
        accounts.sendAchievement(id);
    // Returning here leaves the achievement unmarked, so its points can still be counted once
    // definitions exist.
    if (!achievementsInstance)
        return;

    // The service may hear of it again, but points count once.
    if (!accounts.isGranted(owner, id)) {
        const auto found = achievementsInstance->achievementPoints.find(id);
        // An id without a points entry is worth 0, but is still remembered as granted.
        const int points = found == achievementsInstance->achievementPoints.end() ? 0 : found->second;
        lastIncrementedPoints += points;
        logLine("### lastIncrementedPoints:%i points:%i", lastIncrementedPoints, points);
        setPoints(getPoints() + points);
    }
    // Must follow the isGranted check above, or the points would not be added at all. A profile
    // with 100 points that gets an achievement worth 20 has 120, and still 120 after a second
    // call.
    accounts.rememberGranted(owner, id);
}

void Shared::sendAchievements(int n)
{
    const size_t count = achievementsInstance ? achievementsInstance->levelAchievements.size() : 0;
    if (n < 1 || size_t(n) > count)
        return logWarning("There are no achievements for level %i", n);
    if (achievementsInstance->levelAchievements[size_t(n) - 1].find('#') == std::string::npos)
        grantLevel(n);
}

// Needs achievementsInstance to be set and n between 1 and the size of levelAchievements; the
// callers check both. Levels count from 1, the list from 0.
void Shared::grantLevel(int n)
{
    const Achievements& book = *achievementsInstance;
    const std::string& id = book.levelAchievements[size_t(n) - 1];
    // An id with '#' in it marks a level without an achievement. The return also skips the extra
    // and final achievements below.
    if (id.find('#') != id.npos) {
        lastIncrementedPoints = 0;
        return;
    }
    doAchievement(id);
    const auto further = book.extraAchievements.find(n);
    if (further != book.extraAchievements.end())
        doAchievement(further->second);
    // The last level in the list brings the final achievement as well: with 10 entries, that is n
    // = 10.
    if (size_t(n) == book.levelAchievements.size() && !book.finalAchievement.empty())
        doAchievement(book.finalAchievement);
}

void Shared::setMaxFinishedLevel(int n)
{
    if (n > getMaxFinishedLevel())
        UserDefaults::setInt(maximumKey(), n);
}

int Shared::getMaxFinishedLevel()
{
    return int(UserDefaults::getInt(maximumKey()));
}

// Clears only the selected profile's ordinary levels. Points, granted achievements, extra levels
// and the stored maximum remain, so replayed levels do not earn their points twice.
void Shared::startOver()
{
    setNumberOfFinishedLevel(0);
    PersistentData[keys::lastReset] = std::to_string(std::time(nullptr));
}

std::string Shared::getLastReset()
{
    return PersistentData(keys::lastReset, "");
}

bool Shared::canStartOver()
{
    return resetOffered || getNumberOfFinishedLevel() != 0;
}

// Moves a count from an old key to the selected profile once. The value -5 serves both as the
// default for a missing key and as the mark of a finished move. An old count of 3 is stored as
// progress first and the mark is set after it, so an interruption in between repeats the move
// instead of losing the count.
void Shared::initDeprecatedProgres(const std::string& key)
{
    constexpr int moved = -5;
    const auto count = int(UserDefaults::getInt(key, moved));
    if (count == moved)
        return;
    setNumberOfFinishedLevel(count);
    UserDefaults::setInt(key, moved);
}

} // namespace zu
