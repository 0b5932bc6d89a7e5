/*
 * Gives a dialog its way onto and off the dialog stack and its hold on touches and keys. `open`
 * and `close` go through `DialogManager`; entering the stage takes the input, leaving it gives it
 * back.
 */
#include "ui/dialogs/Abstract_Dialog.h"

#include "platform/engine/base/Callback.h"
#include "platform/engine/base/ScopedValue.h"
#include "ui/dialogs/DialogManager.h"
#include "ui/widgets/KeyLayer.h"

namespace zu {

using namespace pelio2d;

void Abstract_Dialog::onEnter()
{
    Layer::onEnter();
    setIgnoresAnchor(false);
    setTouchMode(TouchMode::OneByOne);
    setTouchEnabled(true);
    // The dialog is not on the stack yet, so the top one is the one below it.
    takeKeys(this, DialogManager::getInstance()->getTopBackKeyPriority() + 1);
}

void Abstract_Dialog::onExit()
{
    Layer::onExit();
    setTouchEnabled(false);
    releaseKeys(this);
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
    // A callback that calls `close` again returns at once because of this flag. It is reset before
    // `alive` lets go, so the write never hits a dead dialog.
    const ScopedValue once(closing, true);
    // A copy, because the callback may set another one while it runs.
    if (const auto callback = closeCallback)
        guarded("The close callback of a dialog", callback);
    DialogManager::getInstance()->closeDialog(this);
}

bool Abstract_Dialog::backPressed()
{
    close();
    return true;
}

} // namespace zu
