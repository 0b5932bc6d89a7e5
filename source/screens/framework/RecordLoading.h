#pragma once

#include "platform/engine/base/WeakRef.h"
#include "screens/framework/LevelMap.h"

namespace zu {

/// A level's button; the level is its index in the list.
///
/// A tap that ends a slide of the map calls the callback too. It should do nothing while `TempData["select_sliding"]`
/// is true.
struct ButtonInfo {
    std::string name;
    pelio2d::Vec2 position;
    SenderCallback callback;
    bool built = false;
};

struct BackgroundInfo {
    std::string path;
    bool built = false;
};

/// Offered to other books; the sample book doesn't use it.
struct OtherInfo {
    std::string path;
    pelio2d::Vec2 position;
};

/// Touch areas for analytics, as parallel lists. A flagged one is left out once its level is reached.
struct FlurryPic {
    std::vector<pelio2d::Size> sizes;
    std::vector<pelio2d::Vec2> positions;
    std::vector<std::string> names;
    std::vector<bool> flags;
};

using Sprites = std::vector<pelio2d::Ref<pelio2d::Sprite>>;

/// Fills a level map from records without holding up its first frame: a second base of whoever does so.
///
/// Four buttons up to the current level are built at once. All other pictures are decoded in the background, because a
/// single background would take longer than a frame. The early backgrounds, those that the view passes as the map
/// opens, come first, and the content is hidden for the few frames until they stand. Of the rest each kind is built
/// when its last picture has arrived. Arrivals after the map has left are ignored.
class RecordLoading {
public:
    void delayedLoad();
    void asyncLoadBackgrounds(pelio2d::Object* texture);
    void asyncLoadButtons(pelio2d::Object* texture);
    void asyncLoadOthers(pelio2d::Object* texture) {}
    void generateBackgroundWithIndex(size_t index);
    void generateButtonWithIndex(size_t index);
    void addAsyncButtons();

protected:
    /// Whether levels above the current one are disabled, with the pictures NAME_disabled and NAME_disabled_hover.
    enum class Locking { None, AboveCurrentLevel };
    explicit RecordLoading(Locking locking) : locking(locking) {}
    ~RecordLoading();

    /// Empties the texture cache.
    void prepare(LevelMap& map, const std::string& imageSuffix);

    std::vector<ButtonInfo> buttons;
    std::vector<BackgroundInfo> backgrounds;
    MenuItems extraItems;
    FlurryPic analyticsPictures;
    /// Rises when the buttons' pictures have arrived. Only above 1 are the remaining buttons built.
    int loadStage = 0;

private:
    /// Null when it has left the scene.
    pelio2d::Ref<LevelMap> openMap() const;
    void buildEarlyButtons(LevelMap& map);
    void requestEarlyBackgrounds(LevelMap& map);
    void earlyBackgroundArrived(size_t index);
    void requestLateBackgrounds();
    void requestButtons();
    void logPictures(size_t index) const;

    const Locking locking;
    pelio2d::WeakRef<LevelMap> target;
    std::string suffix;
    /// A guess until the first one is there.
    float backgroundWidth = 1366;
    int pendingEarlyBackgrounds = 0, pendingBackgrounds = 0, pendingButtons = 0;
};

} // namespace zu
