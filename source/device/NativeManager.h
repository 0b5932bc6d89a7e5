#pragma once

#include "platform/engine/base/Ref.h"

#include <functional>
#include <map>
#include <string>
#include <utility>
#include <vector>

namespace pelio2d {
class Image;
class Scene;
} // namespace pelio2d

namespace zu {

/// The interface to the device: URLs, system facts, dialogs, keyboard, photo library, video, notifications, and the
/// login that survives restarts.
///
/// What a person or the device answers later comes through the entry points at the end, on the GL thread. Each question
/// has one place for its callback, so a new question replaces the older one's; a callback may ask the next question.
/// Without Java everything returns false, 0 or empty, and later answers never come.
///
/// Some operations serve other kinds of device. Here they do nothing or give a fixed answer, which callers rely on.
class NativeManager : public pelio2d::Object {
public:
    using Callback = std::function<void()>;
    using Answer = std::function<void(bool)>;
    /// Text and action of a dialog's button.
    using Button = std::pair<std::string, Callback>;
    using SaveSelector = void (pelio2d::Object::*)(bool);

    static NativeManager* shared();

    // --- URLs, system facts and scenes

    bool openUrl(const std::string& address);
    /// With the scheme of another application: whether that is installed.
    bool canOpenUrl(const std::string& address);
    std::string getManufacturer();
    bool isAmazon();
    /// By the area of the screen; phones and tablets have layouts of their own.
    bool isPhone();
    std::string getCurrentLanguageCode();
    std::vector<std::string> getListOfLanguageCodes();
    std::string getBundleVersion();
    int getAndroidVersion();
    bool isConnected();
    /// Callers wrap the scene in the transition they want; the number means nothing.
    void replaceScene(pelio2d::Scene* scene, int transition);

    // --- Dialogs and keyboard

    void showDialog(const std::string& title, const std::string& message, const std::string& button);
    void showDialog(const std::string& title, const std::string& message, const std::string& button, Callback onOk);
    void showDialog(const std::string& title, const std::string& message, const Button& first, const Button& second);
    static void setKeyboardType(int type);
    void closeKeyboard();
    /// In pixels; -1 until a keyboard was open.
    int getKeyboardHeight() { return keyboardHeight; }

    // --- Photo library, files and notifications

    /// The target hears whether the picture was saved, and lives until then. The device saves what lies under the path;
    /// image and flag mean nothing.
    void saveImageToLibrary(const pelio2d::Image* image, bool flag, pelio2d::Object* target, SaveSelector selector,
                            const std::string& path = "");
    bool copyAssets(const std::string& from, const std::string& to);
    void replaceFile(const std::string& from, const std::string& to);
    bool replaceInFile(const std::string& path, const std::map<std::string, std::string>& texts);
    void shareFile(const std::string&, const std::string&, const std::string&, const std::string&);
    void presentLocalNotification(const std::string&, const std::string&, const std::pair<std::string, std::string>&,
                                  const std::string& unused, bool, int, int, int, const std::string&);
    void cancelLocalNotification(const std::pair<std::string, std::string>& notification);
    void removeUserDefault();

    // --- Video and the mute switch

    void playVideo(const std::string& path, Callback onEnd, bool, bool, bool, bool);
    void playVideo(const std::string& path, bool, bool, bool, Answer onEnd, bool);
    void isMuteHWButton(Answer answer);

    // --- The login, kept encrypted. Thread-safe.

    std::string getLoginEmail();
    std::string getLoginPassword();
    void setLoginEmail(const std::string& email);
    void setLoginPassword(const std::string& password);

    // --- Answers from Java

    void callSave(bool success);
    void videoFinished(bool result);
    void dialogClick(int button);
    void dialogOkClick();
    void callHWCallback(bool muted);
    void reciveKeyboardHeight(int height) { keyboardHeight = height; }

    // --- Other kinds of device

    int getDeviceModel() { return 0; }
    bool isIphone5() { return false; }
    bool isHeadphonesPluggedIn() { return false; }
    float getSystemVolume() { return 1; }
    int getOSVersion() { return 0; }
    void setVolumeOfVideoPlayer(float) {}
    void setAVAudioSessionCategoryPlayback() {}
    void setAVAudioSessionCategoryRecord() {}
    void startIgnoringHeadphonesPlayButton() {}
    void hwcallback_invalidate() {}
    void micNoiseDetectorCreate(std::function<void(double)>) {}
    void micNoiseDetectorStart() {}
    void micNoiseDetectorStop() {}
    void createEmail(const std::string&, const std::string&, const std::string&) {}
    void changeAppseeSceneId(int) {}
    void setAutotestingText(const std::string&) {}
    void showShareClose() {}
    void hideShareClose() {}
    void deleteFileFromLibraryOrDocuments(const std::string&) {}
    void saveFileFromLibraryToPhotoGalery(const std::string&, Answer) {}
    void saveImgFileFromDocumentDirectoryToPhotoGalery(const std::string&, Answer) {}
    void setBoolForKey(bool, const std::string&) {}
    void getOnDemandResources(const std::string&, Answer) {}
    void facebookLoginBtn() {}
    void hideFacebookLoginBtn() {}
    void getFacebookEmail() {}

private:
    void startVideo(const std::string& path);

    pelio2d::Ref<pelio2d::Object> saveTarget;
    SaveSelector saveSelector = nullptr;
    Callback videoCallback;
    Answer videoResultCallback;
    Callback okCallback;
    Answer muteCallback;
    std::vector<Callback> buttonCallbacks;
    int keyboardHeight = -1;
};

} // namespace zu
