#pragma once

#include "platform/engine/scene/Layer.h"
#include "services/accounts/AccountRequest.h"
#include "services/accounts/Kid.h"
#include "ui/widgets/Theme.h"

#include <rapidjson/fwd.h>

#include <map>
#include <vector>

namespace pelio2d {
class Sprite;
class Texture;
} // namespace pelio2d

namespace zu {

class Incrementator;
class KavoAccountItem;

/// The family's children: the cached child list, and the chooser that shows it in a top corner of a menu screen.
///
/// The static operations work without a chooser. They read the list as the service last sent it, from the file that
/// `accountFilePath` names. What is missing in it or of another type counts as none, and a child needs a UUID:
///
///     {"children": [{"uuid": "…", "name": "Nur", "points": 126, "color": "E8833A", "birthDay": "2020-12-21",
///                    "gender": "female", "avatarId": 3, "avatar": {"instances": {"280x280": {"url": "…"}}}}]}
///
/// The chooser shows the children stacked behind the selected one; a tap spreads them out, and a second one picks.
/// Without a login it shows a button that leads to the login dialog, and for a family without children one that leads
/// to the companion app. It is busy for a moment after each layout: taps are ignored then, and a rebuild waits.
/// GL thread.
class KavoAccountController : public pelio2d::Layer {
public:
    // --- The child list (ChildList.cpp)

    /// Without a list, nobody knows.
    static bool isChildless();
    static Kid getKidStructForUUID(const std::string& uuid);
    /// With `applyPoints`, the service's points replace those stored on this device.
    static Kid getKidStructFromJson(const rapidjson::Value& child, bool applyPoints);
    /// From "RRGGBB".
    static uint32_t stringColorToUint32(const std::string& text);
    /// The round avatar: the downloaded picture, else the child's built-in one, else the default.
    static pelio2d::Sprite* getSpriteFromUUID(const std::string& uuid, int width);
    /// The downloaded picture, cut round. Null without one; an unreadable one is deleted.
    static pelio2d::Ref<pelio2d::Texture> getCachedAvatar(const std::string& uuid);

    /// Selects the first child when the selected one is none of the family's. When that one is gone, or the login has
    /// changed, it goes to the menu, unless a chooser is there.
    static void checkIfProfileChanged();
    static void reloadIfExistsSomeInstance(bool animated);
    /// Asks the service for the list, and sends the achievements that wait.
    static void reloadIfExistsSomeInstanceOnline();
    /// Follows a list that the service has sent and that is cached by now. The next rebuild happens even when it is the
    /// same. Its points count unless they lack achievements of this device.
    static void takeChildList(bool hasAllPoints);
    static std::string getDataHash();
    static void setGotoMenuCallback(std::function<void()> callback) { gotoMenuCallback = std::move(callback); }
    static std::function<void()> getGotoMenuCallback() { return gotoMenuCallback; }

    /// Rebuilds the chooser from the cached list, if that has changed.
    void generateChildrens(bool animated);
    void regenerateFromServer();
    void regenerateFromServerComplete(AccountRequest* request, std::string body, long status);

    // --- The companion app, in which families are managed

    static bool hasGtw();
    /// Without the app, its page in the store.
    static void openGtw(const std::string& path);
    /// Behind the parental gate, and always at the page for adding a child. Without the app, `onLeave` is called.
    void openGtwSafe(const std::string& path);
    void onAboutGtwLockResult(bool passed);
    void onStoreLockResult(bool passed);

    // --- The chooser

    /// Null without a host. `onSelect` follows a pick, `onLeave` precedes the login; the second callback is only kept.
    static KavoAccountController* create(pelio2d::Node* host, SenderCallback onSelect, SenderCallback second,
                                         SenderCallback onLeave);
    bool initDialogs(SenderCallback onSelect);
    void show();
    void dismiss();
    void onExit() override;
    bool getShowed() const { return shown; }
    KavoAccountItem* findByUuid(const std::string& uuid) const;

    void addChildren(const Kid& kid);
    void removeChildrens(bool animated);
    void removeNicelyNode(pelio2d::Node* node, bool animated);
    void reposition(bool animated);
    void generateGhostButton(bool animated);
    void generateFamilyButton(bool animated);
    void unselectAll();

    void selectCallback(const std::string& uuid);
    void doCallback();
    /// Collapses the list without a pick.
    void close();
    void enableMoving();
    void gotoLoginDialog(pelio2d::Object* sender);
    void gotoSuperAppChilds(pelio2d::Object* sender);

    /// These slide the chooser sideways, off the screen and back.
    void moveAccountOut();
    void moveAccountOutNow();
    void moveAccountIn();

    // --- Large pictures of a profile with its points, for reward screens

    /// The child, or the ghost where no child is logged in.
    static pelio2d::Node* getItemFromUUID(const std::string& uuid, bool counting);
    /// When counting, it starts at the points before the last achievement, and `startGhostAnim` counts up.
    static pelio2d::Sprite* getGhostButton(bool counting);
    static void startGhostAnim();

private:
    KavoAccountController();
    ~KavoAccountController() override;

    static void goToMenuAfterChange(const char* reason);
    static void openStorePage();
    void showGhostInstead(bool animated);
    void showChildList(const std::string& text, bool animated);
    void addButton(int tag, float y, SenderCallback action, bool animated);
    void arrangeItems(bool animated);
    void removeFader();
    void after(float seconds, std::function<void()> function);
    void slide(float distance, float seconds);

    /// From its making until it leaves the scene.
    inline static KavoAccountController* instance = nullptr;
    inline static std::function<void()> gotoMenuCallback;
    static pelio2d::WeakRef<Incrementator> ghostIncrement;

    pelio2d::WeakRef<pelio2d::Node> parentNode;
    std::map<std::string, pelio2d::Ref<KavoAccountItem>> itemsByUuid;
    SenderCallback onSelect, secondCallback, onLeave;
    pelio2d::Ref<pelio2d::Node> fader;
    AccountRequest::Handle refreshRequest;
    /// MD5 of the list that is shown.
    std::string dataHash;
    std::string openedFromUuid;
    bool collapsed = true, idle = true, shown = false, laidOut = false;
    bool regeneratePending = false, regenerateAnimated = false;
};

} // namespace zu
