/*
 * Gives a test a temporary package and writable folder and stands in for the app's services. It
 * implements five service interfaces itself and installs itself as each of them for as long as the
 * test lives. Some answers come from fields that a test sets beforehand, such as email or
 * isLimited, and many calls are written to one list, calls, so their order across services can be
 * checked.
 */
#pragma once

#include "core/DataStorage.h"
#include "core/Debugger.h"
#include "core/Services.h"
#include "core/SettingsKeys.h"
#include "core/Shared.h"
#include "platform/package/Files.h"
#include "platform/package/Log.h"
#include "platform/package/Package.h"
#include "platform/package/UserDefaults.h"
#include "support/CapturedLog.h"
#include "support/TempPackage.h"

#include <filesystem>
#include <fstream>
#include <gmock/gmock.h>

namespace zu {

/// An empty writable folder and package, fresh settings, and every service recorded in one list.
class ServicesFixture : public testing::Test,
                        protected DeviceServices,
                        protected AnalyticsServices,
                        protected SoundServices,
                        protected AccountServices,
                        protected PlayTimeServices {
protected:
    // The fields are initialised before this body runs, so the folder exists when its path is
    // handed on and the services answer from the first call.
    ServicesFixture()
    {
        TempData[keys::writablePath] = writable;

        DeviceServices::install(this);
        AnalyticsServices::install(this);
        SoundServices::install(this);
        AccountServices::install(this);
        PlayTimeServices::install(this);
    }

    // The services hold a pointer to this object, so they are cleared before its fields and bases
    // go.
    ~ServicesFixture() override
    {
        DeviceServices::install(nullptr);
        AnalyticsServices::install(nullptr);
        SoundServices::install(nullptr);
        AccountServices::install(nullptr);
        PlayTimeServices::install(nullptr);
    }

    void putInPackage(const std::string& name, const std::string& text) { files.put(name, text); }

    std::vector<std::string> languageCodes() override { return deviceLanguages; }
    std::string loginEmail() override { return email; }
    bool canOpenUrl(const std::string& address) override { return address == "snow://"; }

    void setDimension(const std::string& value, int index) override
    {
        calls.push_back("dimension " + std::to_string(index) + " " + value);
    }
    // Adds the name with a colon and then one entry per value, so an empty list leaves the name
    // alone.
    void setValues(const std::string& attribute, const std::vector<std::string>& values) override
    {
        calls.push_back(attribute + ":");
        calls.insert(calls.end(), values.begin(), values.end());
    }

    void useEngine(int type) override { calls.push_back("sound engine " + std::to_string(type)); }

    // Follows email: a test logs someone in by setting it.
    bool isLoggedIn() override { return !email.empty(); }
    bool isChildless() override { return isFamilyChildless; }
    // Asking for the way to the menu records nothing; "menu" appears when the callback is run. It
    // holds this fixture and must not be run after it.
    Callback goToMenu() override
    {
        return [this] { calls.push_back("menu"); };
    }
    void sendAchievement(const std::string& id) override { calls.push_back("send " + id); }
    bool isGranted(const std::string& owner, const std::string& id) override { return granted.count(owner + id); }
    void rememberGranted(const std::string& owner, const std::string& id) override { granted.insert(owner + id); }
    // Recorded only; what is in granted stays there.
    void forgetGranted(const std::string& owner) override { calls.push_back("forget '" + owner + "'"); }

    bool isActive() override { return isLimited; }
    void run() override { calls.push_back("run"); }
    void stop() override { calls.push_back("stop"); }
    // Two minutes and five seconds, in milliseconds.
    int time() override { return 125000; }
    // Takes the first callback at once, inside the call, and ignores the second. What the callback
    // records therefore follows the "check" entry.
    bool checkTimeout(const std::string& place, Callback left, Callback) override
    {
        calls.push_back("check " + place);
        left();
        return true;
    }

    // Must stay ahead of base and writable, which are copied from it in the order of declaration.
    // It is also destroyed after the fields below it.
    const support::TempPackage files{BOOK_TEST_OUTPUT};
    const std::string base = files.folder;
    const std::string writable = files.writable;
    support::CapturedLog log;
    std::vector<std::string> calls, deviceLanguages;
    std::string email;
    std::set<std::string> granted;
    // Off by default, so a scene doesn't check the play time until a test asks for it.
    bool isLimited = false, isFamilyChildless = false;
};

} // namespace zu
