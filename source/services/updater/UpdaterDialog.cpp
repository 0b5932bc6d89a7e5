/*
 * Builds the dialogs of the update flow, one message each, and feeds the one that is open. The
 * factory picks the medium frame on phones and the small one elsewhere; text, icon and footer are
 * then placed once, by the message type and a table of sizes for the device. Afterwards only the
 * progress bar and the focus marker change. Buttons are collected while the content is built, so
 * the index used for key navigation follows the build order.
 */
#include "services/updater/UpdaterDialog.h"

#include "core/Shared.h"
#include "core/Utilities.h"
#include "device/KLocalytics.h"
#include "platform/engine/actions/Actions.h"
#include "platform/engine/scene/Sprite.h"
#include "services/updater/UpdaterProgressBar.h"
#include "ui/widgets/TextButton.h"

namespace zu {

using namespace pelio2d;

namespace {

struct Layout {
    float titleSize, messageSize, messageWidth, messageDepth, iconSize, iconRise, completedSize, buttonTextSize;
    Vec2 buttonMargin;
    float buttonY;
    const char* noInternetPicture;
};

const Layout& layout()
{
    // Values follow the order of the fields, so a new field needs its value at the same place in
    // both tables.
    static constexpr Layout phone{
        50, 30, 700, 70, 150, 10, 55, 50, {50, 15}, 90, "images/internet_failed_conection_icon_mobile.png"};
    static constexpr Layout tablet{
        43, 20, 600, 60, 100, 30, 28, 33, {30, 16}, 80, "images/internet_failed_conection_icon_tablet.png"};
    return isPhone() ? phone : tablet;
}

const IconInfo* iconOf(MessageType type)
{
    static const std::map<MessageType, IconInfo> icons{
        {updaterMessage::completed, {"\uF00C", ByteColour(colours::green)}},
        {updaterMessage::question, {"\uF019", ByteColour(colours::teal)}},
        {updaterMessage::progress, {"\uF019", ByteColour(colours::teal)}},
        {updaterMessage::serverError, {"\uF233", ByteColour(colours::darkRed)}},
        {updaterMessage::inPreparation, {"\uF017", ByteColour(colours::teal)}},
    };
    // Two types have no entry: the text-only message shows no picture, and the one about a missing
    // network gets its sprite in the footer instead.
    const auto icon = icons.find(type);
    return icon == icons.end() ? nullptr : &icon->second;
}

} // namespace

template <class Frame>
FramedUpdaterDialog<Frame>* FramedUpdaterDialog<Frame>::create(MessageType type, ResultCallback callback,
                                                               const Translator::Result& text)
{
    auto* dialog = pooled(new FramedUpdaterDialog);
    if (!dialog->init(DialogSystem::CloseButtonType::Cross))
        return nullptr;
    dialog->moveToCentre();
    // The type must be set before `initContent`, which picks the text's position, the icon and the
    // footer by it. Left at its default, every dialog would come out as text only.
    dialog->messageType = type;
    dialog->resultCallback = std::move(callback);
    dialog->addTitle(tr["LABEL_DOWNLOADS"], layout().titleSize);
    dialog->initContent(*dialog, *dialog->menu, text);
    return dialog;
}

template class FramedUpdaterDialog<StandardDialogMedium>;
template class FramedUpdaterDialog<StandardDialogSmall>;

StandardDialog* UpdaterDialog::create(MessageType type, ResultCallback callback, const Translator::Result& text,
                                      bool hasCloseButton)
{
    KLocalytics::screenFlow("Language Updater");
    StandardDialog* dialog = nullptr;
    if (isPhone())
        dialog = UpdaterDialogMobile::create(type, std::move(callback), text);
    else
        dialog = UpdaterDialogTablet::create(type, std::move(callback), text);
    // The button is only hidden. It is in `buttons` already and keeps its index there.
    if (dialog && dialog->getCloseButton())
        dialog->getCloseButton()->setVisible(hasCloseButton);
    return dialog;
}

void UpdaterDialog::initContent(StandardDialog& frame, Menu& buttonMenu, const Translator::Result& text)
{
    const Layout& measures = layout();
    Node& body = *frame.getBody();
    const auto [width, height] = body.getContentSize();
    place(body, makeLabel(text, getFont(fonts::bodyBold), measures.messageSize, colours::text, measures.messageWidth),
          {width / 2, messageType == updaterMessage::textOnly ? height / 2 : height - measures.messageDepth});
    if (const IconInfo* icon = iconOf(messageType))
        place(body,
              makeLabel(icon->glyph, fonts::icons, measures.iconSize, {icon->color.r, icon->color.g, icon->color.b}),
              {width / 2, height / 2 + measures.iconRise});
    // The footer comes first so that a download button gets index 0 and the close button 1. In the
    // other types the close button is at 0.
    generateFooter(body, buttonMenu);
    if (frame.getCloseButton())
        buttons.emplace_back(frame.getCloseButton());
}

void UpdaterDialog::generateFooter(Node& body, Menu& buttonMenu)
{
    const Vec2 middle = middleOf(body);
    if (messageType == updaterMessage::completed)
        place(body, makeLabel(tr["UPDATER_COMPLETED"], getFont(fonts::display), layout().completedSize, colours::green),
              {middle.x, 130});
    else if (messageType == updaterMessage::question)
        addDownloadButton(buttonMenu, middle.x);
    else if (messageType == updaterMessage::progress)
        progressBar = place(body, UpdaterProgressBar::create(Shared::isRtlActive()), {middle.x, 100});
    else if (messageType == updaterMessage::noInternet)
        place(body, Sprite::create(layout().noInternetPicture), middle - Vec2(0, 20));
}

void UpdaterDialog::addDownloadButton(Menu& buttonMenu, float x)
{
    const Layout& measures = layout();
    Label* label = makeLabel(tr["UPDATER_DOWNLOAD"], getFont(fonts::display), measures.buttonTextSize, colours::white);
    Button9png* button = makeTextButton(label, colours::green, measures.buttonMargin, [this](Object*) {
        // A copy is called, because the answer may close the dialog and so destroy the member
        // while it runs.
        if (const auto callback = resultCallback)
            callback(true);
    });
    if (place(buttonMenu, button, {x, measures.buttonY}))
        buttons.emplace_back(button);
}

void UpdaterDialog::setProgress(float fraction)
{
    if (progressBar)
        progressBar->setProgress(fraction);
}

void UpdaterDialog::close()
{
    if (progressBar)
        progressBar->close();
}

// Null for an index outside the list, which the two callers take as nothing to do. With a close
// button alone, 0 finds it, while 1 and -1 give null.
MenuItem* UpdaterDialog::buttonAt(int index) const
{
    return index >= 0 && index < int(buttons.size()) ? buttons[index].get() : nullptr;
}

void UpdaterDialog::setFocus(int index)
{
    if (const MenuItem* button = buttonAt(index); button && focusMarker)
        focusMarker->runAction(MoveTo::create(0.1f, button->getPosition()));
}

void UpdaterDialog::simulatePressButton(int index)
{
    // The reference keeps the button alive after the list is emptied, even if its action drops the
    // dialog.
    const Ref<MenuItem> button = buttonAt(index);
    if (!button)
        return;
    if (const Ref<Node> marker = std::exchange(focusMarker, nullptr))
        marker->removeFromParent();
    // Emptied before the press, so a second one, even from within the action, finds no button and
    // cannot answer twice.
    buttons.clear();
    button->activate();
}

} // namespace zu
