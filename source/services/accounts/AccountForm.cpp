#include "services/accounts/AccountForm.h"

#include "core/Shared.h"
#include "core/UniversalTextFieldEventHandler.h"
#include "core/Utilities.h"
#include "platform/engine/scene/NinePatch.h"
#include "ui/widgets/Mirroring.h"
#include "ui/widgets/TextButton.h"

namespace zu {

using namespace pelio2d;

namespace {

struct BoxLayout {
    Size frame, field;
    float fontSize, iconSize, iconInset;
    /// From right to left the field is narrower and further left.
    float rtlWidth, rtlShift;
};
const BoxLayout phoneBox{{840, 80}, {820, 90}, 30, 40, 60, 720, -50};
const BoxLayout tabletBox{{576, 40}, {550, 45}, 24, 20, 30, 500, -25};

} // namespace

void AccountForm::attachTo(StandardDialog& owner, Menu& menu)
{
    constexpr float leastPhoneHeight = 670;
    dialog = &owner;
    items = &menu;
    const float scale = phoneOrTablet(std::min(1.f, formSize().height / leastPhoneHeight), 1.f);
    formBody().setContentSize(formSize() / scale);
    formBody().setScale(scale);
}

TextField* AccountForm::addBox(Box kind, float y, const RgbColour& iconColour)
{
    const BoxLayout layout = phoneOrTablet(phoneBox, tabletBox);
    const bool isEmail = kind == Box::Email;
    const Vec2 centre(formSize().width / 2, y);
    if (Node* frame =
            place(formBody(), NinePatch::create("images/settings/text_box_gray.png", {}, {9, 9, 4.5f, 2.5f}), centre)) {
        frame->setContentSize(layout.frame);
        place(*frame, makeLabel(std::string(isEmail ? "\uF003" : "\uF023"), fonts::icons, layout.iconSize, iconColour),
              {layout.frame.width - layout.iconInset, layout.frame.height / 2});
    }

    const std::string language = tr.getLanguage();
    TextField* field = TextField::create(
        tr[isEmail ? "LABEL_ACCOUNTS_PLACEHOLDER_EMAILADRESS" : "LABEL_ACCOUNTS_PLACEHOLDER_PASSWORD"].getText(),
        StandardDialog::useSystemFont(language) ? "" : getFont(fonts::body), layout.fontSize);
    if (!field)
        return nullptr;
    const bool isRtl = Shared::isRtlActive() || language == "he" || language == "ar";
    field->setName(isEmail ? "email" : "password");
    field->setFixedSize({isRtl ? layout.rtlWidth : layout.field.width, layout.field.height});
    field->setTextColor(colours::text, 255);
    field->setVerticalAlignment(VerticalAlignment::Centre);
    field->setPassword(!isEmail);
    field->onEvent(UniversalTextFieldEventHandler::handleEvent);
    return place(formBody(), field, centre + Vec2(isRtl ? layout.rtlShift : 0, 0));
}

void AccountForm::addItem(Node* item, const Vec2& anchor, const Vec2& position)
{
    const float scale = formBody().getScale();
    if (placeAnchored(*items, item, anchor, position * scale))
        item->setScale(scale);
}

Button9png* AccountForm::makeMainButton(const char* key, SenderCallback action)
{
    Label* label = makeLabel(tr[key], getFont(fonts::display), phoneOrTablet(50, 33), colours::white);
    return makeTextButton(label, colours::teal, phoneOrTablet(Vec2(50, 15), Vec2(40, 16)), std::move(action));
}

void AccountForm::addStatus(const char* key, float y)
{
    statusLabel = place(formBody(), makeLabel(tr[key], getFont(fonts::bodyBold), phoneOrTablet(30, 20), colours::text),
                        {formSize().width / 2, y});
}

void AccountForm::setStatus(const Translator::Result& text, const RgbColour& colour)
{
    if (!statusLabel)
        return;
    statusLabel->setString(text);
    statusLabel->setFillColor(ByteColour(colour));
}

void AccountForm::showStatus(const char* key)
{
    setStatus(tr[key], colours::text);
}

void AccountForm::showError(const char* key)
{
    setStatus(tr[key], {200, 0, 0});
}

void AccountForm::showConnecting()
{
    Translator::Result text = tr["LABEL_ACCOUNTS_CONNECTING"];
    text.getText() += "...";
    setStatus(text, colours::text);
}

} // namespace zu
