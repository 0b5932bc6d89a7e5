#pragma once

#include "platform/engine/base/WeakRef.h"
#include "platform/engine/scene/Node.h"

#include <vector>

namespace zu {

class Abstract_Dialog;

/// The stack of open dialogs, with one dimmer behind the top one.
///
/// The running scene owns the dialogs, and those of a replaced scene leave with it. One that opens during a scene
/// transition belongs to the incoming scene. GL thread.
class DialogManager {
public:
    static DialogManager* getInstance();

    void showDialog(Abstract_Dialog* dialog);
    /// These two run no close callback.
    void closeDialog(Abstract_Dialog* dialog);
    void closeAllDialogs();

    /// 0 without a dialog.
    int getTopBackKeyPriority();

private:
    /// Those that are still in the running scene, the top one last.
    std::vector<pelio2d::Ref<Abstract_Dialog>> openDialogs();
    void renewDimmer();

    std::vector<pelio2d::WeakRef<Abstract_Dialog>> dialogs;
    pelio2d::WeakRef<pelio2d::Node> dimmer;
};

} // namespace zu
