#include "device/NativeManager.h"

#include "device/NativeBridge.h"
#include "platform/engine/base/Director.h"
#include "platform/engine/base/Host.h"
#include "platform/engine/base/View.h"
#include "platform/java/Java.h"
#include "platform/package/Log.h"

namespace zu {

using pelio2d::Director;
using pelio2d::Host;

NativeManager* NativeManager::shared()
{
    static auto* instance = new NativeManager;
    return instance;
}

bool NativeManager::openUrl(const std::string& address)
{
    return openUrlJNI(address);
}

bool NativeManager::canOpenUrl(const std::string& address)
{
    return canOpenUrlJNI(address);
}

std::string NativeManager::getManufacturer()
{
    return getManufacturerJNI();
}

bool NativeManager::isAmazon()
{
    return getManufacturer() == "Amazon";
}

bool NativeManager::isPhone()
{
    constexpr double smallestTablet = 15.346; // Square inches.
    const pelio2d::View* view = Director::shared().view();
    const Host* host = Host::current();
    if (!view || !host)
        return false;
    const float dotsPerInch = float(host->dotsPerInch());
    const pelio2d::Size frame = view->frameSize();
    const float area = (frame.width / dotsPerInch) * (frame.height / dotsPerInch);
    return double(area) < smallestTablet;
}

std::string NativeManager::getCurrentLanguageCode()
{
    return Host::current() ? Host::current()->language() : "";
}

std::vector<std::string> NativeManager::getListOfLanguageCodes()
{
    return {getCurrentLanguageCode()};
}

std::string NativeManager::getBundleVersion()
{
    return getVersionNameJNI();
}

int NativeManager::getAndroidVersion()
{
    return getAndroidVersionJNI();
}

bool NativeManager::isConnected()
{
    return isNetworkConnectedJNI();
}

void NativeManager::replaceScene(pelio2d::Scene* scene, int transition)
{
    Director::shared().replaceScene(scene);
}

void NativeManager::showDialog(const std::string& title, const std::string& message, const std::string& button)
{
    showDialog(title, message, button, nullptr);
}

void NativeManager::showDialog(const std::string& title, const std::string& message, const std::string& button,
                               Callback onOk)
{
    okCallback = std::move(onOk);
    showMDialogJNI(title, message, button);
}

void NativeManager::showDialog(const std::string& title, const std::string& message, const Button& first,
                               const Button& second)
{
    buttonCallbacks = {first.second, second.second};
    showDialogJNI(title, message, first.first, second.first);
}

void NativeManager::setKeyboardType(int type)
{
    pelio2d::logLine("set keyboard type cpp");
    setKeyboardTypeJNI(type);
}

void NativeManager::closeKeyboard()
{
    mcloseKeyboardJNI();
}

void NativeManager::saveImageToLibrary(const pelio2d::Image* image, bool flag, pelio2d::Object* target,
                                       SaveSelector selector, const std::string& path)
{
    saveTarget = target;
    saveSelector = selector;
    saveImageToLibraryJNI(path);
    // Else nobody would answer.
    if (!pelio2d::Java::vm())
        Director::shared().runOnGlThread([this] { callSave(false); });
}

bool NativeManager::copyAssets(const std::string& from, const std::string& to)
{
    return copyAssetsJNI(from, to);
}

void NativeManager::replaceFile(const std::string& from, const std::string& to)
{
    replaceFileJNI(from, to);
}

bool NativeManager::replaceInFile(const std::string& path, const std::map<std::string, std::string>& texts)
{
    return replaceInFileJNI(path, texts);
}

void NativeManager::shareFile(const std::string& first, const std::string& second, const std::string& third,
                              const std::string& fourth)
{
    shareFileJNI(first, second, third, fourth);
}

void NativeManager::presentLocalNotification(const std::string& first, const std::string& second,
                                             const std::pair<std::string, std::string>& pair, const std::string& unused,
                                             bool flag, int one, int two, int three, const std::string& last)
{
    presentLocalNotificationJNI(first, second, pair.first, pair.second, flag, one, two, three, last);
}

void NativeManager::cancelLocalNotification(const std::pair<std::string, std::string>& notification)
{
    cancelLocalNotificationJNI(notification.first, notification.second);
}

void NativeManager::removeUserDefault()
{
    removeUserDefaultJNI();
}

void NativeManager::playVideo(const std::string& path, Callback onEnd, bool, bool, bool, bool)
{
    videoCallback = std::move(onEnd);
    videoResultCallback = nullptr;
    startVideo(path);
}

void NativeManager::playVideo(const std::string& path, bool, bool, bool, Answer onEnd, bool)
{
    videoCallback = nullptr;
    videoResultCallback = std::move(onEnd);
    startVideo(path);
}

void NativeManager::startVideo(const std::string& path)
{
    const size_t dot = path.rfind('.');
    const size_t slash = path.rfind('/');
    const bool hasExtension = dot != path.npos && (slash == path.npos || dot > slash);
    playVideoJNI(hasExtension ? path.substr(0, dot) : path);
}

void NativeManager::isMuteHWButton(Answer answer)
{
    muteCallback = std::move(answer);
    isMuteHWButtonJNI();
}

void NativeManager::callSave(bool success)
{
    const pelio2d::Ref<pelio2d::Object> target = std::exchange(saveTarget, nullptr);
    if (target && saveSelector)
        (target.get()->*saveSelector)(success);
}

// A callback may open the next video or dialog, so it leaves its place before it runs.

void NativeManager::videoFinished(bool result)
{
    const Answer answer = std::exchange(videoResultCallback, nullptr);
    const Callback callback = std::exchange(videoCallback, nullptr);
    if (answer)
        answer(result);
    else if (callback)
        callback();
}

void NativeManager::dialogClick(int button)
{
    const std::vector<Callback> callbacks = std::exchange(buttonCallbacks, {});
    if (size_t(button) < callbacks.size() && callbacks[size_t(button)])
        callbacks[size_t(button)]();
}

void NativeManager::dialogOkClick()
{
    if (const Callback callback = std::exchange(okCallback, nullptr))
        callback();
}

void NativeManager::callHWCallback(bool muted)
{
    if (const Answer callback = muteCallback)
        callback(muted);
}

} // namespace zu
