/*
 * Builds a small dialog with a cross, a title, a picture and a wrapped message about the muted
 * device.
 */
#include "ui/dialogs/NoSoundWarningDialog.h"

#include "core/Shared.h"
#include "core/Utilities.h"
#include "platform/engine/scene/Sprite.h"

namespace zu {

using namespace pelio2d;

NoSoundWarningDialog* NoSoundWarningDialog::create()
{
    auto* dialog = pooled(new NoSoundWarningDialog);
    if (!dialog->init(CloseButtonType::Cross))
        return nullptr;
    dialog->moveToCentre();
    dialog->initContent();
    return dialog;
}

void NoSoundWarningDialog::initContent()
{
    addTitle(tr["LABEL_ATTENTION"], 43);
    const Vec2 middle = middleOf(*body);
    Sprite* picture = place(*body, Sprite::create("images/dialogs/no_sound_symbol.png"), middle + Vec2(0, 75));
    // The negative horizontal scale mirrors the picture for right-to-left languages. The picture
    // is null if its file cannot be loaded.
    if (picture && Shared::isRtlActive())
        picture->setScale(-1, 1);
    // Leaves 50 units free on each side of the centred text.
    const float width = body->getContentSize().width - 100;
    place(*body, makeLabel(tr["MUTE_DIALOG"], getFont(fonts::body), 20, colours::text, width), {middle.x, 130});
}

} // namespace zu
