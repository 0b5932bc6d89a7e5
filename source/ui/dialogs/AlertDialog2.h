#pragma once

#include "ui/dialogs/StandardDialog.h"
#include "ui/widgets/Button9png.h"

namespace zu {

/// A small question with up to two of four prepared buttons, answered by touch, by the back key or by the D-pad.
///
///     AlertDialog2::create(scene, answer, tr["TEXT"], tr["TITLE"])
///         ->showNegativeButton(colours::grey)->showPositiveButton(colours::teal)->show(false);
///
/// The callback gets true for yes, OK and continue, and false for no, the cross and the back key. A question opens
/// once: to ask again, create another.
class AlertDialog2 : public StandardDialogSmall {
public:
    using Callback = std::function<void(bool)>;
    using Colour = pelio2d::RgbColour;

    /// The parent is not used: the dialog opens on the running scene.
    static AlertDialog2* create(pelio2d::Node* parent, Callback callback, const Translator::Result& text,
                                const Translator::Result& title = Translator::emptyResult);
    void initContent(Callback callback, const Translator::Result& text, const Translator::Result& title);

    AlertDialog2* showPositiveButton(const Colour& colour) { return showButton(positiveButton, colour); }
    AlertDialog2* showNegativeButton(const Colour& colour) { return showButton(negativeButton, colour); }
    AlertDialog2* showOKButton(const Colour& colour) { return showButton(okButton, colour); }
    AlertDialog2* showContinue(const Colour& colour) { return showButton(continueButton, colour); }
    void setOKText(const Translator::Result& text);
    /// On, an answer leaves the closing to the callback.
    void setCallbackClosesDialog(bool on) { callbackClosesDialog = on; }

    /// Behind the gate the question is asked only when an adult passes; otherwise it is dropped without an answer.
    void show(bool withGate);
    void showLockCallback(bool passed);

    bool backPressed() override;
    /// Left and right choose between yes and no, and the centre key answers.
    bool keyPressed(int code) override;
    virtual void callbacksWithFalse() { tell(false); }
    void onClick(pelio2d::Object* sender);
    void onClose(pelio2d::Object* sender);
    void changeYesNoActiveButton();
    void onExit() override;

protected:
    // Children; null where a picture or font is missing.
    Button9png *positiveButton = nullptr, *negativeButton = nullptr, *okButton = nullptr, *continueButton = nullptr;
    Label *okLabel = nullptr, *messageLabel = nullptr;

private:
    Button9png* addButton(Label* label, const Colour& colour, void (AlertDialog2::*action)(pelio2d::Object*));
    AlertDialog2* showButton(Button9png* button, const Colour& colour);
    void spreadButtons();
    bool tell(bool answer);
    void answer(bool answer);

    Callback callback;
    bool exited = false, answered = false, callbackClosesDialog = false, isPositiveSelected = true;
};

} // namespace zu
