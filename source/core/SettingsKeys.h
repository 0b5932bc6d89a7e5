#pragma once

/// The names under which the core keeps its settings.
///
/// The typed keys of `pelio2d::UserDefaults` and the text keys of `zu::PersistentData` share one name space, so a key
/// is always read and written through the same store and as the same type. A key of a profile is the profile's id with
/// the name behind it, one of an account the login's e-mail with the name behind it. The anonymous profile has no id.
namespace zu::keys {

// Typed.
constexpr auto addContentDownloaded = "addContentDownloaded";
constexpr auto soundEnabled = "soundEnabled";
constexpr auto inHtml = "inHTML";
constexpr auto numberOfSessions = "numberOfSessions";
constexpr auto numberOfRuns = "numberOfRuns";
constexpr auto isFirstLaunch = "isFirstLaunch";
constexpr auto firstSessionTimestamp = "firstSessionTimestamp";
constexpr auto currentSessionTimestamp = "currentSessionTimestamp";
constexpr auto chosenLanguage = "set-0";
/// The last one that could be read without a further download.
constexpr auto readLanguage = "readLanguage";
constexpr auto showMoreGames = "showMoreGamesButton";
/// Behind the e-mail and the profile.
constexpr auto maxFinishedLevel = "_maxFinishedLevel";

// Texts.
constexpr auto testLanguageIndex = "testLanguageIndex";
constexpr auto lastReset = "lastProgressReset";
/// Behind the e-mail within an account.
constexpr auto selectedProfile = "sharedSelectedProfileId";
constexpr auto selectedProfileColour = "selectedProfileIdColor";
/// Behind the profile.
constexpr auto finishedLevels = "sharedNumberOfFinishedLevel";
constexpr auto finishedExtraLevels = "sharedNumberOfFinishedExtraLevel";
constexpr auto lastPlayedLevel = "sharedLastPlayedLevel";
constexpr auto lastPlayedExtraLevel = "sharedLastPlayedExtraLevel";
constexpr auto points = "numberOfPoints";

// Temporary texts.
constexpr auto loginEmail = "profileLoginEmail";
constexpr auto loginPassword = "profileLoginPassword";
constexpr auto writablePath = "__writablePath";

} // namespace zu::keys
