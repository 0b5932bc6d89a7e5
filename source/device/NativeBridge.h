#pragma once

#include <map>
#include <string>

/// What the activity's Java class does for the book: one function a service, each a call that returns when Java's
/// method returns. Without an answer from Java it is false, 0 or empty. Thread-safe.

namespace zu {

/// Class path of that Java class, for callers that make their own JNI calls.
extern const char* const kJNIPackageName;
extern const char* const kJNIPakageName;

} // namespace zu

extern "C" {

bool openUrlJNI(const std::string& address);
bool canOpenUrlJNI(const std::string& address);
std::string getManufacturerJNI();
std::string getVersionNameJNI();
int getAndroidVersionJNI();
double getInchesJNI();
bool isNetworkConnectedJNI();
/// The answer comes through `NativeManager::callHWCallback`.
void isMuteHWButtonJNI();
bool removeUserDefaultJNI();

void showMDialogJNI(const std::string& title, const std::string& message, const std::string& button);
void showDialogJNI(const std::string& title, const std::string& message, const std::string& first,
                   const std::string& second);
void setKeyboardTypeJNI(int type);
void mcloseKeyboardJNI();
void setAutotestingTextJNI(const std::string& text);

void saveImageToLibraryJNI(const std::string& path);
void playVideoJNI(const std::string& nameWithoutExtension);
bool copyAssetsJNI(const std::string& from, const std::string& to);
void replaceFileJNI(const std::string& from, const std::string& to);
bool replaceInFileJNI(const std::string& path, const std::map<std::string, std::string>& texts);
void shareFileJNI(const std::string&, const std::string&, const std::string&, const std::string&);

void presentLocalNotificationJNI(const std::string&, const std::string&, const std::string&, const std::string&, bool,
                                 int, int, int, const std::string&);
void cancelLocalNotificationJNI(const std::string&, const std::string&);

// The switches of debugging and testing.
bool getFlagByNumberJNI(int number);
std::string getValueForKeyJNI(const std::string&, const std::string&, const std::string&);
bool getTestEnvEnabledJNI();
void initVersionNumberDisplayJNI();
void initMemoryDisplayJNI();
void initFlagsDisplayJNI();
std::string initLanguageDisplayJNI();
bool isLanguageOnJNI();

} // extern "C"
