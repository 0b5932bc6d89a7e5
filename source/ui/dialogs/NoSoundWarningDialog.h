#pragma once

#include "ui/dialogs/StandardDialog.h"

namespace zu {

/// Tells the parent that the device is muted.
class NoSoundWarningDialog : public StandardDialogSmall {
public:
    static NoSoundWarningDialog* create();
    void initContent();
};

} // namespace zu
