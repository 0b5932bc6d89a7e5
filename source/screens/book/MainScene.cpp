#include "screens/book/MainScene.h"

#include "core/Shared.h"
#include "pages/RML.h"
#include "platform/engine/actions/Actions.h"
#include "platform/engine/base/Director.h"
#include "platform/engine/scene/Scene.h"
#include "platform/engine/scene/Sprite.h"
#include "platform/engine/widgets/Menu.h"
#include "platform/engine/widgets/SpriteMenuItem.h"
#include "screens/book/SplashScene.h"

using namespace pelio2d;
using zu::Shared;

namespace {

constexpr int pageZ = 7, menuZ = 100;
/// From the edges of the screen to the middle of an arrow.
constexpr float arrowMargin = 81;

Rect visibleArea()
{
    return pelio2d::Director::shared().visibleArea();
}

} // namespace

Scene* MainScene::scene()
{
    MainScene* layer = pooled(new MainScene);
    if (!layer->init())
        return nullptr;
    Scene* scene = Scene::create();
    scene->addChild(layer);
    return scene;
}

void MainScene::onEnter()
{
    GameScene::onEnter();
    rightArrow = makeArrow(true);
    leftArrow = makeArrow(false);
    pageMenu = Menu::create({rightArrow, leftArrow});
    pageMenu->setPosition(visibleArea().centre());
    addChild(pageMenu, menuZ);

    loadScene("rml/page1.rml");
    currentPage->setTouchesEnabled(true);
    currentPage->sendEvent("startPage");
}

void MainScene::onExit()
{
    if (currentPage)
        currentPage->sendEvent("onExit");
    GameScene::onExit();
}

void MainScene::loadScene(const std::string& path)
{
    const Rect area = visibleArea();
    RML* page = RML::create(path, area.size);
    page->setPosition(area.origin);
    page->setScene(this);
    page->setReplaceSceneCallback([this](const std::string& next, int transition) { replaceScene(next, transition); });
    page->setTouchesEnabled(false);
    addChild(page, pageZ);
    oldPage = std::exchange(currentPage, page);
}

void MainScene::replaceScene(const std::string& path, int)
{
    currentPage->setTouchesEnabled(false);
    pageMenu->setEnabled(false);
    currentPage->sendEvent("pause");
    currentPage->setEnabled(false);
    if (path.empty() || path == "menu") {
        runAction(Call::create(SplashScene::goToMenu));
        return;
    }
    try {
        loadScene(path);
    } catch (...) {
        // The child stays on a page that works.
        pageMenu->setEnabled(true);
        currentPage->setEnabled(true);
        currentPage->sendEvent("resume");
        currentPage->setTouchesEnabled(true);
        throw;
    }
    // The old page is often the one whose script is running.
    runAction(Call::create([this] { deleteOldPage(); }));
}

void MainScene::deleteOldPage()
{
    pageMenu->setEnabled(true);
    if (RML* page = std::exchange(oldPage, nullptr))
        removeChild(page);
    currentPage->sendEvent("resume");
    currentPage->setTouchesEnabled(true);
    currentPage->sendEvent("startPage");
}

void MainScene::sendAchievements(int level)
{
    Shared::sendAchievements(level);
}

void MainScene::applicationDidEnterBackground()
{
    if (currentPage)
        currentPage->sendEvent("applicationDidEnterBackground");
}

void MainScene::applicationWillEnterForeground()
{
    if (currentPage)
        currentPage->sendEvent("applicationWillEnterForeground");
}

/// Outside the screen at first.
SpriteMenuItem* MainScene::makeArrow(bool right)
{
    Sprite* looks[] = {Sprite::create("buttons/button_arrow.png"), Sprite::create("buttons/button_arrow_hover.png")};
    for (Sprite* look : looks)
        if (look)
            look->setFlippedX(!right);
    SpriteMenuItem* arrow = SpriteMenuItem::create(looks[0], looks[1], nullptr, [=](Object*) {
        if (currentPage->getTouchesEnabled())
            currentPage->sendEvent(right != Shared::isRtlActive() ? "nextpage" : "prevpage");
    });
    const float x = visibleArea().size.width / 2 - arrowMargin;
    arrow->setPositionX(right ? x : -x);
    hideArrowNow(arrow);
    return arrow;
}

SpriteMenuItem* MainScene::nextArrow() const
{
    return Shared::isRtlActive() ? leftArrow : rightArrow;
}

SpriteMenuItem* MainScene::previousArrow() const
{
    return Shared::isRtlActive() ? rightArrow : leftArrow;
}

void MainScene::slideArrow(SpriteMenuItem* arrow, bool in)
{
    constexpr float seconds = 0.8f;
    const float edge = -visibleArea().size.height / 2;
    arrow->stopActions();
    arrow->setEnabled(false);
    arrow->runAction(
        Sequence::create({MoveTo::create(seconds, {arrow->getPositionX(), edge + (in ? 1 : -1) * arrowMargin}),
                          Call::create([=] { arrow->setEnabled(in); })}));
}

void MainScene::hideArrowNow(SpriteMenuItem* arrow)
{
    arrow->stopActions();
    arrow->setPositionY(-visibleArea().size.height / 2 - arrowMargin);
    arrow->setEnabled(false);
}
