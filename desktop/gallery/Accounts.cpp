/*
 * Shows the account controller in a gallery scene, with a menu of two choices under it: one
 * finishes a level for the selected profile and animates the reward, the other logs out. The scene
 * names its own builder as the controller's menu callback, so going back to the menu builds it
 * afresh.
 */
#include "desktop/gallery/Gallery.h"

#include "core/Shared.h"
#include "platform/engine/base/Director.h"
#include "platform/engine/widgets/Menu.h"
#include "platform/package/Log.h"
#include "services/accounts/KavoAccountController.h"
#include "services/accounts/KavoAccountItem.h"
#include "ui/widgets/MenuItemText.h"

namespace {

using namespace pelio2d;
using namespace zu;

/// Finishes the selected profile's next level, and counts its points up on the large picture.
void finishLevel(Scene& scene)
{
    constexpr int rewardTag = 1;
    Shared::forceIncrementFinishedLevel();
    // The reward of the level before has the same tag; without this the pictures would pile up on
    // one spot.
    scene.removeChildByTag(rewardTag);
    Node* reward = KavoAccountController::getItemFromUUID(Shared::getSelectedProfileId(), true);
    place(scene, reward, {683, 430})->setTag(rewardTag);
    if (auto* child = dynamic_cast<KavoAccountItem*>(reward))
        child->startPointsAnimation();
    else
        KavoAccountController::startGhostAnim();
}

Scene* family()
{
    Scene* scene = gallery::sceneWith();
    // A login leads back here, and not to the book's own menu.
    KavoAccountController::setGotoMenuCallback([] { pelio2d::Director::shared().replaceScene(family()); });
    const auto picked = [](Object*) {
        // The profile is looked up when the callback runs, not when the scene is built.
        const Kid kid = KavoAccountController::getKidStructForUUID(Shared::getSelectedProfileId());
        logLine("The book runs for %s", kid.name.c_str());
    };
    KavoAccountController::create(scene, picked, {}, {})->show();

    const std::pair<std::string, SenderCallback> choices[] = {
        {"Finish a level", [scene](Object*) { finishLevel(*scene); }},
        {"Sign out", [](Object*) { AccountRequest::logout(); }},
    };
    Menu* menu = Menu::create();
    scene->addChild(menu);
    // The step is added before use, so the items stand at -200 and 200.
    float x = -600;
    for (const auto& [text, action] : choices)
        place(*menu, MenuItemText::create(text, action, 44, colours::white, fonts::display), {x += 400, -230});
    return scene;
}

const gallery::Entry familyEntry("family", "Signing in, the children and their points; needs the local server", family);

} // namespace
