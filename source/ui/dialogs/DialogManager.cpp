/*
 * Adds dialogs to the scene that will hold them and keeps one translucent black layer behind the
 * topmost. The list here holds weak references only, and openDialogs prunes it against the scene
 * whenever it is asked. Showing and closing both end in renewDimmer, which works from that pruned
 * list, so the dimmer needs no bookkeeping of its own.
 */
#include "ui/dialogs/DialogManager.h"

#include "platform/engine/base/Director.h"
#include "platform/engine/scene/ColourLayer.h"
#include "platform/engine/scene/SceneTransition.h"
#include "ui/dialogs/Abstract_Dialog.h"
#include "ui/widgets/KeyLayer.h"
#include "ui/widgets/Theme.h"

namespace zu {

using namespace pelio2d;

namespace {

constexpr int dialogZ = 12000, dimmerZ = -100;
constexpr ByteColour dimmerColour{0, 0, 0, 77};

/// During a transition that is the incoming scene: a dialog on the transition itself would vanish unanswered with it.
Scene* sceneOfDialogs()
{
    Scene* running = pelio2d::Director::shared().runningScene();
    const auto* transition = dynamic_cast<SceneTransition*>(running);
    return transition ? transition->incomingScene() : running;
}

} // namespace

DialogManager* DialogManager::getInstance()
{
    static auto* manager = new DialogManager;
    return manager;
}

std::vector<Ref<Abstract_Dialog>> DialogManager::openDialogs()
{
    const Scene* scene = sceneOfDialogs();
    std::vector<Ref<Abstract_Dialog>> open;
    for (const auto& weak : dialogs)
        if (const auto dialog = weak.lock(); dialog && scene && dialog->getParent() == scene)
            open.push_back(dialog);
    // Writes the survivors back, which drops dialogs that died, were removed or sit in another
    // scene. Without a scene the list ends up empty.
    dialogs.assign(open.begin(), open.end());
    return open;
}

void DialogManager::showDialog(Abstract_Dialog* dialog)
{
    Scene* scene = sceneOfDialogs();
    if (!scene)
        return;
    scene->addChild(dialog, dialogZ);
    dialogs.emplace_back(dialog);
    renewDimmer();
}

void DialogManager::closeDialog(Abstract_Dialog* dialog)
{
    dialog->removeFromParentAndCleanup(true);
    renewDimmer();
}

void DialogManager::closeAllDialogs()
{
    // The loop runs over a separate list of strong references, so each dialog stays alive while it
    // is being removed.
    for (const auto& dialog : openDialogs())
        dialog->removeFromParent();
    renewDimmer();
}

int DialogManager::getTopBackKeyPriority()
{
    const auto open = openDialogs();
    return open.empty() ? KeyLayer::Dialog - 1 : open.back()->getKeypadPriority();
}

void DialogManager::renewDimmer()
{
    if (const Ref<Node> old = std::exchange(dimmer, {}).lock())
        old->removeFromParent();
    const auto open = openDialogs();
    if (open.empty())
        return;
    // The dimmer is a child of the dialog, so the window corners are converted to the dialog's own
    // space. An unscaled dialog with its origin at (100, 50) gets the corner (-100, -50) and a
    // size equal to the window.
    const Vec2 corner = open.back()->toNode({0, 0});
    const Size windowSize = pelio2d::Director::shared().windowSize();
    const Size size = open.back()->toNode(Vec2(windowSize.width, windowSize.height)) - corner;
    dimmer = place<Node>(*open.back(), ColourLayer::create(dimmerColour, size), corner, dimmerZ);
}

} // namespace zu
