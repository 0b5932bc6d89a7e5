#pragma once

#include "core/AppLifeListener.h"
#include "core/GameScene.h"

#include <string>

namespace pelio2d {
class Menu;
class Scene;
class SpriteMenuItem;
} // namespace pelio2d

class RML;

/// The scene in which the book is read: one page at a time, and an arrow on either side.
///
/// Pages decide what happens. The arrows only tell them that the child wants to go on, and a page's script names the
/// page that takes its place.
class MainScene : public zu::GameScene, public zu::AppLifeListener {
public:
    static pelio2d::Scene* scene();

    void loadScene(const std::string& path);
    /// An empty path, or "menu", leaves the book.
    void replaceScene(const std::string& path, int transition);

    // The next page lies on the side to which people read. An arrow slides in and out; with "Arrow" first it is gone at
    // once.
    void showNextArrow() { slideArrow(nextArrow(), true); }
    void showPrevArrow() { slideArrow(previousArrow(), true); }
    void hideNextArrow() { slideArrow(nextArrow(), false); }
    void hidePrevArrow() { slideArrow(previousArrow(), false); }
    void hideArrowNext() { hideArrowNow(nextArrow()); }
    void hideArrowPrev() { hideArrowNow(previousArrow()); }

    void sendAchievements(int level);

    void onEnter() override;
    void onExit() override;
    void applicationDidEnterBackground() override;
    void applicationWillEnterForeground() override;

private:
    pelio2d::SpriteMenuItem* makeArrow(bool right);
    pelio2d::SpriteMenuItem* nextArrow() const;
    pelio2d::SpriteMenuItem* previousArrow() const;
    static void slideArrow(pelio2d::SpriteMenuItem* arrow, bool in);
    static void hideArrowNow(pelio2d::SpriteMenuItem* arrow);
    void deleteOldPage();

    // Children of this scene.
    RML* currentPage = nullptr;
    RML* oldPage = nullptr;
    pelio2d::Menu* pageMenu = nullptr;
    pelio2d::SpriteMenuItem* rightArrow = nullptr;
    pelio2d::SpriteMenuItem* leftArrow = nullptr;
};
