/*
 * Shows the application's version in a bubble with an arrow, next to an information icon. Both
 * forms build it in the same order, because the icon's width is needed to line up the arrow with
 * it, and initContent needs the bubble that addBubble has made.
 */
#include "screens/settings/VersionInfoDialog.h"

#include "core/Utilities.h"
#include "device/NativeManager.h"
#include "platform/package/UserDefaults.h"
#include "screens/settings/SettingsParts.h"
#include "ui/widgets/Mirroring.h"

namespace zu {

using namespace pelio2d;

VersionInfoDialog* VersionInfoDialog::create()
{
    if (isPhone())
        return VersionInfoDialogMobile::create();
    return VersionInfoDialogTablet::create();
}

float VersionInfoDialog::addIcon(float size, float anchorY)
{
    Label* icon = makeGlyph(glyphs::info, size, colours::white);
    return placeAnchored(*this, icon, mirroredAnchor({0, anchorY}), {})->getContentSize().width;
}

void VersionInfoDialog::initContent()
{
    // The stored text wins, and the bundle's version is the fallback.
    const std::string version =
        UserDefaults::getText("application_version", NativeManager::shared()->getBundleVersion());
    // Leaves 50 units free in all, so a bubble 350 wide gives the text 300.
    const float width = bubble->getContentSize().width - 50;
    place(*bubble, makeLabel(version, getFont(fonts::body), 30, colours::text, width), middleOf(*bubble), 10);
}

VersionInfoDialogMobile* VersionInfoDialogMobile::create()
{
    return createAndInit<VersionInfoDialogMobile>();
}

bool VersionInfoDialogMobile::init()
{
    constexpr Size size(350, 200);
    constexpr float share = 0.05f;
    const float iconWidth = addIcon(60, 0.5f);
    addBubble(size, {share, 1}, {0, -60});
    // The bubble's anchor lies 350 * 0.05 = 17.5 from its side, level with the icon's edge. Half
    // the icon's width more brings the arrow to the icon's middle.
    addArrow(mirrored({size.width * share + iconWidth / 2, size.height - 2}, size.width), 180);
    initContent();
    return true;
}

VersionInfoDialogTablet* VersionInfoDialogTablet::create()
{
    return createAndInit<VersionInfoDialogTablet>();
}

bool VersionInfoDialogTablet::init()
{
    constexpr Size size(330, 170);
    constexpr float share = 0.15f;
    const float iconWidth = addIcon(45, 1);
    // Here the bubble itself is moved by half the icon's width, so the arrow needs only the share:
    // 330 * 0.15 = 49.5.
    addBubble(size, {share, 1}, {iconWidth / 2, -80});
    addArrow(mirrored({size.width * share, size.height - 1}, size.width), 180);
    initContent();
    return true;
}

} // namespace zu
