#pragma once

#include "screens/settings/BubbleDialog.h"

namespace zu {

/// Explains the play-time limit, in a bubble at the question mark.
class GameplayTimerHelpDialog : public BubbleDialog {
public:
    /// Counts as a use of the hint in the analytics.
    static GameplayTimerHelpDialog* create();

protected:
    /// Returns its size.
    pelio2d::Size addQuestionMark(float size, const pelio2d::Vec2& anchor);
    void addText(float size, float margin, const pelio2d::Vec2& offset);
};

/// Beside the question mark.
class GameplayTimerHelpDialogMobile : public GameplayTimerHelpDialog {
public:
    static GameplayTimerHelpDialogMobile* create();
    bool init() override;
};

/// Above the question mark.
class GameplayTimerHelpDialogTablet : public GameplayTimerHelpDialog {
public:
    static GameplayTimerHelpDialogTablet* create();
    bool init() override;
};

} // namespace zu
