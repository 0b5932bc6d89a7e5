#include "screens/settings/LanguagePickerTv.h"

#include "platform/engine/actions/Actions.h"
#include "platform/engine/input/KeyCode.h"
#include "screens/settings/SettingsParts.h"
#include "ui/dialogs/DialogManager.h"
#include "ui/widgets/KeyLayer.h"

#include <algorithm>

namespace zu {

using namespace pelio2d;

namespace {

constexpr int columns = 10, markerZ = 10000000;

}

LanguagePickerTv* LanguagePickerTv::create(LanguageDialogTv* dialog)
{
    return createAndInit<LanguagePickerTv>(dialog);
}

bool LanguagePickerTv::init(LanguageDialogTv* dialog)
{
    constexpr Layout layout{"images/flags/", 60, columns, 60, 110, 60, 130, 15, {90, 80}, 80};
    loadLanguages();
    fillLargeDialog();
    const float height = largeGridHeight(layout), width = addLargeList(height);
    // A grid that is lower than the screen stands at its top.
    focusables = addFlags(*list, *Menu::create(), layout, {width, std::max(height, getContentSize().height)}, "en_XX");
    focusables.insert(focusables.begin(), dialog->getCloseButton());
    if (!marker)
        marker = place(*dialog, KeyController::createFocus(), {}, markerZ);
    focus = focusable(1) ? 1 : 0;
    return true;
}

Node* LanguagePickerTv::focusable(int index) const
{
    return index >= 0 && size_t(index) < focusables.size() ? focusables[size_t(index)].get() : nullptr;
}

void LanguagePickerTv::setFocus(int index)
{
    const Node* target = focusable(index);
    if (!target)
        return;
    focus = index;
    const auto centre = [target] { return target->toWorld(middleOf(*target)); };
    if (index > 0) {
        constexpr float roomAbove = 60, roomBelow = 90;
        const float y = list->toNode(centre()).y;
        list->scrollChildren({0, std::min(std::max(y, roomBelow), list->getContentSize().height - roomAbove) - y});
    }
    if (marker && marker->getParent())
        marker->runAction(MoveTo::create(0.1f, marker->getParent()->toNode(centre())));
}

void LanguagePickerTv::moveFocus(int key)
{
    const int last = int(focusables.size()) - 1;
    if (key == KeyCode::Left || key == KeyCode::Right)
        setFocus(focus + (key == KeyCode::Right ? 1 : -1));
    else if (key == KeyCode::Up)
        setFocus(std::max(focus - columns, 0));
    else if (key == KeyCode::Down && focus == 0)
        setFocus(1);
    else if (key == KeyCode::Down && (focus - 1) / columns < (last - 1) / columns)
        setFocus(std::min(focus + columns, last));
}

void LanguagePickerTv::simulatePressButton(int index)
{
    if (auto* item = dynamic_cast<MenuItem*>(focusable(index)))
        item->activate();
}

void LanguagePickerTv::languageButtonCallback(Object* sender)
{
    if (const std::string code = accept(sender); !code.empty())
        setLanguage(code);
}

bool LanguagePickerTv::backPressed()
{
    goToMenu();
    return true;
}

void LanguagePickerTv::onEnter()
{
    LanguageGrid::onEnter();
    // Its dialog takes the same layer a moment later, and the earlier one is asked first.
    takeKeys(this, DialogManager::getInstance()->getTopBackKeyPriority() + 1);
    // Only now are the flags' places in the dialog known.
    setFocus(focus);
}

void LanguagePickerTv::onExit()
{
    LanguageGrid::onExit();
    releaseKeys(this);
}

LanguageDialogTv* LanguageDialogTv::create()
{
    auto* dialog = createAndInit<LanguageDialogTv>(CloseButtonType::Back);
    if (dialog)
        dialog->initContent();
    return dialog;
}

void LanguageDialogTv::initContent()
{
    addTitle(tr["LABEL_SETTINGS_LANGUAGES_OPTIONS"], 50);
    picker = place(*body, LanguagePickerTv::create(this), middleOf(*body));
}

bool LanguageDialogTv::keyPressed(int code)
{
    const Ref<LanguageDialogTv> alive(this);
    if (code == KeyCode::Centre)
        picker->simulatePressButton(picker->getFocus());
    else
        picker->moveFocus(code);
    return true;
}

} // namespace zu
