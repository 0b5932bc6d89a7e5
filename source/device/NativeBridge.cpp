#include "device/NativeBridge.h"

#include "device/JavaClass.h"
#include "platform/package/Log.h"

#define HELPER_CLASS "com/brightmoss/pelio2d/Pelio2dHelperExt"

namespace {

constexpr zu::JavaClass device{HELPER_CLASS, "NativeBridge"};
constexpr zu::JavaClass debugger{HELPER_CLASS, "DebuggerBridge"};

} // namespace

namespace zu {

const char* const kJNIPackageName = HELPER_CLASS;
const char* const kJNIPakageName = HELPER_CLASS;

} // namespace zu

using std::string;

// Device facts and addresses

bool openUrlJNI(const string& address)
{
    return device.call<bool>("openUrl", address);
}

bool canOpenUrlJNI(const string& address)
{
    return device.call<bool>("canOpenUrl", address);
}

string getManufacturerJNI()
{
    return device.call<string>("getManufacturer");
}

string getVersionNameJNI()
{
    return device.call<string>("getVersionName");
}

int getAndroidVersionJNI()
{
    return device.call<int>("getAndroidVersion");
}

double getInchesJNI()
{
    return device.call<double>("getInches");
}

bool isNetworkConnectedJNI()
{
    return device.call<bool>("isNetworkConnected");
}

void isMuteHWButtonJNI()
{
    device.call("isMuteHWButton");
}

bool removeUserDefaultJNI()
{
    return device.call<bool>("removeUserDefault");
}

// Dialogs and keyboard

void showMDialogJNI(const string& title, const string& message, const string& button)
{
    device.call("showDialog", title, message, button);
}

void showDialogJNI(const string& title, const string& message, const string& first, const string& second)
{
    device.call("showDialog", title, message, first, second);
}

void setKeyboardTypeJNI(int type)
{
    pelio2d::logTagged(pelio2d::LogPriority::Debug, "NativeBridge", "set keyboard type jni");
    device.call("setKeyboardType", type);
}

void mcloseKeyboardJNI()
{
    device.call("closeKeyboard");
}

void setAutotestingTextJNI(const string& text)
{
    device.call("setAutotestingText", text);
}

// Files, pictures, video

void saveImageToLibraryJNI(const string& path)
{
    device.call("saveImageToLibrary", path);
}

void playVideoJNI(const string& nameWithoutExtension)
{
    device.call("playVideo", nameWithoutExtension);
}

bool copyAssetsJNI(const string& from, const string& to)
{
    return device.call<bool>("copyAssets", from, to);
}

void replaceFileJNI(const string& from, const string& to)
{
    device.call("replaceFile", from, to);
}

bool replaceInFileJNI(const string& path, const std::map<string, string>& texts)
{
    return device.call<bool>("replaceInFile", path, texts);
}

void shareFileJNI(const string& first, const string& second, const string& third, const string& fourth)
{
    device.call("shareFile", first, second, third, fourth);
}

// Notifications

void presentLocalNotificationJNI(const string& first, const string& second, const string& third, const string& fourth,
                                 bool flag, int one, int two, int three, const string& last)
{
    device.call("presentLocalNotification", first, second, third, fourth, flag, one, two, three, last);
}

void cancelLocalNotificationJNI(const string& first, const string& second)
{
    device.call("cancelLocalNotification", first, second);
}

// Debugging

bool getFlagByNumberJNI(int number)
{
    return debugger.call<bool>("getFlagByNumber", number);
}

string getValueForKeyJNI(const string& first, const string& second, const string& third)
{
    return debugger.call<string>("getValueForKey", first, second, third);
}

bool getTestEnvEnabledJNI()
{
    return debugger.call<bool>("getTestEnvEnabled");
}

void initVersionNumberDisplayJNI()
{
    debugger.call("initVersionNumberDisplay");
}

void initMemoryDisplayJNI()
{
    debugger.call("initMemoryDisplay");
}

void initFlagsDisplayJNI()
{
    debugger.call("initFlagsDisplay");
}

string initLanguageDisplayJNI()
{
    return debugger.call<string>("initLanguageDisplay");
}

bool isLanguageOnJNI()
{
    return debugger.call<bool>("isLanguageOn");
}
