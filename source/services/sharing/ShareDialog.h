#pragma once

#include "ui/dialogs/IconInfo.h"
#include "ui/dialogs/StandardDialog.h"

#include <map>

namespace zu {

class UpdaterProgressBar;

/// What the kinds of message mean while sharing.
namespace shareMessage {
constexpr auto finished = MessageType(0), failed = MessageType(1), progress = MessageType(2), consent = MessageType(3),
               sharing = MessageType(4), offline = MessageType(5);
}

/// A message of the sharing flow: a text, with the icon and the footer of its kind. The second base of the phone and
/// the tablet form, which differ only in their measures.
class ShareDialog {
public:
    /// Gets true at every press of the agree button, which does not close the dialog.
    using Answer = std::function<void(bool)>;

    /// The form for this device, not yet open.
    static StandardDialog* create(MessageType type, Answer answer, const std::string& text);
    /// From 0 to 1. Does nothing without a progress bar.
    void setProgress(float fraction);

protected:
    struct Measures;

    explicit ShareDialog(const Measures& measures);
    ~ShareDialog() = default;
    template <class Form>
    static Form* make(MessageType type, Answer answer, const std::string& text);

    /// A child of the dialog. The forms here have none.
    UpdaterProgressBar* progressBar = nullptr;

private:
    void initContent(pelio2d::Node& body, pelio2d::Menu& buttons, const std::string& text);
    void addMessage(pelio2d::Node& body, const std::string& text);
    void generateFooter(pelio2d::Node& body, pelio2d::Menu& buttons);
    void addAgreeButton(pelio2d::Menu& buttons, float x);

    const Measures& measures;
    const std::map<MessageType, IconInfo> icons;
    MessageType type = shareMessage::finished;
    Answer callback;
};

class ShareDialogMobile : public StandardDialogMedium, public ShareDialog {
public:
    static ShareDialogMobile* create(MessageType type, Answer answer, const std::string& text);

private:
    friend class ShareDialog;
    ShareDialogMobile();
};

class ShareDialogTablet : public StandardDialogSmall, public ShareDialog {
public:
    static ShareDialogTablet* create(MessageType type, Answer answer, const std::string& text);

private:
    friend class ShareDialog;
    ShareDialogTablet();
};

} // namespace zu
