/*
 * Builds the message dialogs of the sharing flow, with one body of code for phone and tablet. The
 * static create picks the form, and make initialises the dialog, stores type and answer, and then
 * fills the body with text, icon and footer. The message type alone decides which icon and footer
 * appear, and a Measures constant supplies sizes and pictures. The answer is reached only through
 * the agree button of a consent message.
 */
#include "services/sharing/ShareDialog.h"

#include "core/Utilities.h"
#include "platform/engine/scene/Sprite.h"
#include "services/updater/UpdaterProgressBar.h"
#include "ui/widgets/Button9png.h"
#include "ui/widgets/Label.h"

namespace zu {

using namespace pelio2d;
using std::string;

// The constants below fill these fields by position, so a new field needs a value at the same
// place in both.
struct ShareDialog::Measures {
    float textSize, textGap;
    float iconSize, iconLift;
    float completedSize;
    const char* buttonPicture;
    float buttonInset, buttonTextSize;
    Vec2 buttonMargins;
    float buttonHeight;
    /// Whether the button's text takes size and offset from its translation.
    bool buttonFollowsTranslation;
    const char* offlinePicture;

    // Dialogs keep a reference to one of these, so they must outlive every dialog, as static
    // constants do.
    static const Measures phone, tablet;
};

// clang-format off
const ShareDialog::Measures ShareDialog::Measures::phone{
    30, 70, 150, 10, 55, "images/settings/button_phone.png",  39.5f, 50, {50, 15}, 90, true,
    "images/internet_failed_conection_icon_mobile.png"};
const ShareDialog::Measures ShareDialog::Measures::tablet{
    20, 60, 100, 30, 28, "images/settings/button_tablet.png", 32.5f, 33, {30, 16}, 80, false,
    "images/internet_failed_conection_icon_tablet.png"};
// clang-format on

ShareDialog::ShareDialog(const Measures& measures)
    : measures(measures), icons{{shareMessage::finished, {"\uF00C", ByteColour(colours::green)}},
                                {shareMessage::failed, {"\uF233", ByteColour(colours::darkRed)}},
                                {shareMessage::progress, {"\uF017", ByteColour(colours::teal)}},
                                {shareMessage::consent, {"\uF1E0", ByteColour(colours::teal)}}}
{
}

StandardDialog* ShareDialog::create(MessageType type, Answer answer, const string& text)
{
    // Phones get the medium standard dialog and tablets the small one, through the bases of the
    // two forms.
    if (isPhone())
        return ShareDialogMobile::create(type, std::move(answer), text);
    return ShareDialogTablet::create(type, std::move(answer), text);
}

// Defined here and not in the header, so it can only be instantiated in this source, as the two
// create methods at the end do.
template <class Form>
Form* ShareDialog::make(MessageType type, Answer answer, const string& text)
{
    Form* form = pooled(new Form);
    // The content needs the body and menu of an initialised dialog, so a failed init ends here
    // with null, which create passes on.
    if (!form->init(DialogSystem::CloseButtonType::Cross))
        return nullptr;
    form->moveToCentre();
    // Type and answer must be stored before initContent: the footer is chosen by the type, and the
    // agree button copies the answer as it is then.
    form->type = type;
    form->callback = std::move(answer);
    form->initContent(*form->getBody(), *form->menu, text);
    return form;
}

void ShareDialog::setProgress(float fraction)
{
    if (progressBar)
        progressBar->setProgress(fraction);
}

void ShareDialog::initContent(Node& body, Menu& buttons, const string& text)
{
    addMessage(body, text);
    // The kinds `sharing` and `offline` have no entry. The first shows its text alone, the second
    // gets a picture from the footer instead.
    if (const auto found = icons.find(type); found != icons.end()) {
        const auto& [glyph, colour] = found->second;
        place(body, makeLabel(glyph, fonts::icons, measures.iconSize, {colour.r, colour.g, colour.b}),
              middleOf(body) + Vec2(0, measures.iconLift));
    }
    generateFooter(body, buttons);
}

void ShareDialog::addMessage(Node& body, const string& text)
{
    const auto [width, height] = body.getContentSize();
    // The gap is measured down from the top edge: in a body 400 high, the tablet's 60 puts the
    // text at 340.
    Label* label = place(body, makeLabel(text, getFont(fonts::bodyBold), measures.textSize, colours::text),
                         {width / 2, height - measures.textGap});
    // Limits the text to nine tenths of the body, such as 540 of 600, which leaves a margin on
    // both sides.
    if (label)
        label->setBox({0.9f * width, 0});
}

// Failed, progress and sharing messages match no branch and have no footer.
void ShareDialog::generateFooter(Node& body, Menu& buttons)
{
    const Vec2 middle = middleOf(body);
    if (type == shareMessage::finished)
        place(body, makeLabel(tr["UPDATER_COMPLETED"], getFont(fonts::display), measures.completedSize, colours::green),
              {middle.x, 130});
    else if (type == shareMessage::consent)
        addAgreeButton(buttons, middle.x);
    else if (type == shareMessage::offline)
        place(body, Sprite::create(measures.offlinePicture), middle - Vec2(0, 20));
}

void ShareDialog::addAgreeButton(Menu& buttons, float x)
{
    // Captures a copy of the answer and not the dialog, so the handler does not depend on the
    // dialog's lifetime. An empty answer makes the press do nothing, and false is never sent from
    // here.
    const auto agree = [answer = callback](Object*) {
        if (answer)
            answer(true);
    };
    // Only a 1 by 1 spot is stretched, on phones from 39.5 to 40.5 in both directions, so the
    // border of the picture keeps its shape at any button size.
    const Rect stretched(measures.buttonInset, measures.buttonInset, 1, 1);
    Button9png* button =
        Button9png::create(measures.buttonPicture, measures.buttonPicture, agree, Rect::ZERO, stretched);
    if (!place(buttons, button, {x, measures.buttonHeight}))
        return;
    button->setNormalColor(colours::green);
    const Translator::Result text = tr["I_AGREE"];
    const string font = getFont(fonts::display);
    // The whole translation result carries its own size and offset to the label; the plain text
    // leaves the size given here in force.
    Label* label = measures.buttonFollowsTranslation
                       ? makeLabel(text, font, measures.buttonTextSize, colours::white)
                       : makeLabel(text.getText(), font, measures.buttonTextSize, colours::white);
    button->setLabel(label, measures.buttonMargins.x, measures.buttonMargins.y, true);
}

ShareDialogMobile::ShareDialogMobile() : ShareDialog(Measures::phone) {}

ShareDialogMobile* ShareDialogMobile::create(MessageType type, Answer answer, const string& text)
{
    return make<ShareDialogMobile>(type, std::move(answer), text);
}

ShareDialogTablet::ShareDialogTablet() : ShareDialog(Measures::tablet) {}

ShareDialogTablet* ShareDialogTablet::create(MessageType type, Answer answer, const string& text)
{
    return make<ShareDialogTablet>(type, std::move(answer), text);
}

} // namespace zu
