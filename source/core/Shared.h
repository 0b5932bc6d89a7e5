#pragma once

#include "core/Achievements.h"
#include "platform/engine/base/Colour.h"
#include "platform/engine/base/Geometry.h"

#include <string>
#include <vector>

namespace pelio2d {
class Node;
}

namespace zu {

class Director;

/// What the whole application shares: the back-end of sounds, the language, the child's progress and profile, and flags
/// that travel between modules. GL thread, but for the login, which worker threads read too.
class Shared {
public:
    /// Silences and restores the music of scripts, which install one.
    class MuteManager {
    public:
        virtual void mute() = 0;
        virtual void unmute() = 0;
    };

    // --- Application state

    /// 0 the simple engine, 1 the standard one, 2 silence, 3 the full one. Another code counts as 0.
    static void setAudioType(int type);
    static int getAudioType() { return audioType; }

    static void setAllowRetina(bool allowed) { retinaAllowed = allowed; }
    static void setRetinaMode(bool on) { retinaModeSet = on; }
    static bool isRetina() { return retinaModeSet; }

    static void setGameId(const std::string& id) { gameId = id; }
    static std::string getGameId() { return gameId; }
    /// Read anew from the product's properties at every call.
    static std::string getGameName();
    static int getNumberOfRuns();
    static bool showMoreGames();
    static void startFlurry(const std::string& key, const std::string& version);

    /// Content packages to download.
    static std::vector<std::string>& getPackages() { return packages; }
    static void addPackageToDownload(const std::string& package) { packages.push_back(package); }

    static bool getExtraContentAvailable() { return extraContentAvailable; }
    static void setExtraContentAvailable(bool available) { extraContentAvailable = available; }
    static void setMuteManager(MuteManager* manager) { muteManager = manager; }
    /// Null until scripts have installed one.
    static MuteManager* getMuteManager() { return muteManager; }

    /// Not the writable folder, but "tmp" in it, the root of the staged downloads. Without a separator at its end.
    static std::string getWritablePath();
    /// The writable folder itself.
    static std::string getWritablePathLibrary();

    /// From low up to, but not, high; low when there is nothing between.
    static int rand(int low, int high);
    /// Not the position in world space, which `Node::toWorld` gives: the sum of the offsets along the chain of parents,
    /// each under its direct parent's scale, anchor and rotation alone.
    static pelio2d::Vec2 getAbsolutePosition(pelio2d::Node* node);
    /// Tells the analytics which companion applications are installed.
    static void logLocalyticsInstalledGames();

    static Director* getDirectorInstance();
    /// Makes the view when there is none yet, and settles how the book is shown. Raises `std::runtime_error` without a
    /// view.
    static void initPLDirector();
    static void loadSpritesToCache();

    /// Names the content that the updater fetches; empty: it does not start.
    inline static std::string autoUpdaterKey;
    inline static bool downloadAllLanguages = false;

    // --- Language

    static const std::string& getLang() { return langString; }
    static bool isRtlActive() { return rtlActive; }
    static void enableRtlDirection() { rtlAllowed = true; }
    /// Whether the book is laid out right to left in this language.
    static bool isRtl(const std::string& code) { return rtlAllowed && (code == "ar" || code == "he"); }
    /// Records the language and rebuilds the search paths, without loading its texts.
    static void setLangString(const std::string& code);
    /// Loads the texts as well. False without them; the paths have changed all the same.
    static bool setLang_(const std::string& code);
    static void addLangPath(const std::string& folder);
    /// The choice at start-up: the language chosen in the settings, or else that of the device.
    static void initLang();
    /// The code under which a language chosen in the settings is read. They offer English as "en_GB" only, but most
    /// devices start the book in "en": whoever has downloaded that need not download English again.
    static std::string codeToRead(const std::string& chosen);
    /// The updater's answer, from start-up on.
    inline static bool (*isDownloaded)(const std::string& code) = [](const std::string&) { return false; };
    /// For a start that names the device's language: it then comes first.
    inline static bool prefersDeviceLanguage = false;
    /// The language packs that exist for download.
    static std::vector<std::string> getAllLanguages();
    static void initSearchPaths(const std::string& code);
    /// A folder that is searched before all others from the next rebuild on, and last of all until then.
    static void pushCustomDir(const std::string& folder);

    // --- Progress of the selected profile, or of the one with the given id. "Extra" means the extra levels.

    static void setAchievements(Achievements* definitions);
    /// Null before start-up.
    static Achievements* getAchievements() { return achievementsInstance; }
    static void setNumberOfLevelsCount(int levels, int extraLevels);
    static int getNumberOfLevelsCount(bool extra = false);
    static bool isGameFinished(bool extra = false);

    /// Grants what belongs to level n. A count never falls, except to 0.
    static void setNumberOfFinishedLevelForUUID(int n, const std::string& uuid, bool extra = false);
    static void resetNumberOfFinishLevelToForUUID(int n, const std::string& uuid, bool extra = false);
    static int getNumberOfFinishedLevelForUUID(const std::string& uuid, bool extra = false);
    static void setNumberOfFinishedLevel(int n, bool extra = false);
    static void resetNumberOfFinishLevelTo(int n, bool extra = false);
    static int getNumberOfFinishedLevel(bool extra = false);
    /// Counts from 1; 0 means none.
    static void setLastOpenedLevel(int n, bool extra = false);
    static int getLastOpenedLevel(bool extra = false);

    /// Raises the count by one when the level opened last lies beyond it.
    static void incrementFinishedLevel(bool extra = false);
    static void forceIncrementFinishedLevel(bool extra = false);
    static bool isLastIncrementExecuted() { return lastIncrementRight; }

    static void setPoints(int points);
    static int getPoints();
    static void setPointsForUUID(int points, const std::string& uuid);
    static int getPointsForUUID(const std::string& uuid);
    static int getLastIncrementedPoints() { return lastIncrementedPoints; }
    static void resetLastIncrementedPoints() { lastIncrementedPoints = 0; }

    static void doAchievement(const std::string& id);
    /// Grants what belongs to level n without touching the counts.
    static void sendAchievements(int n);
    static void setMaxFinishedLevel(int n);
    static int getMaxFinishedLevel();
    /// "Start over" in the settings: the selected profile has no finished levels again. What the book keeps besides
    /// them is its own affair; it compares this text, which is another one after each reset and empty before the first.
    static void startOver();
    static std::string getLastReset();
    /// Whether there are finished levels to reset, or a script has said that there is more.
    static bool canStartOver();
    static void offerReset(bool on) { resetOffered = on; }
    /// Moves the count that an older version kept under this key, once.
    static void initDeprecatedProgres(const std::string& key);

    // --- Profile

    /// Whose progress it is: the selected child's id, the account's e-mail when it has no children, or that of the
    /// anonymous profile, which is empty at first. Until an account's children are known, the last choice stays.
    static std::string getSelectedProfileId();
    static void setSelectedProfileId(const std::string& id);
    /// Forgets the progress of the anonymous profile.
    static void resetSelectedProfileId();
    static std::string getLoginEmail();
    static std::string getLoginPassword();
    /// Red is the lowest byte.
    static void setSelectedProfileColor(unsigned colour);
    static unsigned getSelectedProfileColor();
    static pelio2d::RgbColour getSelectedProfileColorAsColor3B();

private:
    static void grantLevel(int n);

    inline static int audioType = 0;
    inline static bool retinaAllowed = true;
    inline static bool retinaModeSet = false;
    inline static std::string gameId;
    inline static std::vector<std::string> packages;
    inline static bool extraContentAvailable = false;
    inline static MuteManager* muteManager = nullptr;

    inline static std::string langString;
    inline static bool rtlAllowed = false;
    inline static bool rtlActive = false;
    inline static std::vector<std::string> paths;
    inline static std::vector<std::string> customPaths;

    inline static Achievements* achievementsInstance = nullptr;
    inline static int gameLevelsCount = 0;
    inline static int gameExtraLevelsCount = 0;
    inline static bool lastIncrementRight = false;
    inline static int lastIncrementedPoints = 0;
    inline static bool resetOffered = false;
};

} // namespace zu
