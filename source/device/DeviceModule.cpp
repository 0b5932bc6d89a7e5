/*
 * Connects the core's service interfaces to the device. Calls on `DeviceServices` or
 * `AnalyticsServices` end in the native manager, in JNI functions or in the two analytics
 * wrappers. `installDevice` creates both adapters and registers them, so it has to run before the
 * core needs either service. It also forwards keyboard heights to the native manager.
 */
#include "device/DeviceModule.h"

#include "core/Services.h"
#include "device/KLocalytics.h"
#include "device/NativeBridge.h"
#include "device/NativeManager.h"
#include "device/PLFlurry.h"
#include "platform/engine/input/Keyboard.h"

namespace zu {
namespace {

using std::string;

class Device : public DeviceServices {
    bool canOpenUrl(const string& address) override { return NativeManager::shared()->canOpenUrl(address); }
    std::vector<string> languageCodes() override { return NativeManager::shared()->getListOfLanguageCodes(); }
    string loginEmail() override { return NativeManager::shared()->getLoginEmail(); }
    string loginPassword() override { return NativeManager::shared()->getLoginPassword(); }

    bool debugFlag(int number) override { return getFlagByNumberJNI(number); }
    bool isDebugLanguageOn() override { return isLanguageOnJNI(); }
    string showDebugLanguage() override { return initLanguageDisplayJNI(); }
    void showVersionNumber() override { initVersionNumberDisplayJNI(); }
    void showMemory() override { initMemoryDisplayJNI(); }
    void showDebugFlags() override { initFlagsDisplayJNI(); }
    string valueForKey(const string& first, const string& second, const string& third) override
    {
        return getValueForKeyJNI(first, second, third);
    }
};

class Statistics : public AnalyticsServices {
    void setDimension(const string& value, int index) override { KLocalytics::setDimension(value, index); }
    void setValues(const string& attribute, const std::vector<string>& values) override
    {
        // The interface has no scope parameter, so attributes set through it go out with scope
        // value 0.
        KLocalytics::setValues(attribute, values, Localytics_Scope(0));
    }
    void startFlurry(const string& key, const string& version) override { PLFlurry::startSession(key, version); }
};

} // namespace

void installDevice()
{
    // Static and never deleted: the core gets plain pointers, which must stay valid as long as it
    // may use them. A second call would install the same objects again.
    static auto* device = new Device;
    static auto* statistics = new Statistics;
    DeviceServices::install(device);
    AnalyticsServices::install(statistics);
    pelio2d::Keyboard::onHeight([](int height) { NativeManager::shared()->reciveKeyboardHeight(height); });
}

} // namespace zu
