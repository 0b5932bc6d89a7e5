#pragma once

#include "screens/settings/BubbleDialog.h"

namespace zu {

/// The application's version, in a bubble below the information button.
class VersionInfoDialog : public BubbleDialog {
public:
    static VersionInfoDialog* create();
    void initContent();

protected:
    /// Returns its width.
    float addIcon(float size, float anchorY);
};

class VersionInfoDialogMobile : public VersionInfoDialog {
public:
    static VersionInfoDialogMobile* create();
    bool init() override;
};

class VersionInfoDialogTablet : public VersionInfoDialog {
public:
    static VersionInfoDialogTablet* create();
    bool init() override;
};

} // namespace zu
