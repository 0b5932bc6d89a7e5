#pragma once

#include "screens/framework/RecordLoading.h"

namespace zu {

/// The level selection that builds itself: at once from a property list, whose levels count from 1, or in the
/// background from records, whose levels count from 0 and are never locked.
class SelectLevelScene : public LevelMap, public RecordLoading {
public:
    using Scene = pelio2d::Scene;

    static Scene* scene(const std::string& list, unsigned level, LevelCallback onLevel, BackCallback onBack);
    /// At the first level that is not finished.
    static Scene* scene(const std::string& list, LevelCallback onLevel, BackCallback onBack);
    /// Each button has its own callback. With a load stage of 0 only the first four are ever built; 1 builds all.
    static Scene* scene(std::vector<ButtonInfo> buttons, std::vector<BackgroundInfo> backgrounds, MenuItems extraItems,
                        const Sprites& sprites, BackCallback onBack, const char* arrow, FlurryPic analyticsPictures,
                        const std::string& imageSuffix, int loadStage);

    SelectLevelScene() : RecordLoading(Locking::None) {}
    using LevelMap::init;
    bool init(const std::string& list, unsigned level, LevelCallback onLevel, BackCallback onBack);
    bool init(std::vector<ButtonInfo> buttons, std::vector<BackgroundInfo> backgrounds, MenuItems extraItems,
              const Sprites& sprites, BackCallback onBack, const char* arrow, FlurryPic analyticsPictures);
    /// Before `init`.
    void setImageSuffix(const std::string& value) { imageSuffix = value; }
    void initScreenConfig(const std::string& list) { buildFromList(list, imageSuffix, strToPoint); }
    void generateFlurry(size_t index);
    /// From "x,y". A missing number is 0.
    static pelio2d::Vec2 strToPoint(const char* text);

    void onEnter() override;
    void onExit() override;
    void update(float seconds) override;
    void backButtonCallback() override;
    virtual void afterTransitionCallback() {}
    void toggle(pelio2d::Object* sender) {}

    /// The one on the screen, or null.
    inline static SelectLevelScene* instance = nullptr;

private:
    pelio2d::Sprite* makeArrow() const override;

    bool isAsynchronous = false;
    std::string imageSuffix = ".png";
};

} // namespace zu
