#include "ui/dialogs/Abstract_Dialog.h"

#include "core/KeyController.h"
#include "platform/engine/base/ScopedValue.h"
#include "ui/dialogs/DialogManager.h"

namespace zu {

using namespace pelio2d;

void Abstract_Dialog::onEnter()
{
    Layer::onEnter();
    setIgnoresAnchor(false);
    setTouchMode(TouchMode::OneByOne);
    setTouchEnabled(true);
    // The dialog is not on the stack yet, so the top one is the one below it.
    const int priority = DialogManager::getInstance()->getTopBackKeyPriority() + 1;
    BackKeyController::shared().addDelegate(this, priority);
    KeyController::shared().addDelegate(this, priority);
}

void Abstract_Dialog::onExit()
{
    Layer::onExit();
    setTouchEnabled(false);
    BackKeyController::shared().removeDelegate(this);
    KeyController::shared().removeDelegate(this);
}

void Abstract_Dialog::open()
{
    DialogManager::getInstance()->showDialog(this);
}

void Abstract_Dialog::close()
{
    if (!getParent() || closing)
        return;
    const Ref<Abstract_Dialog> alive(this);
    const ScopedValue once(closing, true);
    if (const auto callback = closeCallback)
        callback();
    DialogManager::getInstance()->closeDialog(this);
}

bool Abstract_Dialog::backPressed()
{
    close();
    return true;
}

} // namespace zu
