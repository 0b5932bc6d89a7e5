#pragma once

#include <functional>
#include <string>
#include <utility>
#include <vector>

/// What the core asks of the modules above it.
///
/// Each of these modules derives one class, and installs its single object at start-up for the life of the process.
/// Until then the base class answers, as on a device that has nothing of the kind.
namespace zu {

using Callback = std::function<void()>;

template <class Service>
class Installed {
public:
    static void install(Service* service) { installed = service; }
    static Service& current()
    {
        static Service absent;
        return installed ? *installed : absent;
    }

private:
    inline static Service* installed = nullptr;
};

/// The native manager and the Java side.
class DeviceServices : public Installed<DeviceServices> {
public:
    virtual ~DeviceServices() = default;

    virtual bool canOpenUrl(const std::string& address) { return false; }
    /// The preferred languages of the device, best first.
    virtual std::vector<std::string> languageCodes() { return {}; }
    /// The login that survives restarts. Thread-safe.
    virtual std::string loginEmail() { return {}; }
    virtual std::string loginPassword() { return {}; }

    virtual bool debugFlag(int number) { return false; }
    virtual bool isDebugLanguageOn() { return false; }
    /// Shows the language overlay and answers the debug language text.
    virtual std::string showDebugLanguage() { return {}; }
    virtual void showVersionNumber() {}
    virtual void showMemory() {}
    virtual void showDebugFlags() {}
    virtual std::string valueForKey(const std::string&, const std::string&, const std::string&) { return {}; }
};

class AnalyticsServices : public Installed<AnalyticsServices> {
public:
    virtual ~AnalyticsServices() = default;

    virtual void setDimension(const std::string& value, int index) {}
    virtual void setValues(const std::string& attribute, const std::vector<std::string>& values) {}
    virtual void startFlurry(const std::string& key, const std::string& version) {}
};

class SoundServices : public Installed<SoundServices> {
public:
    virtual ~SoundServices() = default;

    /// The back-ends by the codes of `Shared::setAudioType`, 0 to 3.
    virtual void useEngine(int audioType) {}
    /// All but the background music that is playing.
    virtual void dropCachedSounds() {}
};

class AccountServices : public Installed<AccountServices> {
public:
    virtual ~AccountServices() = default;

    virtual bool isLoggedIn() { return false; }
    /// Whether the family's list of children is known and empty.
    virtual bool isChildless() { return false; }
    /// Asks the web service for the child list, which comes later.
    virtual void refreshChildren() {}
    /// Back to the main menu, after the account changed or the play time is up. May be empty.
    virtual Callback goToMenu() { return {}; }

    /// Tells the web service, on a thread of its own.
    virtual void sendAchievement(const std::string& id) {}
    /// The register of what was granted before, by owner and id.
    virtual bool isGranted(const std::string& owner, const std::string& id) { return false; }
    virtual void rememberGranted(const std::string& owner, const std::string& id) {}
    virtual void forgetGranted(const std::string& owner) {}
};

/// The daily limit of play time.
class PlayTimeServices : public Installed<PlayTimeServices> {
public:
    virtual ~PlayTimeServices() = default;

    virtual bool isActive() { return false; }
    virtual void run() {}
    virtual void stop() {}
    /// What is left of today, in milliseconds.
    virtual int time() { return 0; }
    virtual bool checkTimeout(const std::string& place, Callback left, Callback second) { return false; }
};

} // namespace zu
