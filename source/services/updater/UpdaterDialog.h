#pragma once

#include "ui/dialogs/IconInfo.h"
#include "ui/dialogs/StandardDialog.h"

namespace zu {

class UpdaterProgressBar;

/// What the kinds of message mean for the updater.
namespace updaterMessage {
constexpr auto completed = MessageType(0), question = MessageType(1), progress = MessageType(2),
               serverError = MessageType(3), inPreparation = MessageType(4), noInternet = MessageType(5),
               textOnly = MessageType(6);
}

/// One message of the update flow: a text, an icon, and a footer that depends on the message's type.
///
/// This is the second base of the phone's and the tablet's dialog. Both bases have a `close`, so call it through the
/// base that is meant.
class UpdaterDialog {
public:
    using ResultCallback = std::function<void(bool yes)>;

    /// Not yet open. Only the download button of a question calls back, and always with true.
    static StandardDialog* create(MessageType type, ResultCallback resultCallback, const Translator::Result& text,
                                  bool hasCloseButton = true);
    virtual ~UpdaterDialog() = default;

    /// Kept alive as long as the dialog.
    void setOwner(pelio2d::Object* object) { owner = object; }

    /// These two concern the progress bar, and do nothing without one. The dialog stays open.
    void setProgress(float fraction);
    void close();

    /// The dialog does not navigate by keys itself. Whoever does supplies a marker, and names the buttons by their
    /// index: the download button, if any, then the close button.
    void setFocusMarker(pelio2d::Node* marker) { focusMarker = marker; }
    void setFocus(int index);
    void simulatePressButton(int index);

protected:
    void initContent(StandardDialog& frame, pelio2d::Menu& buttonMenu, const Translator::Result& text);

    MessageType messageType = updaterMessage::textOnly;
    ResultCallback resultCallback;

private:
    void generateFooter(pelio2d::Node& body, pelio2d::Menu& buttonMenu);
    void addDownloadButton(pelio2d::Menu& buttonMenu, float x);
    pelio2d::MenuItem* buttonAt(int index) const;

    pelio2d::Ref<pelio2d::Object> owner;
    /// A child of the body.
    UpdaterProgressBar* progressBar = nullptr;
    std::vector<pelio2d::Ref<pelio2d::MenuItem>> buttons;
    pelio2d::Ref<pelio2d::Node> focusMarker;
};

/// The updater's dialog in a standard frame.
template <class Frame>
class FramedUpdaterDialog : public Frame, public UpdaterDialog {
public:
    static FramedUpdaterDialog* create(MessageType type, ResultCallback callback, const Translator::Result& text);
};

using UpdaterDialogMobile = FramedUpdaterDialog<StandardDialogMedium>;
using UpdaterDialogTablet = FramedUpdaterDialog<StandardDialogSmall>;

} // namespace zu
