/*
 * Keeps which profile is selected, and its colour, and supplies the login data. The profile id
 * matters beyond this code, because progress and points are stored under keys that begin with it.
 * What getSelectedProfileId returns depends on the login state, so the same call can lead to other
 * stored progress after a login or logout.
 */
#include "core/DataStorage.h"
#include "core/Services.h"
#include "core/SettingsKeys.h"
#include "core/Shared.h"
#include "core/Utilities.h"

namespace zu {
namespace {

constexpr unsigned anonymousColour = 0xFFBBC44D;

// Prefixing the email gives each account its own selection on a shared device. Without a login the
// plain key is used, the one resetSelectedProfileId writes.
std::string selectionKey()
{
    const bool isLoggedIn = AccountServices::current().isLoggedIn();
    return (isLoggedIn ? Shared::getLoginEmail() : "") + keys::selectedProfile;
}

} // namespace

std::string Shared::getSelectedProfileId()
{
    AccountServices& accounts = AccountServices::current();
    // An account without children has no profile to choose, so its email serves as the profile id.
    if (accounts.isLoggedIn() && accounts.isChildless())
        return getLoginEmail();
    return PersistentData(selectionKey(), "");
}

void Shared::setSelectedProfileId(const std::string& id)
{
    resetLastIncrementedPoints();
    PersistentData[selectionKey()] = id;
}

void Shared::resetSelectedProfileId()
{
    const std::string anonymous;
    // Zero passes the check that otherwise refuses to lower a finished level, so this really
    // clears the count.
    setNumberOfFinishedLevelForUUID(0, anonymous);
    setPointsForUUID(0, anonymous);
    AccountServices::current().forgetGranted(anonymous);
    PersistentData[keys::selectedProfile] = anonymous;
}

std::string Shared::getLoginEmail()
{
    return TempData(keys::loginEmail, DeviceServices::current().loginEmail());
}

std::string Shared::getLoginPassword()
{
    return TempData(keys::loginPassword, DeviceServices::current().loginPassword());
}

void Shared::setSelectedProfileColor(unsigned colour)
{
    PersistentData[keys::selectedProfileColour] = colour;
}

unsigned Shared::getSelectedProfileColor()
{
    if (!AccountServices::current().isLoggedIn())
        return anonymousColour;
    return storedOr(keys::selectedProfileColour, anonymousColour);
}

pelio2d::RgbColour Shared::getSelectedProfileColorAsColor3B()
{
    return uint32colorToPLC3(getSelectedProfileColor());
}

} // namespace zu
