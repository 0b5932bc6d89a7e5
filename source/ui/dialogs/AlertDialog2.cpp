/*
 * Asks a question and reports the answer as true or false to one callback. `create` builds four
 * buttons, all hidden; those wanted are revealed through `showButton`, and `show` then opens the
 * dialog, with the parental gate in front if asked. Buttons, keys and the back key meet in
 * `answer`, which lets only the first reply through, runs the callback by way of `tell` and then
 * closes the dialog if need be. The cross goes to `tell` directly. `exited`, set on leaving the
 * stage, keeps a late click from counting as a yes.
 */
#include "ui/dialogs/AlertDialog2.h"

#include "core/Shared.h"
#include "core/Utilities.h"
#include "platform/engine/base/Callback.h"
#include "platform/engine/input/KeyCode.h"
#include "platform/engine/scene/SpriteSheets.h"
#include "ui/dialogs/ParentalLock.h"

namespace zu {

using namespace pelio2d;

namespace {

// `buttonCap` is where the one-unit middle part of the image begins, `messageDepth` is measured
// down from the top of the body, and `halfGap` from its middle to the near edge of each of two
// buttons.
struct Layout {
    const char* buttonImage;
    float buttonCap, buttonTextSize;
    Vec2 buttonMargin;
    float titleSize, messageSize, messageDepth, halfGap;
};

const Layout& layout()
{
    static constexpr Layout phone{"images/settings/button_phone.png", 39.5f, 50, {50, 15}, 50, 30, 90, 80};
    static constexpr Layout tablet{"images/settings/button_tablet.png", 32.5f, 33, {40, 16}, 43, 20, 80, 50};
    return isPhone() ? phone : tablet;
}

template <class Text>
Label* buttonLabel(const Text& text)
{
    // Vietnamese words are too long for the usual size.
    const float size = Shared::getLang() == "vi" ? 25 : layout().buttonTextSize;
    return makeLabel(text, getFont(fonts::display), size, colours::white);
}

} // namespace

AlertDialog2* AlertDialog2::create(Node*, Callback callback, const Translator::Result& text,
                                   const Translator::Result& title)
{
    auto* dialog = pooled(new AlertDialog2);
    if (!dialog->init(CloseButtonType::Cross))
        return nullptr;
    dialog->moveToCentre();
    dialog->initContent(std::move(callback), text, title);
    dialog->setTag(34);
    return dialog;
}

void AlertDialog2::initContent(Callback value, const Translator::Result& text, const Translator::Result& title)
{
    callback = std::move(value);
    setCloseButtonCallback([this] { tell(false); });
    SpriteSheets::add("images/general1.plist");
    addTitle(title, layout().titleSize);

    const auto [width, height] = body->getContentSize();
    messageLabel = makeLabel(text, getFont(fonts::bodyBold), layout().messageSize, colours::text, width - 100);
    place(*body, messageLabel, {width / 2, height - layout().messageDepth});

    positiveButton = addButton(buttonLabel(tr["LABEL_LOGOUT_YES"]), colours::teal, &AlertDialog2::onClick);
    negativeButton = addButton(buttonLabel(tr["LABEL_LOGOUT_NO"]), colours::grey, &AlertDialog2::onClose);
    Label* ok = buttonLabel(std::string("OK"));
    okButton = addButton(ok, colours::teal, &AlertDialog2::onClick);
    // Without a button the label has no parent to keep it, so no pointer to it may remain.
    okLabel = okButton ? ok : nullptr;
    continueButton = addButton(buttonLabel(tr["LABEL_DIALOG_CONTINUE"]), colours::teal, &AlertDialog2::onClick);
}

Button9png* AlertDialog2::addButton(Label* label, const Colour& colour, void (AlertDialog2::*action)(Object*))
{
    const Layout& measures = layout();
    const auto callAction = [this, action](Object* sender) { (this->*action)(sender); };
    Button9png* button = Button9png::create(measures.buttonImage, measures.buttonImage, callAction, Rect(),
                                            Rect(measures.buttonCap, measures.buttonCap, 1, 1));
    if (!button)
        return nullptr;
    button->setNormalColor(colour);
    button->setLabel(label, measures.buttonMargin.x, measures.buttonMargin.y, true);
    button->setAnchorPoint({0.5f, 0});
    button->setVisible(false);
    // All four share this place at the bottom centre; a pair is moved apart in `spreadButtons`.
    return place(*menu, button, {middleOf(*body).x, 50});
}

AlertDialog2* AlertDialog2::showButton(Button9png* button, const Colour& colour)
{
    if (button) {
        button->setVisible(true);
        button->setNormalColor(colour);
    }
    return this;
}

void AlertDialog2::setOKText(const Translator::Result& text)
{
    // Taking the label out of its button may drop the last reference, so one is held until the
    // button has it again.
    const Ref<Label> label = okLabel;
    if (!label)
        return;
    label->setString(text);
    label->removeFromParent();
    okButton->setLabel(label, 40, 15, true);
}

void AlertDialog2::show(bool withGate)
{
    if (!withGate) {
        spreadButtons();
        return open();
    }
    // The gate's callback holds this dialog, which therefore ends with the gate, however that ends.
    ParentalLock::ask(ParentalLock::Section::Question,
                      [self = Ref<AlertDialog2>(this)](bool passed) { self->showLockCallback(passed); });
}

void AlertDialog2::showLockCallback(bool passed)
{
    // If the gate is not passed, the question is not opened and its callback is not told.
    if (passed)
        show(false);
}

/// "Yes" stands where reading begins.
void AlertDialog2::spreadButtons()
{
    // A lone button keeps its place in the middle.
    if (!positiveButton || !negativeButton || !positiveButton->isVisible() || !negativeButton->isVisible())
        return;
    Button9png* left = Shared::isRtlActive() ? negativeButton : positiveButton;
    Button9png* right = Shared::isRtlActive() ? positiveButton : negativeButton;
    // Each anchor is the edge facing the middle. On a phone with the middle at 300, the left
    // button ends at 220 and the right one begins at 380, however wide their texts are.
    left->setAnchorPoint({1, 0});
    left->setPositionX(middleOf(*body).x - layout().halfGap);
    right->setAnchorPoint({0, 0});
    right->setPositionX(middleOf(*body).x + layout().halfGap);
}

/// False when the callback threw, and so may not have done its work.
bool AlertDialog2::tell(bool answer)
{
    const Ref<AlertDialog2> alive(this);
    // A copy keeps the function alive if the member is replaced or cleared during the call.
    const Callback called = callback;
    bool finished = !called;
    if (called)
        guarded("The callback of a question", [&] {
            called(answer);
            finished = true;
        });
    return finished;
}

void AlertDialog2::answer(bool answer)
{
    // A callback that closes the dialog may take a transition's time for it.
    if (std::exchange(answered, true))
        return;
    const Ref<AlertDialog2> alive(this);
    // The dialog is left open here only if the callback has returned normally and has taken over
    // the closing. After an exception it is closed, or it would stay up with its one answer
    // already used.
    if (!tell(answer) || !callbackClosesDialog)
        close();
}

void AlertDialog2::onClick(Object*)
{
    playClick();
    if (!exited)
        answer(true);
}

void AlertDialog2::onClose(Object*)
{
    playClick();
    answer(false);
}

bool AlertDialog2::backPressed()
{
    // Not the plain `close` of the base, which would leave the callback without an answer.
    answer(false);
    return true;
}

bool AlertDialog2::keyPressed(int code)
{
    constexpr int systemEnter = 66;
    if (KeyDelegate::keyPressed(code))
        return true;
    // There are only two choices, so either arrow swaps them.
    if (code == KeyCode::Left || code == KeyCode::Right)
        changeYesNoActiveButton();
    else if (code == systemEnter || code == KeyCode::Centre)
        answer(isPositiveSelected);
    return true;
}

void AlertDialog2::changeYesNoActiveButton()
{
    const auto isShown = [](const Button9png* button) { return button && button->isVisible(); };
    if (!isShown(positiveButton) || !isShown(negativeButton))
        return;
    isPositiveSelected = !isPositiveSelected;
    positiveButton->setNormalColor(isPositiveSelected ? colours::teal : colours::grey);
    negativeButton->setNormalColor(isPositiveSelected ? colours::grey : colours::teal);
}

void AlertDialog2::onExit()
{
    StandardDialogSmall::onExit();
    exited = true;
}

} // namespace zu
