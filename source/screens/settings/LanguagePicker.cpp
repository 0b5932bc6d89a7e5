#include "screens/settings/LanguagePicker.h"

#include "platform/engine/actions/Actions.h"
#include "platform/engine/base/WeakRef.h"
#include "screens/settings/SettingsParts.h"
#include "ui/widgets/MMenu.h"
#include "ui/widgets/Mirroring.h"

namespace zu {

using namespace pelio2d;

namespace {

constexpr auto largeFlags = "images/flags/phone/";

}

LanguagePicker* LanguagePicker::create()
{
    auto* picker = pooled(new LanguagePicker);
    return (isPhone() ? picker->initPhone() : picker->init()) ? picker : nullptr;
}

bool LanguagePicker::init()
{
    constexpr Layout layout{"images/flags/", 40, 5, 60, 90, 35, 88, 15, {110, 50}, 25};
    constexpr float barWidth = 30;
    loadLanguages();

    Sprite* frame = spriteOrStandIn("images/settings/background_flags_tablet.png", {700, 200});
    frame->setFlippedX(Shared::isRtlActive());
    background = placeAnchored(*this, frame, {0, 0}, {}, 4);
    const Size size = frame->getContentSize();
    setContentSize(size);
    setAnchorPoint({0.5f, 0.5f});

    makeList(size);
    list->setScrollBarPosition(mirrored({barWidth / 2, 5}, size.width));
    frame->addChild(list);
    const int count = int(languages.size());
    const float height = (layout.flagSide + 40) * (count / 4.f) + (count % layout.columns ? 124 : 42);
    addGrid(*MMenu::create(), layout, {size.width - barWidth, height});
    return true;
}

bool LanguagePicker::initPhone()
{
    constexpr Layout layout{largeFlags, 80, 5, 120, 200, 90, 195, 30, {230, 80}, 80};
    loadLanguages();
    fillLargeDialog();
    const float height = largeGridHeight(layout);
    addGrid(*Menu::create(), layout, {addLargeList(height), height});
    return true;
}

void LanguagePicker::addGrid(Menu& menu, const Layout& layout, const Size& grid)
{
    LayoutBox* box = LayoutBox::create();
    box->setContentSize({getContentSize().width, grid.height});
    addFlags(*box, menu, layout, grid);
    list->addItem(box);
}

bool LanguagePicker::isOutsideFrame(const Node& flag) const
{
    if (!background)
        return false;
    const float y = background->toNode(flag.toWorld(middleOf(flag))).y;
    return y < 0 || y > background->getContentSize().height;
}

void LanguagePicker::languageButtonCallback(Object* sender)
{
    const std::string code = isOutsideFrame(dynamic_cast<Node&>(*sender)) ? "" : accept(sender);
    if (code.empty())
        return;
    const auto onAnswer = whileAlive(this, [this, code](bool yes) {
        if (yes)
            runAction(Sequence::create({Delay::create(0.1f), Call::create([this, code] { setLanguage(code); })}));
        else
            ready = true;
    });
    if (AlertDialog2* question = LanguageConfirmDialog::create(onAnswer, code))
        question->showPositiveButton(colours::teal)->showNegativeButton(colours::grey)->show(false);
}

LanguageConfirmDialog* LanguageConfirmDialog::create(Callback callback, const std::string& code)
{
    auto* dialog = isPhone() ? createAndInit<LanguageConfirmDialog>(CloseButtonType::Cross)
                             : createAndInit<LanguageConfirmDialog>(Size(550, 400), CloseButtonType::Cross);
    if (!dialog)
        return nullptr;
    dialog->moveToCentre();
    dialog->initContent(std::move(callback), code);
    dialog->setTag(34);
    return dialog;
}

void LanguageConfirmDialog::initContent(Callback onAnswer, const std::string& code)
{
    AlertDialog2::initContent(onAnswer, tr["CHECK_SURE"], tr["CHANGE_LANGUAGE"]);
    const float middle = middleOf(*body).x;
    messageLabel->setPosition(middle, phoneOrTablet(180, 160));
    place(*this, Sprite::create(largeFlags + code + ".png"), Vec2(middle, phoneOrTablet(260, 240)));
    if (onAnswer)
        setCloseCallback([onAnswer] { onAnswer(false); });
}

LanguageDialogMobile* LanguageDialogMobile::create()
{
    auto* dialog = createAndInit<LanguageDialogMobile>(CloseButtonType::Back);
    if (dialog)
        dialog->initContent();
    return dialog;
}

void LanguageDialogMobile::initContent()
{
    addTitle(tr["LABEL_SETTINGS_LANGUAGES_OPTIONS"], 50);
    place(*body, LanguagePicker::create(), middleOf(*body));
}

} // namespace zu
