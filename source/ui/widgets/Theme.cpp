/*
 * Holds what widgets share: guarded callbacks, the click sound, the device check and a node's
 * middle.
 */
#include "ui/widgets/Theme.h"

#include "device/NativeManager.h"
#include "sound/SoundsController.h"

namespace zu {

void callBack(SenderCallback callback, pelio2d::Object* sender)
{
    // Taken before the call, since the callback may drop the last other reference.
    const pelio2d::Ref<pelio2d::Object> alive(sender);
    if (callback)
        callback(sender);
}

void playClick()
{
    SoundsController::shared()->playEffect("zusounds/click.mp3", {}, 128, false);
}

bool isPhone()
{
    return NativeManager::shared()->isPhone();
}

pelio2d::Vec2 middleOf(const pelio2d::Node& node)
{
    return pelio2d::Rect({}, node.getContentSize()).centre();
}

} // namespace zu
