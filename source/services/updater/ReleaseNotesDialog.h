#pragma once

#include "ui/dialogs/StandardDialog.h"

namespace zu {

/// Tells the parents that there is a newer build of the application, and leads them to the store.
///
/// This is the second base of the phone's and the tablet's dialog.
class ReleaseNotesDialog {
public:
    /// Whether a build is known that is newer than the installed one and was not announced yet.
    static bool isDue();
    /// Opens the dialog then, once for each build.
    static void checkUpdate();
    /// Not yet open.
    static StandardDialog* create();
    virtual ~ReleaseNotesDialog() = default;

    /// Opens the store page behind the parental gate.
    virtual void updateButtonCallback();
    void logExit();

protected:
    void initContent(pelio2d::Node& body, pelio2d::Menu& buttonMenu);
};

/// The release notes in a standard frame.
template <class Frame>
class FramedReleaseNotes : public Frame, public ReleaseNotesDialog {
public:
    static FramedReleaseNotes* create();
};

using ReleaseNotesMobile = FramedReleaseNotes<StandardDialogLarge>;
using ReleaseNotesTablet = FramedReleaseNotes<StandardDialogMedium>;

} // namespace zu
