#pragma once

#include "platform/engine/actions/Action.h"
#include "platform/engine/scene/Sprite.h"
#include "screens/buttonbar/StandardButtons.h"
#include "screens/framework/SlidableScene.h"

namespace zu {

/// What the two level selections share: a wide picture with a button for each level, and a home button.
///
/// A button's tag is its level. The view can glide to a button, and an arrow at the edge points to the current level's
/// while that is off the screen. A missing picture, button or list entry is logged and left out.
class LevelMap : public SlidableScene {
public:
    using LevelCallback = std::function<void(const std::string& text, int level)>;
    using BackCallback = std::function<void()>;
    using PointReader = pelio2d::Vec2 (*)(const char*);

    void setLevelCallback(LevelCallback callback) { levelCallback = std::move(callback); }
    /// Calls the level callback, unless the tap ends a slide.
    void univesralButtonCallback(const std::string& text, int level);
    virtual void backButtonCallback();
    /// While the content coasts, it tries again five seconds later, with the current level's button. A touch stops it.
    void centerViewToButton(pelio2d::Node* button);
    void setMenuEnabled(bool on);

    // --- For whoever builds the content

    /// Builds all that a property list describes. Levels above the current one are locked.
    ///
    ///     background   pictures, side by side from x 0
    ///     buttons      any key -> path (PATH, PATH_hover and PATH_locked, each with the suffix),
    ///                  pos ("x,y"), callback, level
    ///     other        any key -> path, pos
    ///     ArrowPath    the arrow, pointing left
    void buildFromList(const std::string& file, const std::string& suffix, PointReader readPoint);
    /// Nothing is added without a normal look.
    pelio2d::MenuItem* addLevelButton(int level, const pelio2d::Vec2& position, Node* normal, Node* pressed,
                                      Node* locked, SenderCallback callback, int z = 0);
    void addExtraItem(pelio2d::MenuItem* item) { extraMenu->addChild(item); }
    Node* buttonOf(unsigned level) const { return levelMenu->getChildByTag(int(level)); }
    unsigned getCurrentLevel() const { return currentLevel; }
    bool isAllFinished() const { return allFinished; }
    /// Unless all levels are finished.
    void pulseCurrentButton();
    /// The content's x when the map opens, with a button shortly before the current one in the middle of the screen,
    /// and its x after the glide to the current one. When all levels are finished it stays at the first.
    struct Opening {
        float start, end;
    };
    /// Needs the early buttons.
    Opening opening() const;
    /// For when all that the view then passes is there: the content's width limits where it can stand.
    void open();

    void onExit() override;
    void onTouchesBegan(const pelio2d::Touches& touches, pelio2d::Event& event) override;

protected:
    void initMenus();
    void addHomeButton(BackCallback callback);
    /// For levels that count from 0: the first unfinished one, or the last.
    void takeLevelFromProgress();
    void updateArrow();
    /// Null without the picture.
    virtual pelio2d::Sprite* makeArrow() const;
    /// For ever, in place of what the node did before.
    static void pulse(Node* node, float large = 1.2f, float small = 1);

    std::string arrowPath;
    unsigned currentLevel = 0;
    bool allFinished = false;
    pelio2d::Ref<MMenu> levelMenu, extraMenu;

private:
    Node* firstButton() const;
    void showArrow(const pelio2d::Vec2& position, float rotation);
    void stopCentring();

    LevelCallback levelCallback;
    BackCallback backCallback;
    pelio2d::Ref<StandardButtons> buttonBar;
    pelio2d::Ref<Node> arrow;
    bool arrowArmed = true;
    pelio2d::Ref<pelio2d::Action> delayedCentring, centringMove;
};

} // namespace zu
